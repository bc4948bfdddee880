import type { Tone } from '#/components/theme';
import { Constant } from '#/core/constants/Constant';
import { formatDateTime } from '#/core/helpers/format';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { isStoredText } from '#/core/text/storedTexts';
import { explainOffline } from '#/model/devices/sentAway';
import { isShared } from '#/model/share/isShared';
import { getSyncMsg } from '#/model/store/getSyncMsg';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getCommonTypeInfoList, sumCounts } from '#/model/topology/typeCounts';

/** By scene: the glyph of the domestic edition and that of the international one. */
const sceneIcons: Record<string, [string, string]> = {
  HOTEL: ['jiudian', 'hotel'],
  VILLA: ['jiayong', 'home'],
  SMB: ['xiaoqiyebangong', 'office'],
  MONITOR: ['tongyong1', 'changfang'],
  STORE: ['tongyong1', 'shangyemendian'],
  EDU: ['tongyong1', 'zhongxiaojiaoyu'],
  CHAIN: ['tongyong1', 'shangyezongheti'],
  APARTMENT: ['tongyong1', 'jiudian'],
};

export const sceneIcon = ({ sceneType = '' }: NetworkRecord): string =>
  sceneIcons[sceneType]?.[Constant.isIntlVersion() ? 1 : 0] ?? 'tongyong1';

const typeNames: Record<string, string> = {
  GATEWAY: 'gateways',
  AC: 'controllers',
  SWITCH: 'switches',
  AP: 'accessPoints',
  QO: 'routers',
  PYK: 'bridges',
};

export type TypeCount = { key: string; icon: string; name: string; online: number; total?: number };

const MINUTE_MS = 60000;
const STATE_VALID_MS = 30 * MINUTE_MS;

/** Whether it is known which of a project's devices are online now. */
export const isStateKnown = ({ syncNimboStatus, syncNimboTime = 0 }: NetworkRecord, now = Date.now()): boolean =>
  syncNimboStatus !== 'SYNCOK' || (!!store.getState().app.nimboAuth && now - syncNimboTime < STATE_VALID_MS);

export const typeCount = (
  commonType: string,
  icon: string,
  isKnown: boolean,
  online: number,
  total: number,
): TypeCount => ({
  key: commonType,
  name: I18n.t(`projectV2.${typeNames[commonType] ?? 'devices'}`),
  icon,
  ...(isKnown ? { online, total } : { online: total }),
});

/** One block for each kind of device. */
export const typeCounts = (project: NetworkRecord): TypeCount[] =>
  getCommonTypeInfoList(project.productTypeCountList).map(({ commonType, iconName, onlineCount, totalCount }) =>
    typeCount(commonType, iconName, isStateKnown(project), onlineCount, totalCount),
  );

const syncedText = (time: number, now: number) => {
  if (!time) return I18n.t('projectV2.syncTimeUnknown');
  const minutes = Math.floor((now - time) / MINUTE_MS);
  if (minutes < 1) return I18n.t('projectV2.syncedNow');
  if (minutes < 60) return I18n.t('projectV2.syncedMinutes', { num: minutes });
  if (minutes < 24 * 60) return I18n.t('projectV2.syncedHours', { num: Math.floor(minutes / 60) });
  return I18n.t('projectV2.syncedOn', { date: formatDateTime(time, 'yyyy-MM-dd') });
};

type ProjectState = { tone: Tone; word: string; line: string };

/** Returns the state of a project as its card shows it: one word, a line that explains it, and their colour. */
export const projectState = (project: NetworkRecord, now = Date.now()): ProjectState => {
  const say = (tone: Tone, word: string, line: string) => ({ tone, word: I18n.t(`projectV2.${word}`), line });
  const { syncNimboStatus, syncErrorMsg, productTypeCountList = [], syncNimboTime = 0 } = project;
  const syncMsg = getSyncMsg(project);
  // Without a connection the cloud wasn't even asked.
  const isRefused = syncNimboStatus === 'SYNCERR' && !isStoredText('common.failedForNow', syncErrorMsg);
  if (isRefused) return say('warning', 'syncFailed', syncErrorMsg || I18n.t('Search.notSynced'));
  if (syncNimboStatus !== 'SYNCOK') return say('neutral', 'notSynced', I18n.t('Search.notSynced'));
  if (!isStateKnown(project, now)) return say('neutral', 'stateUnknown', syncedText(syncNimboTime, now));
  const counts = sumCounts(productTypeCountList);
  const { totalCount } = counts;
  // Devices that install firmware aren't called offline: restarting them may damage them.
  const { missingCount, task } = explainOffline(project, counts);
  if (!totalCount) return say('neutral', 'empty', syncMsg || I18n.t('utils.cannotFindAnyDev'));
  const missingText = missingCount ? I18n.t('projectV2.someOffline', { num: missingCount }) : '';
  if (task) {
    const taskText = task === 'restarting' ? syncedText(syncNimboTime, now) : I18n.t('deviceUpdate.upgrading');
    return say('primary', task, missingText || taskText);
  }
  if (missingCount === totalCount) return say('danger', 'offline', syncMsg || I18n.t('projectV2.allOffline'));
  if (missingCount) return say('warning', 'check', syncMsg || missingText);
  const usualLine =
    isShared(project) && project.tenantName
      ? I18n.t('projectV2.sharedBy', { name: project.tenantName })
      : syncedText(syncNimboTime, now);
  return say('success', 'online', syncMsg || usualLine);
};
