import { Unanswered } from '#/core/changes/ensureSuccess';
import type { EarlierSave } from '#/core/changes/noteIfAnswered';
import { sameMac } from '#/core/helpers/mac';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import { isObjectContained } from '#/model/validators';
import type { AccessCtrlRule } from '#/services/cloud/accessControl';
import { changeAclRules } from './aclDocument';
import { isAclSystemTime } from './aclRules';

type RuleChange = NetworkTarget & {
  /** The rule to delete. */
  removedRule?: AccessCtrlRule;
  newRule?: AccessCtrlRule;
  earlierSave?: EarlierSave;
};

const isSameTime = ({ type, target, time }: AccessCtrlRule, otherRule: AccessCtrlRule) =>
  type === otherRule.type &&
  target === otherRule.target &&
  isObjectContained(time, otherRule.time) &&
  isObjectContained(otherRule.time, time);

/**
 * Whether a stored rule is the new one from an earlier attempt, or says the same, as when two users add it. A client
 * has only one rule for each group of whole days.
 */
const isAgain = (rule: AccessCtrlRule, newRule: AccessCtrlRule) =>
  rule.ruleName === newRule.ruleName ||
  (rule.tmngtName === newRule.tmngtName &&
    sameMac(rule.mac, newRule.mac) &&
    (isAclSystemTime(newRule) || isSameTime(rule, newRule)));

/**
 * Adds a rule for a client's Internet access (`newRule`), deletes one (`removedRule`), or replaces one by the other.
 * Throws if another user has changed or deleted `removedRule` meanwhile.
 */
export const saveRules = async ({ network, fromNimbo, removedRule, newRule, earlierSave = {} }: RuleChange) => {
  const ruleNames = [removedRule, newRule].flatMap((rule) => rule?.ruleName ?? []);
  trackEvent(newRule ? eventRecords.evSaveAclRule : eventRecords.evClearOneAclRule, {}, { network });
  // If the edit has run before, or an earlier save may have arrived, the rule may be gone because of this change.
  let wasFound = !!earlierSave.isUnanswered;
  const { success, msg, isUnanswered } = await changeAclRules(network, fromNimbo, (rules) => {
    wasFound ||= rules.some(({ ruleName }) => ruleNames.includes(ruleName));
    if (removedRule && !wasFound) throw new Error(I18n.t('accessControl.changedMeanwhile'));
    const otherRules = rules.filter(
      (rule) => !ruleNames.includes(rule.ruleName) && !(newRule && isAgain(rule, newRule)),
    );
    return newRule ? [...otherRules, newRule] : otherRules;
  });
  earlierSave.isUnanswered ||= isUnanswered;
  if (isUnanswered) throw new Unanswered(msg);
  if (!success) throw new Error(I18n.t(newRule ? 'accessControl.setFail' : 'accessControl.delFail', { msg }));
};
