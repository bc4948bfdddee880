import { ask } from '#/components/overlay/ask';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Constant } from '#/core/constants/Constant';
import { transformDeviceInfo } from '#/core/helpers/deviceInfo';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { I18n, withUnit } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { useRead } from '#/core/useRead';
import {
  deviceUpgradeProcess,
  findUpgrade,
  followLocalUpgrade,
  openLocalUpgrade,
  shortVersion,
} from '#/features/upgrade';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { platformName } from '#/platform/phone';
import { feedsPhone } from '../switch/feedsPhone';
import { isSwitch, roleOf, trackSwitchCare } from './deviceActions';
import type { DevicePage } from './devicePage';
import { mayChange } from './mayChange';
import { deviceKey } from './useDevice';

type Props = {
  page: DevicePage;
  /** The device as it is now. */
  device: DeviceRecord;
  isInstalling: boolean;
  /** The progress in percent, if the phone installs the firmware. Undefined if the cloud does. */
  installedPercent?: number;
};

/** On site the phone can install firmware, from an iPhone only on home routers. */
const canInstallByPhone = ({ fromNimbo, item }: DevicePage) =>
  !fromNimbo && (platformName === 'android' || item.productType === 'WIM');

/** What an upgrade means for the network's users. */
const effects: Record<string, string> = {
  GATEWAY: 'netInfo.vuFirmwareUpgradeTip',
  QO: 'netInfo.vuFirmwareUpgradeTip',
  SWITCH: 'devDetail.upgradeSwitch',
};

/**
 * A row that offers newer firmware for a device that is online. While firmware is installed, it shows the progress
 * instead; a press opens the details. Nothing is shown if there is no newer firmware. The firmware is installed by the
 * cloud (`fromNimbo`), or on site by the phone.
 */
export function UpgradeRow({ page, device, isInstalling, installedPercent }: Props) {
  const t = I18n.t;
  const { network, fromNimbo } = page;
  const { deviceTypeName, softwareT, online } = transformDeviceInfo(device, fromNimbo);
  const { data } = useRead([...deviceKey(page), 'firmware', softwareT], async () => ({
    upgrade: canInstallByPhone(page) ? await findUpgrade(deviceTypeName, device.hardwareVersion, softwareT) : undefined,
  }));
  // Newer firmware that the phone can install. The cloud names its own in the device's record.
  const newFirmware = data?.upgrade?.target;
  const { recommendSoftwareVersion = '', serialNumber, isDirect } = device;
  const version = fromNimbo
    ? recommendSoftwareVersion !== softwareT && recommendSoftwareVersion
    : (newFirmware?.newVersion ?? newFirmware)?.versionCode;
  if (isInstalling) {
    const isByPhone = installedPercent !== undefined;
    return (
      <Rows>
        <Row
          title={t('deviceUpdate.upgrading')}
          value={isByPhone ? withUnit(Math.floor(installedPercent), '%') : undefined}
          onPress={() =>
            void (isByPhone ? followLocalUpgrade(serialNumber) : deviceUpgradeProcess(undefined, network, true))
          }
        />
      </Rows>
    );
  }
  if (!version || online !== 'ON') return null;

  /** Asks, and then has the phone send the firmware to the device. */
  const installByPhone = () => {
    const effect = t(effects[roleOf(device)] ?? 'devDetail.upgradeOther');
    // The phone's session, or its Wi-Fi, ends with the restart.
    const cutsPhone = isDirect || feedsPhone(page);
    const needGobackHome = !!cutsPhone || serialNumber === network.mainDeviceSn;
    const install = () => {
      if (!newFirmware) return;
      if (isSwitch(page)) trackSwitchCare(page, 'devDetail.upgrade', eventRecords.evSetFepUpgrade);
      void openLocalUpgrade({ network, targetVersion: newFirmware, device, needGobackHome });
    };
    ask({
      title: t('devDetail.upgradeTitle'),
      message: sentences(effect, cutsPhone && t('devDetail.restartDirect')),
      buttons: [
        { text: t('common.cancel'), style: 'cancel' },
        { text: t('devDetail.upgrade'), onPress: install },
      ],
    });
  };
  /** Has the cloud install the firmware, which asks first. */
  const installByCloud = async () => {
    if (await mayChange(network)) await deviceUpgradeProcess(undefined, network, true, serialNumber);
  };
  // The international cloud upgrades a project's devices only together.
  const isForAll = fromNimbo && Constant.isIntlVersion();
  return (
    <Rows>
      <Row
        title={t(isForAll ? 'devDetail.upgradeProject' : 'devDetail.upgrade')}
        value={t('devDetail.available', { version: shortVersion(version) })}
        onPress={fromNimbo ? () => void installByCloud() : installByPhone}
      />
    </Rows>
  );
}
