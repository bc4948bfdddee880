import { toast } from '#/core/helpers/toast';
import { judgeNewVersion, judgeNewVersionRealse } from '#/core/helpers/version';
import { navigate } from '#/core/navigation';
import { WIRELESS_ROUTER_GATEWAY_MODEL } from '#/core/productTypes';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { deviceUpgradeProcess, isNeedUpgrade, openLocalUpgrade } from '#/features/upgrade';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { groupIdOf, type NoticeRecord } from '../registry/NoticeRecord';
import {
  addNoticeLocalHandler,
  addNoticeRemoteHandler,
  type ExtraData,
  expireCurrentNotices,
  foundAt,
} from '../registry/networkNotices';

const moduleName = 'SWITCH_MGR_UPGRADE';
const UPGRADE = 2000001;

/** From this firmware on a main device manages smart switches. */
const GENERATION = 16;
const RELEASE = '06181507';

const isOld = (model: string, version: string | undefined) =>
  !judgeNewVersion(version, GENERATION) ||
  (model.includes(WIRELESS_ROUTER_GATEWAY_MODEL) && !judgeNewVersionRealse(version, RELEASE));

/** What the phone's firmware list has for the main device. */
const upgradeOf = async ({ masterList }: NetworkRecord) => {
  const { productClass = '', hardwareVersion, softwareVersion } = masterList?.[0] ?? {};
  return (await isNeedUpgrade(productClass, hardwareVersion, softwareVersion)).target;
};

const upgradeRemotely = async (network: NetworkRecord) => {
  trackEvent(eventRecords.evClickUpdateBtn, {}, { network, fromNimbo: true });
  await deviceUpgradeProcess(undefined, network, true);
  expireCurrentNotices(moduleName);
};

const upgradeOnSite = async (network: NetworkRecord, topoType: string) => {
  trackEvent(eventRecords.evClickLocalUpdateBtn, {}, { network });
  if (topoType === 'ap') return navigate('UpgradeLocalNote', { network });
  const targetVersion = await upgradeOf(network);
  if (targetVersion) await openLocalUpgrade({ network, targetVersion });
  else toast.showCenterTips(I18n.t('notice.noFirmwareHere'));
  expireCurrentNotices(moduleName);
};

const find = async (
  network: NetworkRecord,
  state: ExtraData['reState'],
  fromNimbo: boolean,
): Promise<NoticeRecord[]> => {
  const { topoType = '' } = state ?? {};
  const main = network.masterList?.find(({ onlineStatus }) => onlineStatus === 'ON');
  if (!['ap', 'vuap', 'vu'].includes(topoType) || !main?.serialNumber) return [];
  const { productClass = '', softwareVersion } = main;
  if (!/VU|KIV/.test(productClass) || !isOld(productClass, softwareVersion)) return [];
  const target = await upgradeOf(network);
  if (!target || !judgeNewVersion((target.newVersion ?? target).versionCode, GENERATION)) return [];
  return [
    {
      data: {
        ...{ warnType: UPGRADE, warnLevel: 'NORMAL', fenglei: 'notice', createTime: foundAt() },
        ...{ fromNimbo, pinned: true, groupId: groupIdOf(network) },
        warnTypeDesc: I18n.t('notice.switchUpgradeNoticeTitle'),
        warnLog: I18n.t('notice.switchUpgradeNoticeContent'),
        solution: I18n.t('notice.switchUpgradeNoticeSolution'),
      },
      navigateFunc: () => (fromNimbo ? upgradeRemotely(network) : upgradeOnSite(network, topoType)),
    },
  ];
};

addNoticeLocalHandler((network, extra) => {
  return extra instanceof Promise ? [] : find(network, extra?.localState, false);
}, moduleName);
addNoticeRemoteHandler((network, extra) => {
  return extra instanceof Promise ? [] : find(network, extra?.reState, true);
}, moduleName);
