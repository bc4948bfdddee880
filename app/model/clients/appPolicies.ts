import { Refused } from '#/core/changes/ensureSuccess';
import { makeChange } from '#/core/changes/writeAndVerify';
import { CompareTwoObj } from '#/core/helpers/data';
import { ipToLong, isValidIpAddress } from '#/core/helpers/ipv4';
import { isPrivateAddress } from '#/core/privateAddress';
import { I18n } from '#/core/text/I18n';
import { isStoredText } from '#/core/text/storedTexts';
import { askByRelay, changeByRelay } from '#/model/cloud/relay';
import { atGateway } from '#/model/onSite/deviceSession';
import { lookAgain } from '#/model/scene/smart/asking';
import { gatewayOf } from '#/model/settings/deviceConfig';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { quotedJson } from '#/services/cloud/commandRelay';
import { settingLine } from '#/services/cloud/devCommands';
import {
  type AppPolicy,
  kestroDelAppBlockRule,
  kestroGetAppBlockRuleList,
  kestroGetSupportBlockAppTree,
  kestroSetAppBlockRule,
} from '#/services/device/appBlocking';
import { dataOf } from '#/services/device/deviceCommand';

/** A rule as the gateway holds it. */
export type StoredPolicy = Omit<AppPolicy, 'func' | 'applist'> & { applist: string[] };

/** A kind of application, or a single one. */
export type AppNode = { name: string; children?: AppNode[] };

const READ_COMMAND = 'dev_sta get -m content_audit';
// Two blanks stand before its document.
const WRITE_COMMAND = 'dev_sta set -m content_audit ';

const gatewaySn = (network: NetworkRecord) => gatewayOf(network).sn ?? '';

const readInCloud = async <T>(network: NetworkRecord, func: string): Promise<T> => {
  const [answer] = await askByRelay(network, gatewaySn(network), [`${READ_COMMAND} ${quotedJson({ func })}`]);
  // A gateway that doesn't know the command prints nothing.
  if (!answer?.rsp) throw new Refused(I18n.t('sceneConfig.notCommandReturned'));
  if (answer.rsp.code) throw new Refused(answer.rsp.msg, answer.rsp.code);
  return answer.rsp;
};

type Read = typeof kestroGetAppBlockRuleList;

const reader =
  <T>(func: string, onSite: Read) =>
  async (network: NetworkRecord, fromNimbo: boolean): Promise<T[]> => {
    const answer = fromNimbo
      ? await readInCloud<{ list?: T[] }>(network, func)
      : await atGateway<{ list?: T[] }>(network, (host, sid) => dataOf(onSite(host, sid)));
    if (!answer) throw new Error(I18n.t('utils.deviceBusy'));
    return answer.list ?? [];
  };

export const readPolicies = reader<StoredPolicy>('ca_get_app_policy', kestroGetAppBlockRuleList);

/** The applications that the gateway can recognise, by kinds. */
export const readAppTree = reader<AppNode>('app_idy_get_app_tree', kestroGetSupportBlockAppTree);

const writeInCloud = (network: NetworkRecord, record: object) =>
  changeByRelay(network, gatewaySn(network), settingLine(WRITE_COMMAND, record));

export const DEFAULT_RANGE = '192.168.110.1-192.168.110.255';

/** Returns the first range of a new rule: the gateway's own network, because other addresses would block no client. */
export const newRange = ({ gwLayerDevices }: NetworkRecord): string => {
  const { localIp = '' } = gwLayerDevices?.[0] ?? {};
  if (!isPrivateAddress(localIp)) return DEFAULT_RANGE;
  const block = localIp.replace(/\d+$/, '');
  return `${block}1-${block}255`;
};

const EVERYBODY = '1.1.1.1-255.255.255.255';

const isEverybody = (name?: string) => isStoredText('appBlock.allIp', name);

type PolicyEdit = { comment: string; applist: string[]; range: string; times: string };

/** Applies an edit to the rule that the gateway holds now: a colleague may have changed the rest of it. */
const overNow = (edit: PolicyEdit, before: StoredPolicy, currentPolicy: StoredPolicy) => {
  const isMoved = edit.range !== rangeOf(before);
  const removed = before.applist.filter((name) => !edit.applist.includes(name));
  const added = edit.applist.filter((name) => !before.applist.includes(name));
  return {
    comment: edit.comment === before.comment ? currentPolicy.comment : edit.comment,
    applist: [...new Set([...currentPolicy.applist.filter((name) => !removed.includes(name)), ...added])],
    times: edit.times === timeGroupOf(before.tr_group) ? currentPolicy.tr_group : edit.times,
    // The form shows the first range alone.
    ip_slots: isMoved || !currentPolicy.ip_slots?.length ? [edit.range] : currentPolicy.ip_slots,
    // "All addresses" no longer names a narrower range.
    ip_name:
      isMoved && edit.range !== EVERYBODY && isEverybody(currentPolicy.ip_name) ? undefined : currentPolicy.ip_name,
  };
};

