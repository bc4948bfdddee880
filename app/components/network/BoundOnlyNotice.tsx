import { I18n } from '#/core/text/I18n';
import { useBoundOnly } from '#/model/clients/useBoundOnly';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { Notice } from '../screen/Notice';

/**
 * For forms that change clients' addresses: warns if only bound addresses have the Internet, because the new ones
 * aren't.
 */
export const BoundOnlyNotice = ({ network }: { network: NetworkRecord }) =>
  useBoundOnly(network) ? <Notice text={I18n.t('createNet.boundOnly')} /> : null;
