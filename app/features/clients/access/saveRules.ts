import { commonDelay } from '#/core/helpers/time';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { AccessCtrlRule } from '#/services/cloud/accessControl';
import { changeAclRules } from './aclDocument';

/** In milliseconds, until the gateway has what was written. */
export const SETTLING = 3000;

type Change = {
  network: NetworkRecord;
  fromNimbo: boolean;
  /** The rule that goes, by its name. */
  remove?: string;
  add?: AccessCtrlRule;
};

/** Writes one rule of a client, in place of another one or beside those that are there. */
export const saveRules = async ({ network, fromNimbo, remove, add }: Change) => {
  trackEvent(add ? eventRecords.evSaveAclRule : eventRecords.evClearOneAclRule, {}, { network });
  const { success, msg } = await changeAclRules(network, fromNimbo, (rules) => [
    ...rules.filter(({ ruleName }) => ruleName !== remove),
    ...(add ? [add] : []),
  ]);
  if (!success) throw new Error(I18n.t(add ? 'accessControl.setFail' : 'accessControl.delFail', { msg }));
  await commonDelay(SETTLING);
};
