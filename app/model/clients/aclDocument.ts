import { type DocumentAccess, isChanged, readModifyWrite } from '#/core/changes/readModifyWrite';
import { makeChange } from '#/core/changes/writeAndVerify';
import { inTurn } from '#/core/helpers/inTurn';
import { macKey, sameMac } from '#/core/helpers/mac';
import { getTimeStamp } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import { queryClient } from '#/core/useRead';
import { atCloud } from '#/model/cloud/atCloud';
import { aclKey } from '#/model/readKeys';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import {
  type AccessCtrlConfig,
  type AccessCtrlRule,
  getAccessCtrl,
  setAccessCtrl,
} from '#/services/cloud/accessControl';
import { demandDocument, failed } from '#/services/cloud/cloudCall';
import { callInTenant } from '#/services/cloud/tenants';
import {
  clockAt,
  clockTime,
  forMatAclRule,
  isOfDay,
  newRule,
  type ShownRule,
  standingRules,
  timesOf,
  today,
} from './aclRules';
import { askZone, readZone, zoneOf } from './routerZone';

type Outcome = { success: boolean; msg: string; isUnanswered?: true };

type AclReading = Outcome & {
  /** False: there are rules whose times these screens can't show. */
  isValid: boolean;
  ruleList: ShownRule[];
};

type Stored = Outcome & { list: AccessCtrlRule[] };

const read = async (network: NetworkRecord, macList: string[], clientListMacs: boolean): Promise<Stored> => {
  const { nimboGroupId } = network;
  if (!nimboGroupId) return { success: false, msg: I18n.t('sync.noSync'), list: [] };
  void askZone(network, aclKey(network));
  const reply = await callInTenant(network, () => getAccessCtrl(nimboGroupId, macList, clientListMacs));
  const { success, msg } = reply;
  try {
    if (!reply.success) return { success, msg, list: [] };
    const rules = demandDocument(reply.info);
    void dropOver(network, rules);
    const day = today(clockAt(zoneOf(network)));
    return { success, msg, list: (rules.list ?? []).filter((rule) => isOfDay(rule, day)) };
  } catch (error) {
    return { ...failed(error), list: [] };
  }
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
  const { success, msg, list } = await read(network, macList, clientListMacs);
  if (!success) return { success: false, isValid: true, msg, ruleList: [] };
  const shown = list.map(forMatAclRule);
  return {
    success: true,
    isValid: shown.every(({ isValid }) => isValid),
    msg: '',
    ruleList: shown.map(({ rule }) => rule),
  };
};

const keyOf = ({ ruleName, mac, type, target, tmngtName, time = {} }: AccessCtrlRule) =>
  JSON.stringify([ruleName, macKey(mac), type, target, tmngtName, Object.entries(time).sort()]);

type Rules = Partial<AccessCtrlConfig>;

const isSame = ({ list: some = [] }: Rules, { list: otherRules = [] }: Rules) => {
  const keys = new Set(otherRules.map(keyOf));
  return some.length === otherRules.length && some.every((rule) => keys.has(keyOf(rule)));
};

const APPLY_DELAY_MS = 3000;

const rulesOf = (network: NetworkRecord, clientListMacs: boolean): DocumentAccess<Rules> => ({
  read: async () => {
    const { info } = await atCloud(network, (groupId) => getAccessCtrl(groupId, [], clientListMacs));
    return demandDocument(info);
  },
  write: ({ list: rules = [] }) => {
    const stamp = `${getTimeStamp()}`;
    // `setAccessCtrl` changes the MACs in place.
    const list = rules.map((rule) => ({ ...rule }));
    const document = { version: '1', configId: stamp, configTime: stamp, currentTime: stamp, list };
    return atCloud(network, (groupId) => setAccessCtrl(groupId, document));
  },
  isSame,
  settles: APPLY_DELAY_MS,
});

const turnOf = ({ nimboGroupId }: NetworkRecord) => `access rules ${nimboGroupId}`;

/**
 * Changes a network's access rules, which can only be written together. Waits for earlier changes, begins with the
 * present rules and keeps what others write at the same time. Drops rules for a day that is over. `edit` must return
 * equal rules if its change is already there.
 */
export const changeAclRules = (
  network: NetworkRecord,
  clientListMacs: boolean,
  edit: (rules: AccessCtrlRule[]) => AccessCtrlRule[],
): Promise<Outcome> =>
  inTurn(turnOf(network), async () => {
    const rules = rulesOf(network, clientListMacs);
    const change = (current: Rules): Rules => ({ ...current, list: edit(standingRules(current)) });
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
const dropped = new Set<string>();

/** Deletes rules for a day that is over, in the background. */
const dropOver = async (network: NetworkRecord, rules: Rules) => {
  const standing = standingRules(rules);
  const over = (rules.list ?? []).filter((rule) => !standing.includes(rule) && !dropped.has(rule.ruleName));
  if (!over.length) return;
  for (const { ruleName } of over) dropped.add(ruleName);
  try {
    // A lost answer isn't checked, because the user's own changes wait for this one.
    await inTurn(turnOf(network), async () => {
      await demandWriting(network);
      await readModifyWrite(rulesOf(network, false), (current) => ({ ...current, list: standingRules(current) }));
    });
    await queryClient.invalidateQueries({ queryKey: aclKey(network) });
  } catch (error) {
    console.log('access rules that are over stay', error);
  }
};

const changed = async (...change: Parameters<typeof changeAclRules>): Promise<Outcome> => {
  const outcome = await changeAclRules(...change);
  const { success, msg, isUnanswered } = outcome;
  return success || isUnanswered ? outcome : { success, msg: I18n.t('accessControl.delConfigFail', { msg }) };
};

export const deleteAccessCtrlByMac = (network: NetworkRecord, mac: string, clientListMacs = false) =>
  changed(network, clientListMacs, (rules) => rules.filter((rule) => !sameMac(rule.mac, mac)));

const END_OF_DAY = '23:59';

/** Sets a rule for the rest of today, in place of an earlier one for today. */
const forToday = async (
  network: NetworkRecord,
  mac: string,
  clientListMacs: boolean,
  target: AccessCtrlRule['target'],
  minutes = 0,
) => {
  const start = clockAt(await readZone(network), Date.now() + minutes * 60000);
  const rule = newRule({ mac, type: 'single', target, time: timesOf([today(start)], clockTime(start), END_OF_DAY) });
  return changed(network, clientListMacs, (rules) => [
    ...rules.filter((otherRule) => !sameMac(otherRule.mac, mac) || otherRule.type !== 'single'),
    rule,
  ]);
};

/** Takes a client off the Internet for the rest of the day, after some minutes. */
export const setAclOneKeyBlokenNet = (network: NetworkRecord, mac: string, minutes: number, clientListMacs = true) =>
  forToday(network, mac, clientListMacs, 'REJECT', minutes);

/** Lets a client in for the rest of the day, whatever its other rules say. */
export const setAclOneKeyAllow = (network: NetworkRecord, mac: string, clientListMacs = true) =>
  forToday(network, mac, clientListMacs, 'ACCEPT');

/** Ends the rule for today; the weekly rules hold again. */
export const endAclOneKey = (network: NetworkRecord, mac: string, clientListMacs = true) =>
  changed(network, clientListMacs, (rules) =>
    rules.filter((rule) => !sameMac(rule.mac, mac) || rule.type !== 'single'),
  );
