import { Refused } from '#/core/changes/ensureSuccess';
import { makeChange } from '#/core/changes/writeAndVerify';
import { CompareTwoObj } from '#/core/helpers/data';
import { ipToLong, isValidIpAddress } from '#/core/helpers/ipv4';
import { isPrivateAddress } from '#/core/privateAddress';
import { I18n } from '#/core/text/I18n';
import { isStoredText } from '#/core/text/storedTexts';
import { askByRelay, changeByRelay } from '#/model/cloud/relay';
import { atGateway } from '#/model/onSite/deviceSession';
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
export type StoredPolicy = Omit<AppPolicy, 'func'>;

type EditedFields = Pick<StoredPolicy, 'comment' | 'applist' | 'tr_group' | 'ip_slots' | 'ip_name' | 'app_group'>;

/** A kind of application, or a single one. */
export type AppNode = { name: string; children?: AppNode[] };

const READ_COMMAND = 'dev_sta get -m content_audit';
// Two blanks stand before its document.
const WRITE_COMMAND = 'dev_sta set -m content_audit ';

const gatewaySnOf = (network: NetworkRecord) => gatewayOf(network).sn ?? '';

const readInCloud = async <T>(network: NetworkRecord, func: string): Promise<T> => {
  const [answer] = await askByRelay(network, gatewaySnOf(network), [`${READ_COMMAND} ${quotedJson({ func })}`]);
  // A gateway that doesn't know the command prints nothing.
  if (!answer?.rsp) throw new Refused(I18n.t('sceneConfig.notCommandReturned'));
  if (answer.rsp.code) throw new Refused(answer.rsp.msg, answer.rsp.code);
  return answer.rsp;
};

/** Returns a function that reads a list of the gateway, through the cloud or on site. */
const listReader =
  <T>(cloudFunction: string, readOnSite: typeof kestroGetAppBlockRuleList) =>
  async (network: NetworkRecord, fromNimbo: boolean): Promise<T[]> => {
    const answer = fromNimbo
      ? await readInCloud<{ list?: T[] }>(network, cloudFunction)
      : await atGateway<{ list?: T[] }>(network, (host, sid) => dataOf(readOnSite(host, sid)));
    if (!answer) throw new Error(I18n.t('utils.deviceBusy'));
    return answer.list ?? [];
  };

export const readPolicies = listReader<StoredPolicy>('ca_get_app_policy', kestroGetAppBlockRuleList);

/** The applications that the gateway can recognise, by kinds. */
export const readAppTree = listReader<AppNode>('app_idy_get_app_tree', kestroGetSupportBlockAppTree);

const writeInCloud = (network: NetworkRecord, record: AppPolicy | { func: 'ca_del_app_policy'; names: string[] }) =>
  changeByRelay(network, gatewaySnOf(network), [settingLine(WRITE_COMMAND, record)]);

export const DEFAULT_RANGE = '192.168.110.1-192.168.110.255';

/** Returns the first range of a new rule: the gateway's own network, because other addresses would block no client. */
export const newRange = ({ gwLayerDevices }: NetworkRecord): string => {
  const { localIp = '' } = gwLayerDevices?.[0] ?? {};
  if (!isPrivateAddress(localIp)) return DEFAULT_RANGE;
  const subnetPart = localIp.replace(/\d+$/, '');
  return `${subnetPart}1-${subnetPart}255`;
};

const EVERYBODY = '1.1.1.1-255.255.255.255';

const isEverybody = (name?: string) => isStoredText('appBlock.allIp', name);

type PolicyEdit = { comment: string; applist: string[]; range: string; times: string };

/**
 * Returns the fields that a rule that blocks apps has after the user's edit. What he left as it was `before` stays as
 * the gateway has it now, since another user may have changed it.
 */