/** Whether a rule holds what was sent. */
const isAs = (rule: StoredPolicy, { comment, applist, ip_slots, tr_group }: AppPolicy) =>
  CompareTwoObj(
    [rule.comment, [...rule.applist].sort(), rule.ip_slots, rule.tr_group],
    [comment, [...applist].sort(), ip_slots, tr_group],
  );

/** Saves a new rule, or the edit of one that was read as `before`. The gateway names a new one. */
export const savePolicy = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  edit: PolicyEdit,
  before?: StoredPolicy,
): Promise<void> => {
  const knownPolicies = await readPolicies(network, fromNimbo);
  const storedPolicy = before && knownPolicies.find(({ policy }) => policy === before.policy);
  if (before && !storedPolicy) throw new Error(I18n.t('accessControl.changedMeanwhile'));
  const { times, ...fields } =
    before && storedPolicy
      ? { app_group: storedPolicy.app_group, ...overNow(edit, before, storedPolicy) }
      : { applist: edit.applist, comment: edit.comment, times: edit.times, ip_slots: [edit.range] };
  const policy: AppPolicy = {
    ...fields,
    enable: storedPolicy?.enable ?? '1',
    func: 'ca_set_app_policy',
    ip_group: storedPolicy?.ip_group ?? '',
    policy: storedPolicy?.policy ?? '',
    time_mode: storedPolicy?.time_mode ?? 'calendar',
    tr_group: times,
    tr_slots: {},
  };
  // The same rule twice would do no more. An earlier try may have made it.
  const isThere = (rules: StoredPolicy[]) =>
    rules.some(
      (otherPolicy) => (!storedPolicy || otherPolicy.policy === storedPolicy.policy) && isAs(otherPolicy, policy),
    );
  if (isThere(knownPolicies)) return;
  await makeChange(
    () =>
      fromNimbo
        ? writeInCloud(network, policy)
        : atGateway(network, (host, sid) => dataOf(kestroSetAppBlockRule(host, sid, policy))),
    async () => isThere(await readPolicies(network, fromNimbo)),
  );
};

export const changeRange = (network: NetworkRecord, fromNimbo: boolean, policy: StoredPolicy, range: string) => {
  const { comment, applist, tr_group } = policy;
  return savePolicy(network, fromNimbo, { comment, applist, range, times: timeGroupOf(tr_group) }, policy);
};

export const deletePolicy = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  { policy }: StoredPolicy,
): Promise<void> => {
  const isThere = async () =>
    (await readPolicies(network, fromNimbo)).some((otherPolicy) => otherPolicy.policy === policy);
  await makeChange(
    () =>
      fromNimbo
        ? writeInCloud(network, { func: 'ca_del_app_policy', names: [policy] })
        : atGateway(network, (host, sid) => dataOf(kestroDelAppBlockRule(host, sid, [policy]))),
    async () => !(await isThere()),
  );
  // Another user who saves the rule at the same time creates it again.
  if (await lookAgain(isThere)) throw new Error(I18n.t('accessControl.changedMeanwhile'));
};

const timeKeys = ['common.workday', 'common.weekend', 'common.allTime'] as const;

/** The times that a rule can have, with their names in the current language. */
export const timeGroups = () => timeKeys.map((key) => I18n.t(key));

/** Returns the name in the current language of a rule's times, or the stored name if it is none of these. */
export const timeGroupOf = (stored: string): string => {
  const key = timeKeys.find((timeKey) => isStoredText(timeKey, stored));
  return key ? I18n.t(key) : stored;
};

export const rangeOf = ({ ip_name, ip_slots }: StoredPolicy): string =>
  isEverybody(ip_name) ? EVERYBODY : (ip_slots?.[0] ?? DEFAULT_RANGE);

/** What is wrong with an address range; empty when nothing is. */
export const checkIpSegment = (range: string): string => {
  if (!range.includes('-')) return I18n.t('appBlock.inputIpExample');
  const [start = '', end = '', ...more] = range.split('-').map((ip) => ip.trim());
  if (!isValidIpAddress(start) || !isValidIpAddress(end) || more.length) return I18n.t('appBlock.ipFormatError');
  return ipToLong(end) < ipToLong(start) ? I18n.t('appBlock.ipAddrBeginEndError') : '';
};
