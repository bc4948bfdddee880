import { type DocumentAccess, isChanged, readModifyWrite } from '#/core/changes/readModifyWrite';
import { makeChange } from '#/core/changes/writeAndVerify';
import { inTurn } from '#/core/helpers/inTurn';
import { macKey, sameMac } from '#/core/helpers/mac';
import { getTimeStamp } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import { queryClient } from '#/core/useRead';
import { atCloud } from '#/model/cloud/atCloud';
import { noteList, noteWrite, readToReplace } from '#/model/cloud/omittedLists';
import { aclKey } from '#/model/readKeys';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import {
  type AccessCtrlConfig,
  type AccessCtrlRule,
  getAccessCtrl,
  setAccessCtrl,
} from '#/services/cloud/accessControl';
import { failed } from '#/services/cloud/cloudCall';
import { callInTenant } from '#/services/cloud/tenants';
import {
  clockAt,
  clockTime,
  forMatAclRule,
  isOfDay,
  newRule,
  type ShownRule,
  timesOf,
  today,
  unexpiredRulesOf,
} from './aclRules';
import { readZone, refreshZone, zoneOf } from './routerZone';

type Outcome = { success: boolean; msg: string; isUnanswered?: true };

type AclReading = Outcome & {
  /** False: there are rules whose times these screens can't show. */
  isValid: boolean;
  ruleList: ShownRule[];
};

type RulesResult = Outcome & { list: AccessCtrlRule[] };

const listNameOf = ({ nimboGroupId }: NetworkRecord) => `access rules ${nimboGroupId}`;

/**
 * Reads from the cloud the rules for clients' Internet access that apply today, and deletes the expired ones in the
 * background. Never throws: `success` and `msg` tell. `macList`: only the rules of these clients, or all if it is
 * empty. `clientListMacs`: the rules have MAC addresses in the format of the cloud's client lists.
 */
const readRulesOfToday = async (
  network: NetworkRecord,
  macList: string[],
  clientListMacs: boolean,
): Promise<RulesResult> => {
  const { nimboGroupId } = network;
  if (!nimboGroupId) return { success: false, msg: I18n.t('sync.noSync'), list: [] };
  void refreshZone(network, aclKey(network));
  const reply = await callInTenant(network, () => getAccessCtrl(nimboGroupId, macList, clientListMacs));
  const { success, msg } = reply;
  if (!success) return { success, msg, list: [] };
  const rules: Rules = (reply as { info?: Rules }).info ?? {};
  // The rules of some clients don't show whether the whole list is empty.
  if (!macList.length) noteList(listNameOf(network), rules.list);
  void deleteExpiredRules(network, rules);
  const day = today(clockAt(zoneOf(network)));
  return { success, msg, list: (rules.list ?? []).filter((rule) => isOfDay(rule, day)) };
};

/**
 * Returns the rules for these clients, or for all, as they are shown. `clientListMacs`: with MACs as in the cloud's
 * client lists.
 */
export const getAccessCtrlInCheck = async (
  network: NetworkRecord,
  macList: string[] = [],
  clientListMacs = false,
): Promise<AclReading> => {
  const { success, msg, list } = await readRulesOfToday(network, macList, clientListMacs);
  if (!success) return { success: false, isValid: true, msg, ruleList: [] };
  const shownRules = list.map(forMatAclRule);
  return {
    success: true,
    isValid: shownRules.every(({ isValid }) => isValid),
    msg: '',
    ruleList: shownRules.map(({ rule }) => rule),
  };
};

const keyOf = ({ ruleName, mac, type, target, tmngtName, time = {} }: AccessCtrlRule) =>
  JSON.stringify([ruleName, macKey(mac), type, target, tmngtName, Object.entries(time).sort()]);

type Rules = Partial<AccessCtrlConfig>;

const isSame = ({ list: rules = [] }: Rules, { list: otherRules = [] }: Rules) => {
  const otherKeys = new Set(otherRules.map(keyOf));
  return rules.length === otherRules.length && rules.every((rule) => otherKeys.has(keyOf(rule)));
};

const APPLY_DELAY_MS = 3000;

/**
 * Returns the functions with which `readModifyWrite` reads and writes the rules for clients' Internet access in the
 * cloud. `clientListMacs`: the rules are read with MACs in the format of the cloud's client lists.
 */
const rulesOf = (network: NetworkRecord, clientListMacs: boolean): DocumentAccess<Rules> => ({
  read: async () => {
    const ask = () => atCloud(network, (groupId) => getAccessCtrl(groupId, [], clientListMacs));
    return (await readToReplace(listNameOf(network), ask, ({ info }) => info?.list)).info ?? {};
  },
  write: ({ list: rules = [] }) => {
    noteWrite(listNameOf(network), rules);
    const stamp = `${getTimeStamp()}`;
    // `setAccessCtrl` changes the MACs in place.
    const list = rules.map((rule) => ({ ...rule }));
    const document: AccessCtrlConfig = { version: '1', configId: stamp, configTime: stamp, currentTime: stamp, list };
    return atCloud(network, (groupId) => setAccessCtrl(groupId, document));
  },
  isSame,
  settles: APPLY_DELAY_MS,
});