const fieldsAfter = (edit: PolicyEdit, before: StoredPolicy, currentPolicy: StoredPolicy): EditedFields => {
  const removedApps = before.applist.filter((name) => !edit.applist.includes(name));
  const addedApps = edit.applist.filter((name) => !before.applist.includes(name));
  const otherApps = currentPolicy.applist.filter((name) => !removedApps.includes(name));
  const isRangeEdited = edit.range !== rangeOf(before);
  // "All addresses" no longer names a narrower range.
  const isNameWrong = isRangeEdited && edit.range !== EVERYBODY && isEverybody(currentPolicy.ip_name);
  return {
    comment: edit.comment === before.comment ? currentPolicy.comment : edit.comment,
    applist: [...new Set([...otherApps, ...addedApps])],
    tr_group: edit.times === timeGroupOf(before.tr_group) ? currentPolicy.tr_group : edit.times,
    // The form shows the first range alone.
    ip_slots: isRangeEdited || !currentPolicy.ip_slots?.length ? [edit.range] : currentPolicy.ip_slots,
    ip_name: isNameWrong ? undefined : currentPolicy.ip_name,
    app_group: currentPolicy.app_group,
  };
};

const fieldsOfNew = ({ comment, applist, times, range }: PolicyEdit): EditedFields => ({
  comment,
  applist,
  tr_group: times,
  ip_slots: [range],
});

/** Whether a stored rule says the same as the one that was sent. */
const isEqual = (storedPolicy: StoredPolicy, { comment, applist, ip_slots, tr_group }: AppPolicy) =>
  CompareTwoObj(
    [storedPolicy.comment, [...storedPolicy.applist].sort(), storedPolicy.ip_slots, storedPolicy.tr_group],
    [comment, [...applist].sort(), ip_slots, tr_group],
  );

/**
 * Saves a rule that blocks apps: a new one, or the user's edit of one that was read as `before`. Throws if another user
 * has deleted that one meanwhile. `fromNimbo`: through the cloud instead of on site.
 */
export const savePolicy = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  edit: PolicyEdit,
  before?: StoredPolicy,
): Promise<void> => {
  const currentPolicies = await readPolicies(network, fromNimbo);
  const currentPolicy = before && currentPolicies.find(({ policy }) => policy === before.policy);
  if (before && !currentPolicy) throw new Error(I18n.t('accessControl.changedMeanwhile'));
  const policy: AppPolicy = {
    ...(before && currentPolicy ? fieldsAfter(edit, before, currentPolicy) : fieldsOfNew(edit)),
    enable: currentPolicy?.enable ?? '1',
    func: 'ca_set_app_policy',
    ip_group: currentPolicy?.ip_group ?? '',
    policy: currentPolicy?.policy ?? '',
    time_mode: currentPolicy?.time_mode ?? 'calendar',
    tr_slots: {},
  };
  // An earlier attempt or another user may have saved the same rule already. A second one would have no effect.
  const isSaved = (policies: StoredPolicy[]) =>
    policies.some(
      (otherPolicy) => (!currentPolicy || otherPolicy.policy === currentPolicy.policy) && isEqual(otherPolicy, policy),
    );
  if (isSaved(currentPolicies)) return;
  await makeChange(
    () =>
      fromNimbo
        ? writeInCloud(network, policy)
        : atGateway(network, (host, sid) => dataOf(kestroSetAppBlockRule(host, sid, policy))),
    async () => isSaved(await readPolicies(network, fromNimbo)),
  );
};

export const changeRange = (network: NetworkRecord, fromNimbo: boolean, policy: StoredPolicy, range: string) => {
  const { comment, applist, tr_group } = policy;
  return savePolicy(network, fromNimbo, { comment, applist, range, times: timeGroupOf(tr_group) }, policy);
};

/** Deletes rules that block apps, all in one request. `fromNimbo`: through the cloud instead of on site. */
export const deletePolicies = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  policies: StoredPolicy[],
): Promise<void> => {
  const names = policies.map(({ policy }) => policy);
  await makeChange(
    () =>
      fromNimbo
        ? writeInCloud(network, { func: 'ca_del_app_policy', names })
        : atGateway(network, (host, sid) => dataOf(kestroDelAppBlockRule(host, sid, names))),
    async () => !(await readPolicies(network, fromNimbo)).some(({ policy }) => names.includes(policy)),
  );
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
