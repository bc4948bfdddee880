import { sameMac } from '#/core/helpers/mac';
import { getTimeStamp } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import { type AccessCtrlRule, getAccessCtrl, setAccessCtrl } from '#/services/cloud/accessControl';
import { type CloudNetwork, demandDocument, failed } from '#/services/cloud/cloudCall';
import { callInTenant } from '#/services/cloud/tenants';
import { clockTime, forMatAclRule, newRule, type ShownRule, timesOf, today } from './aclRules';

type Outcome = { success: boolean; msg: string };

type AclReading = Outcome & {
  /** False: there are rules whose times these screens can't show. */
  isValid: boolean;
  ruleList: ShownRule[];
};

type Stored = Outcome & { list: AccessCtrlRule[] };

const read = async (network: CloudNetwork, macList: string[], fromNimbo: boolean): Promise<Stored> => {
  const { nimboGroupId } = network;
  if (!nimboGroupId) return { success: false, msg: I18n.t('sync.noSync'), list: [] };
  const { success, msg, info } = await callInTenant(network, () => getAccessCtrl(nimboGroupId, macList, fromNimbo));
  try {
    return { success, msg, list: success ? (demandDocument(info).list ?? []) : [] };
  } catch (error) {
    return { ...failed(error), list: [] };
  }
};

/** The rules for these clients, or for all, with what they show. `fromNimbo`: MACs as the cloud's client lists have them. */
export const getAccessCtrlInCheck = async (
  network: CloudNetwork,
  macList: string[] = [],
  fromNimbo = false,
): Promise<AclReading> => {
  const { success, msg, list } = await read(network, macList, fromNimbo);
  if (!success) return { success: false, isValid: true, msg, ruleList: [] };
  const shown = list.map(forMatAclRule);
  return {
    success: true,
    isValid: shown.every(({ isValid }) => isValid),
    msg: '',
    ruleList: shown.map(({ rule }) => rule),
  };
};

const turns = new Map<CloudNetwork['nimboGroupId'], Promise<unknown>>();

/** All rules of a network are written together, so each change begins with what is there, and waits for the one before. */
export const changeAclRules = (
  network: CloudNetwork,
  fromNimbo: boolean,
  edit: (rules: AccessCtrlRule[]) => AccessCtrlRule[],
): Promise<Outcome> => {
  const change = async () => {
    const { success, msg, list } = await read(network, [], fromNimbo);
    if (!success) return { success, msg };
    const stamp = `${getTimeStamp()}`;
    const document = { version: '1', configId: stamp, configTime: stamp, currentTime: stamp, list: edit(list) };
    return callInTenant(network, () => setAccessCtrl(network.nimboGroupId, document));
  };
  const { nimboGroupId } = network;
  const turn = (turns.get(nimboGroupId) ?? Promise.resolve()).then(change, change);
  turns.set(nimboGroupId, turn);
  return turn;
};

const changed = async (...change: Parameters<typeof changeAclRules>): Promise<Outcome> => {
  const { success, msg } = await changeAclRules(...change);
  return success ? { success, msg: '' } : { success, msg: I18n.t('accessControl.delConfigFail', { msg }) };
};

export const deleteAccessCtrlByMac = (network: CloudNetwork, mac: string, fromNimbo = false) =>
  changed(network, fromNimbo, (rules) => rules.filter((rule) => !sameMac(rule.mac, mac)));

const END_OF_DAY = '23:59';

/** For the rest of today, in place of what was said for today before. */
const forToday = (
  network: CloudNetwork,
  mac: string,
  fromNimbo: boolean,
  target: AccessCtrlRule['target'],
  start: Date,
) =>
  changed(network, fromNimbo, (rules) => [
    ...rules.filter((rule) => !sameMac(rule.mac, mac) || rule.type !== 'single'),
    newRule({ mac, type: 'single', target, time: timesOf([today(start)], clockTime(start), END_OF_DAY) }),
  ]);

/** Takes a client off the Internet, from some minutes on until the day ends. */
export const setAclOneKeyBlokenNet = (network: CloudNetwork, mac: string, minutes: number, fromNimbo = true) =>
  forToday(network, mac, fromNimbo, 'REJECT', new Date(Date.now() + minutes * 60000));

/** Lets a client in for the rest of the day, whatever its other rules say. */
export const setAclOneKeyAllow = (network: CloudNetwork, mac: string, fromNimbo = true) =>
  forToday(network, mac, fromNimbo, 'ACCEPT', new Date());

/** Ends what was said for today; the weekly rules hold again. */
export const endAclOneKey = (network: CloudNetwork, mac: string, fromNimbo = true) =>
  changed(network, fromNimbo, (rules) => rules.filter((rule) => !sameMac(rule.mac, mac) || rule.type !== 'single'));
