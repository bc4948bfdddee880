import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { retryUntilAnswered } from '#/core/changes/writeAndVerify';
import { Constant } from '#/core/constants/Constant';
import { navigateByName } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { type CloudResult, cloudCall, failed, route } from '#/services/cloud/cloudCall';
import { getWarnLog, type WarnQuery } from '#/services/cloud/monitor';
import { callInTenant, withTenant } from '#/services/cloud/tenants';
import { addGlobleNoticeHandler, type NoticeClassSummary } from '../registry/accountNotices';
import type { NoticeData, NoticeRecord, Outcome } from '../registry/NoticeRecord';
import { addNoticeRemoteHandler, expireCurrentNotices } from '../registry/networkNotices';
import { alarmTypes, rebuildAcConflictLog, rebuildDhcpLog } from './alarmLogs';
import { _navigateFunc, NIMBO_WARN } from './alarmOpeners';
import { switchWarning } from './warnSwitches';

const { dhcp, switchDhcp, controllers, cameraPort } = alarmTypes;

const WARN_TYPES = [
  ...[1001, 7003, 7004, 7006, 7007, 7008, 7009, 7010, 8003, 8004, 8005, 9003, 9004, 9008, 9009, 7002],
  ...[switchDhcp, 12041, dhcp, 16001, controllers, 12022, 12070],
];
const WARN_TYPES_INTL = [...WARN_TYPES, cameraPort];

/** Reads the alarms that the cloud has raised and that aren't over. `filter`: for which network and time. */
const readAlarms = (network: Pick<NetworkRecord, 'tenantId'>, filter: WarnQuery) =>
  callInTenant(network, () =>
    getWarnLog({
      ...filter,
      isEliminate: false,
      allOvra: true,
      warningTypes: Constant.isIntlVersion() ? WARN_TYPES_INTL : WARN_TYPES,
    }),
  );

/**
 * Converts an alarm of the cloud to a notice with a readable text. Without a network, its times are in the phone's
 * time zone.
 */
const toData = async (entry: object, network?: NetworkRecord): Promise<NoticeData> => {
  const alarm = entry as NoticeData;
  const { warnType, createTime, warnLog = '' } = alarm;
  const isDhcp = warnType === dhcp || warnType === switchDhcp;
  const isRebuilt = isDhcp || (warnType === controllers && network);
  const rebuild = () =>
    isDhcp
      ? rebuildDhcpLog(network, warnType, createTime, warnLog)
      : rebuildAcConflictLog(network, createTime, warnLog);
  return {
    ...alarm,
    // One unreadable log must not hide the others.
    ...(isRebuilt && (await rebuild().catch((error) => void console.log('alarm log not readable', error)))),
    ...(isDhcp && { warnTypeDesc: I18n.t('notice.multipleDhcpLog') }),
    fenglei: 'warn',
  };
};

const removeAlarm = cloudCall(
  (id: number) => ({
    method: 'DELETE',
    route: route`/service/api/warn/warnlog/${id}/del?access_token=`,
    timeout: 5000,
  }),
  // Code 2: another user has already deleted it.
  ({ code, msg = '' }) => ({ msg, success: code === 0 || (code === 2 && msg.includes('参数id')) }),
);

/**
 * Sends a change of alarms to the cloud. Checks the user's right first, because a deletion doesn't name the network.
 * Repeats requests without an answer, which does no harm.
 */
const changeAlarms = async (
  network: NetworkRecord | undefined,
  sendChange: () => Promise<CloudResult>,
): Promise<Outcome> => {
  try {
    if (network) await demandWriting(network);
    await retryUntilAnswered(() => withTenant(network ?? {}, () => ensureSuccess(sendChange())));
    return { success: true, msg: '' };
  } catch (error) {
    return failed(error);
  }
};

const deleteWarnLog = (id: number): Promise<Outcome> => changeAlarms(undefined, () => removeAlarm(id));

/**
 * Deletes an alarm. With `enable` false, switches off its type first: if that fails, the alarm is still there to try
 * again.
 */
const deleteNoticeAlarm = async ({ id, groupId, warnType }: NoticeData, { enable }: { enable?: boolean } = {}) => {
  if (typeof id !== 'number') return { success: false, msg: 'No ID' };
  const [network] = networkStore.queryNetwork({ filter: ({ nimboGroupId }) => nimboGroupId === groupId });
  if (enable === false && typeof groupId === 'number') {
    const switchResult = await changeAlarms(network, () => switchWarning(groupId, warnType, false));
    if (!switchResult.success) return switchResult;
  }
  const deletion = await changeAlarms(network, () => removeAlarm(id));
  if (deletion.success) expireCurrentNotices(NIMBO_WARN);
  return deletion;
};

/** Returns the newest alarms of a network as notices. */
const listNetworkAlarms = async (network: NetworkRecord): Promise<NoticeRecord[]> => {
  const { nimboGroupId: groupId } = network;
  // Without a group, the cloud returns the alarms of all networks.
  if (!groupId || groupId < 0) return [];
  const { msg, data, totalCount } = await ensureSuccess(readAlarms(network, { groupId, page: 1, perPage: 50 }));
  if (!data && totalCount !== 0) throw new Error(msg);
  const notices: NoticeRecord[] = [];
  for (const entry of data ?? []) {
    notices.push({
      data: await toData(entry, network),
      navigateFunc: _navigateFunc,
      delFunc: deleteNoticeAlarm,
    });
  }
  // The page reads from its notices how many older ones there are: one of them has to carry the number.
  const lastNotice = notices.at(-1);
  if (lastNotice) lastNotice.data.older = Math.max(0, (totalCount ?? 0) - notices.length);
  return notices;
};

/**
 * Returns a page of the alarms of all of the user's own networks. Asking the tenants of shared ones, too, would delay
 * all other requests.
 */
const searchNimboWarn = async (page: number, perPage: number, filter: object = {}) => {
  const reply = await readAlarms({}, { ...filter, page, perPage });
  if (!reply.success) return { success: false, msg: reply.msg };
  const { success, data: entries = [], totalCount } = reply;
  const data: NoticeRecord[] = [];
  for (const entry of entries) {
    data.push({ data: { ...(await toData(entry)), fromGloble: true }, navigateFunc: _navigateFunc });
  }
  return { success, msg: '', data, totalCount };
};

const countNimboWarn = async (filter: object = {}): Promise<NoticeClassSummary> => {
  const result = await searchNimboWarn(1, 1, filter);
  if (!result.success) return result;
  const content = result.data?.[0]?.data.warnTypeDesc ?? '';
  return { ...result, readNum: 0, unReadNum: result.totalCount, id: NIMBO_WARN, desc: I18n.t('notice.warn'), content };
};

addNoticeRemoteHandler(listNetworkAlarms, NIMBO_WARN);
addGlobleNoticeHandler(NIMBO_WARN, searchNimboWarn, countNimboWarn, deleteWarnLog, () => {
  navigateByName('DiagnosisInfoListAll');
});
