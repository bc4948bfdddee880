import { Notice } from '#/components/screen/Notice';
import { I18n } from '#/core/text/I18n';
import { mayWrite } from '#/model/share/isShared';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** Somebody else's home, open for looking only. */
export const isLookOnly = (network: NetworkRecord): boolean => mayWrite(network) === false;

/** Says so before anything is pressed in vain. */
export const LookOnly = ({ network }: { network: NetworkRecord }) =>
  isLookOnly(network) ? <Notice tone="primary" text={I18n.t('projectV2.onlyReadSharedProject')} /> : null;
