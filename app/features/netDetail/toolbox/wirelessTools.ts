import { ask } from '#/components/overlay/ask';
import { tell } from '#/components/overlay/tell';
import { judgeNewVersion } from '#/core/helpers/version';
import { navigate } from '#/core/navigation';
import { userLogMaint } from '#/core/telemetry/userLog';
import { userLogData } from '#/core/telemetry/userLogData';
import { I18n } from '#/core/text/I18n';
import { isNeedUpgrade } from '#/features/upgrade';
import { getPriority5Genable, isTooOldToRoam, optimisationOpenerFor } from '#/features/wireless';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import { readAtMainDevice } from '#/model/onSite/mainDeviceSession';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { openAutoTune } from './autoTune';
import { upgradeNetwork } from './networkActions';
import { open, openWithTopology, proceed, sayWhyNot, type Tools } from './opening';
import type { Toolbox } from './Toolbox';

const { optimization } = userLogData;

const readDevices = async ({ network, fromNimbo }: Pick<Toolbox, 'network' | 'fromNimbo'>, productType: string) => {
  const read = () => getDevicesList(network, fromNimbo, { productType });
  const { success, msg, deviceList } = await (fromNimbo ? read() : readAtMainDevice(network, read));
  if (!success) throw new Error(msg);
  return deviceList;
};

/** Whether there may be firmware with which this access point can roam. */
const mayGetFirmwareToRoam = ({ recommendSoftwareVersion = '', isUpgradeUnread, ...device }: DeviceRecord) =>
  isUpgradeUnread ||
  (!!recommendSoftwareVersion && !isTooOldToRoam({ ...device, softwareVersion: recommendSoftwareVersion }));

/**
 * Reads whether the access points' firmware is new enough to tune their roaming. `awaitsFirmware`: none is, and there
 * is no newer one.
 */
export const readRoamingFirmware = async (network: NetworkRecord) => {
  // Only the cloud knows which firmware there is, and it is the cloud that sets the roaming.
  const devices = await readDevices({ network, fromNimbo: true }, 'KIV,WIM');
  const oldDevices = devices.filter((device) => isOnlineNow(device) && isTooOldToRoam(device));
  const hasOld = oldDevices.length > 0;
  const hasNew = devices.some((device) => !isTooOldToRoam(device));
  const mayUpgrade = oldDevices.some(mayGetFirmwareToRoam);
  return { hasOld, hasNew, mayUpgrade, awaitsFirmware: hasOld && !hasNew && !mayUpgrade };
};

export const wirelessTools = {
  channelOptimize: {
    log: [userLogMaint, optimization, optimization.optimization],
    start: ({ network, fromNimbo, run }) => run(() => optimisationOpenerFor(network, fromNimbo)),
  },
  zar: { start: openAutoTune },
  staBwList: {
    start: (toolbox) => {
      const { network, fromNimbo, run } = toolbox;
      run(async () => {
        const devices = await readDevices(toolbox, 'HUX');
        const canFilter = devices.some((device) => isOnlineNow(device) && judgeNewVersion(device.softwareVersion, 32));
        return () =>
          canFilter ? navigate('StaBlackWhiteList', { network, fromNimbo }) : sayWhyNot('NetInfoDetail.needUpdateHux');
      });
    },
  },
  staLoadBalance: {
    start: ({ network, fromNimbo, run }) => {
      const controller = network.masterList?.find(({ productType }) => productType === 'DUX');
      if (!controller) return;
      const { productClass, hardwareVersion, softwareVersion } = controller;
      run(async () => {
        const { target } = await isNeedUpgrade(productClass, hardwareVersion, softwareVersion);
        const newFirmware = target?.newVersion ?? target;
        const needsUpgrade = judgeNewVersion(newFirmware?.versionCode, 32) && !judgeNewVersion(softwareVersion, 32);
        return () =>
          needsUpgrade ? sayWhyNot('NetInfoDetail.hovUpgradeTips') : open('StaLoadBalance', { network, fromNimbo });
      });
    },
  },
  fiveGfirst: {
    start: ({ network, fromNimbo, run }) => {
      run(async () => {
        const { code, msg } = await getPriority5Genable(network);
        if (code === 0) return () => open('FiveGfirstIndex', { network, fromNimbo });
        const message = code === 1 ? I18n.t('fiveGfirst.noSupportHint', { noSupportMsg: msg }) : msg;
        return () => void ask({ message, buttons: [{ text: I18n.t('common.gotit') }] });
      });
    },
  },
  roamingTuning: {
    start: (toolbox) => {
      const { network, run } = toolbox;
      const openTuning = () => openWithTopology('RoamOptimizeStart', toolbox);
      run(async () => {
        const { hasOld, hasNew, mayUpgrade, awaitsFirmware } = await readRoamingFirmware(network);
        if (!hasOld) return openTuning;
        if (awaitsFirmware) return () => tell('common.notice', I18n.t('netRoaming.noFirmware'));
        const ways: Parameters<typeof proceed>[1][] = [];
        if (mayUpgrade) ways.push(['netRoaming.continueUpgroude', () => upgradeNetwork(toolbox)]);
        if (hasNew) ways.push(['netRoaming.continueRoaming', openTuning]);
        return () => proceed(hasNew ? 'netRoaming.unSupportText' : 'netRoaming.firmwareFirst', ...ways);
      });
    },
  },
  netRoaming: { start: (toolbox) => openWithTopology('NetRoamingIndex', toolbox) },
  highDensityEnvTesting: { screen: 'HighDensityInstructions' },
} satisfies Partial<Tools>;