/**
 * Changes the rules for clients' Internet access in the cloud, which can only be written together. Also deletes those
 * that have expired. `edit` gets the current rules, so that what other users write at the same time is kept. If its
 * change is already there, it must return equal rules. Changes run one after another. Never throws: `success` tells.
 * `clientListMacs`: `edit` gets MAC addresses in the format of the cloud's client lists.
 */
export const changeAclRules = (
  network: NetworkRecord,
  clientListMacs: boolean,
  edit: (rules: AccessCtrlRule[]) => AccessCtrlRule[],
): Promise<Outcome> =>
  inTurn(listNameOf(network), async () => {
    const rules = rulesOf(network, clientListMacs);
    const change = (current: Rules): Rules => ({ ...current, list: edit(unexpiredRulesOf(current)) });
    try {
      await demandWriting(network);
      await makeChange(
        () => readModifyWrite(rules, change),
        () => isChanged(rules, change),
      );
      return { success: true, msg: '' };
    } catch (error) {
      return failed(error);
    }
  });

/** The names of expired rules that were to be deleted: if that fails, not every read tries it again. */
const triedRuleNames = new Set<string>();

/** Deletes access rules for a single day that is over. Tries each rule only once; a failure is only logged. */
const deleteExpiredRules = async (network: NetworkRecord, rules: Rules) => {
  const unexpiredRules = unexpiredRulesOf(rules);
  const expiredRules = (rules.list ?? []).filter((rule) => !unexpiredRules.includes(rule));
  const untriedRules = expiredRules.filter(({ ruleName }) => !triedRuleNames.has(ruleName));
  if (!untriedRules.length) return;
  for (const { ruleName } of untriedRules) triedRuleNames.add(ruleName);
  try {
    // A lost answer isn't checked, because the user's own changes wait for this one.
    await inTurn(listNameOf(network), async () => {
      await demandWriting(network);
      await readModifyWrite(
        rulesOf(network, false),
        (current): Partial<AccessCtrlConfig> => ({ ...current, list: unexpiredRulesOf(current) }),
      );
    });
    await queryClient.invalidateQueries({ queryKey: aclKey(network) });
  } catch (error) {
    console.log('access rules that are over stay', error);
  }
};

/** After a failure, lets `msg` also say that the access of the client stays as it is. */
const sayUnchanged = (outcome: Outcome): Outcome => {
  const { success, msg, isUnanswered } = outcome;
  return success || isUnanswered ? outcome : { success, msg: I18n.t('accessControl.delConfigFail', { msg }) };
};

const changeRules = async (...change: Parameters<typeof changeAclRules>) =>
  sayUnchanged(await changeAclRules(...change));

/** Deletes all rules of a client. After a failure, `msg` is only the reason. */
export const deleteRulesOf = (network: NetworkRecord, mac: string, clientListMacs = false) =>
  changeAclRules(network, clientListMacs, (rules) => rules.filter((rule) => !sameMac(rule.mac, mac)));

export const deleteAccessCtrlByMac = async (...client: Parameters<typeof deleteRulesOf>) =>
  sayUnchanged(await deleteRulesOf(...client));

const END_OF_DAY = '23:59';

const isForToday = (rule: AccessCtrlRule, mac: string) => rule.type === 'single' && sameMac(rule.mac, mac);

/**
 * Sets a client's rule for the rest of today, in place of an earlier one for today. It begins after `delayMinutes`, by
 * the router's clock.
 */
const setRuleForToday = async (
  network: NetworkRecord,
  mac: string,
  clientListMacs: boolean,
  target: AccessCtrlRule['target'],
  delayMinutes = 0,
) => {
  const start = clockAt(await readZone(network), Date.now() + delayMinutes * 60000);
  const time = timesOf([today(start)], clockTime(start), END_OF_DAY);
  const ruleForToday = newRule({ mac, type: 'single', target, time });
  return changeRules(network, clientListMacs, (rules) => [
    ...rules.filter((rule) => !isForToday(rule, mac)),
    ruleForToday,
  ]);
};

/** Takes a client off the Internet for the rest of the day, after some minutes. */
export const setAclOneKeyBlokenNet = (network: NetworkRecord, mac: string, minutes: number, clientListMacs = true) =>
  setRuleForToday(network, mac, clientListMacs, 'REJECT', minutes);

/** Lets a client in for the rest of the day, whatever its other rules say. */
export const setAclOneKeyAllow = (network: NetworkRecord, mac: string, clientListMacs = true) =>
  setRuleForToday(network, mac, clientListMacs, 'ACCEPT');

/** Ends the rule for today; the weekly rules hold again. */
export const endAclOneKey = (network: NetworkRecord, mac: string, clientListMacs = true) =>
  changeRules(network, clientListMacs, (rules) => rules.filter((rule) => !isForToday(rule, mac)));
