/*
 * Registers a local source that makes one notice for each device the main device lists as offline,
 * except those this phone is upgrading. Tapping a notice leads through `openReasons` to a page for
 * the whole network, not for the single device. Bridge projects yield nothing.
 */
import { toast } from '#/core/helpers/toast';
import { navigate } from '#/core/navigation';
import { rememberScreen } from '#/core/rememberScreen';
import { I18n } from '#/core/text/I18n';
import { phoneUpgradesOf } from '#/model/devices/phoneUpgrades';
import { readAtMainDevice } from '#/model/onSite/mainDeviceSession';
import { hasSkill } from '#/model/skills/skillNames';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { _kestroDevList } from '#/services/device/deviceLists';
import { groupIdOf, type NoticeRecord } from '../registry/NoticeRecord';
import { addNoticeLocalHandler, expireCurrentNotices, foundAt, getExtraData } from '../registry/networkNotices';

const moduleName = 'DEVICE_OFFLINE_MODULE';
const OFFLINE_WARN_TYPE = 1000067;

/** Opens the page that finds out why devices are offline, if the network's devices can do that. */
const openReasons = async (network: NetworkRecord) => {
  // The screen has to be remembered before the wait. If the user has moved on by the time the data
  // arrives, neither a page nor a message may interrupt them.
  const isHere = rememberScreen();
  // The extra data is optional: if reading it fails, the page still opens, with an empty
  // `topoInfo`.
  const extraData = await Promise.resolve(getExtraData()).catch(() => undefined);
  if (!isHere()) return;
  // Without this skill the user gets a message, and the notices stay because they aren't expired.
  if (!hasSkill(network.skills, 'offlineCheck')) {
    return toast.showCenterTips(I18n.t('notice.offlineNoticeError'));
  }
  const { topoInfo = {} } = extraData?.localState ?? {};
  navigate('NetOffDevInfo', { network: { ...network }, localOnly: true, topoInfo });
  expireCurrentNotices(moduleName);
};

addNoticeLocalHandler(async (network) => {
  if (network.isBridgeProject) return [];
  // The address and token are taken from `network` at the time of the call, so a repeated call
  // uses the values it holds then.
  const read = () => _kestroDevList(network.mainDeviceUrl, network.kestroUserToken, { status: 'OFF' });
  const { devices, msg } = await readAtMainDevice(network, read);
  if (!devices) throw new Error(msg);
  // Devices that install firmware from this phone will be back.
  const installing = phoneUpgradesOf(network);
  // With A and B offline and B installing, just A gets a notice.
  const missingDevices = devices.filter(({ serialNumber }) => !installing.includes(serialNumber));
  return missingDevices.map(
    ({ deviceType, serialNumber, hostName, product }): NoticeRecord => ({
      data: {
        warnType: OFFLINE_WARN_TYPE,
        warnLevel: 'MAJOR',
        fenglei: 'warn',
        createTime: foundAt(),
        groupId: groupIdOf(network),
        productClass: deviceType,
        sn: serialNumber,
        deviceName: hostName,
        warnTypeDesc: I18n.t('notice.offlineNoticeTitle'),
        warnLog: I18n.t('notice.offlineNoticeContent'),
        solution: product === 'LOQ' ? '' : I18n.t('notice.offlineNoticeSolution'),
      },
      navigateFunc: () => openReasons(network),
    }),
  );
}, moduleName);
