/*
 * Offers an upgrade if the main device's firmware is too old to manage switches and the newest one
 * isn't. On-site and cloud readings each have a handler, and both lead to `findOldFirmware`, which
 * asks for the newest firmware only after the checks that need no request. Pressing the notice
 * tracks the click, offers the upgrade and then lets this module's notices expire.
 */
import { judgeNewVersion, judgeNewVersionRealse } from '#/core/helpers/version';
import { WIRELESS_ROUTER_GATEWAY_MODEL } from '#/core/productTypes';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { mainUpgradeOf, offerUpgrade } from '#/features/upgrade';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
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
const UPGRADE_WARN_TYPE = 2000001;

const MANAGES_SWITCHES_SINCE = 16;
const GATEWAY_MANAGES_SWITCHES_SINCE = '06181507';

/**
 * Models with the gateway's name in theirs must pass two tests, the generation and the release;
 * for others the generation is enough.
 */
const isTooOld = (model: string, version: string | undefined) =>
  !judgeNewVersion(version, MANAGES_SWITCHES_SINCE) ||
  (model.includes(WIRELESS_ROUTER_GATEWAY_MODEL) && !judgeNewVersionRealse(version, GATEWAY_MANAGES_SWITCHES_SINCE));

const upgrade = async (network: NetworkRecord, fromNimbo: boolean, topoType: string) => {
  const event = fromNimbo ? eventRecords.evClickUpdateBtn : eventRecords.evClickLocalUpdateBtn;
  trackEvent(event, {}, { network, ...(fromNimbo && { fromNimbo }) });
  await offerUpgrade(network, fromNimbo, topoType);
  // This waits for the offer to end; if that fails, the notices stay as they are.
  expireCurrentNotices(moduleName);
};

/**
 * Returns a notice if the network's main device can't manage switches with its firmware, but could with a newer one.
 */
const findOldFirmware = async (
  network: NetworkRecord,
  state: ExtraData['reState'],
  fromNimbo: boolean,
): Promise<NoticeRecord[]> => {
  // Without a state the type is empty, which is not in the list below, so there is no notice.
  const { topoType = '' } = state ?? {};
  const mainDevice = network.masterList?.find(isOnlineNow);
  // Only gateways ("vu") and access points manage switches.
  if (!['ap', 'vuap', 'vu'].includes(topoType) || !mainDevice?.serialNumber) return [];
  const { productClass = '', softwareVersion } = mainDevice;
  if (!/VU|KIV/.test(productClass) || !isTooOld(productClass, softwareVersion)) return [];
  const firmware = await mainUpgradeOf(network);
  // The firmware may come wrapped in `newVersion` or as it is.
  const newestFirmware = firmware?.newVersion ?? firmware;
  // Newer alone is not enough: a device on B15P2 gets no notice for B15P9, but does for B16P9.
  if (!judgeNewVersion(newestFirmware?.versionCode, MANAGES_SWITCHES_SINCE)) return [];
  return [
    {
      data: {
        warnType: UPGRADE_WARN_TYPE,
        warnLevel: 'NORMAL',
        fenglei: 'notice',
        createTime: foundAt(),
        fromNimbo,
        pinned: true,
        groupId: groupIdOf(network),
        warnTypeDesc: I18n.t('notice.switchUpgradeNoticeTitle'),
        warnLog: I18n.t('notice.switchUpgradeNoticeContent'),
        solution: I18n.t('notice.switchUpgradeNoticeSolution'),
      },
      navigateFunc: () => upgrade(network, fromNimbo, topoType),
    },
  ];
};

addNoticeLocalHandler((network, extra) => {
  // A state that is still being read is not waited for; this reading then simply has no such
  // notice.
  return extra instanceof Promise ? [] : findOldFirmware(network, extra?.localState, false);
}, moduleName);
addNoticeRemoteHandler((network, extra) => {
  return extra instanceof Promise ? [] : findOldFirmware(network, extra?.reState, true);
}, moduleName);
