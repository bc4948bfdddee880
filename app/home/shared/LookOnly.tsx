import { LateNotice } from '#/components/screen/LateNotice';
import { I18n } from '#/core/text/I18n';
import { mayWrite } from '#/model/share/isShared';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** Whether the user may only look at the home. */
export const isLookOnly = (network: NetworkRecord): boolean => mayWrite(network) === false;

/** Tells the user so before he tries to change anything. */
export const LookOnly = ({ network }: { network: NetworkRecord }) =>
  isLookOnly(network) ? <LateNotice tone="primary" text={I18n.t('projectV2.onlyReadSharedProject')} /> : null;
