import { I18n } from '#/core/text/I18n';
import { useBoundOnly } from '#/model/clients/useBoundOnly';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { Notice } from '../screen/Notice';

/** For forms that give clients other addresses: where only bound ones have the Internet, these have none. */
export const BoundOnlyNotice = ({ network }: { network: NetworkRecord }) =>
  useBoundOnly(network) ? <Notice text={I18n.t('createNet.boundOnly')} /> : null;
