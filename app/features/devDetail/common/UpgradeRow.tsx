import { ask } from '#/components/overlay/ask';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { transformDeviceInfo } from '#/core/helpers/deviceInfo';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { deviceUpgradeProcess, isNeedUpgrade, openLocalUpgrade } from '#/features/upgrade';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { platformName } from '#/platform/phone';
import type { DevicePage } from './devicePage';
import { deviceKey } from './useDevice';

type Props = { page: DevicePage; device: DeviceRecord };

/** The phone brings firmware to devices that are in the room; home routers take it from iPhones, too. */
const canBring = ({ fromNimbo, item }: DevicePage) =>
  !fromNimbo && (platformName === 'android' || item.productType === 'WIM');

/** Stands there when there is newer firmware for the device. */
export function UpgradeRow({ page, device }: Props) {
  const t = I18n.t;
  const { network, fromNimbo } = page;
  const { deviceTypeName, softwareT } = transformDeviceInfo(device, fromNimbo);
  const { data } = useRead([...deviceKey(page), 'firmware', softwareT], async () => ({
    need: canBring(page) ? await isNeedUpgrade(deviceTypeName, device.hardwareVersion, softwareT) : undefined,
  }));
  const target = data?.need?.target;
  const { recommendSoftwareVersion = '' } = device;
  const version = fromNimbo
    ? recommendSoftwareVersion !== softwareT && recommendSoftwareVersion
    : (target?.newVersion ?? target)?.versionCode;
  if (!version) return null;
  const bring = () =>
    ask({
      title: t('devDetail.upgradeTitle'),
      message: t('netInfo.vuFirmwareUpgradeTip'),
      buttons: [
        { text: t('common.cancel'), style: 'cancel' },
        {
          text: t('devDetail.upgrade'),
          onPress: () =>
            target && void openLocalUpgrade({ network, targetVersion: target, device, needGobackHome: true }),
        },
      ],
    });
  return (
    <Rows>
      <Row
        title={t('devDetail.upgrade')}
        value={t('devDetail.available', { version: version.split(',')[0] })}
        onPress={fromNimbo ? () => void deviceUpgradeProcess(undefined, network, true) : bring}
      />
    </Rows>
  );
}
