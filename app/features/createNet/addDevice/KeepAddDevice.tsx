import { DeviceRow } from '#/components/device/DeviceRow';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Empty } from '#/components/screen/Empty';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { navigate, type ScreenProps, useBackButton } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { getAddDeviceHistoryList } from '#/model/create/addDeviceHistory';
import { kindLabel } from './NewDevice';
import { openProject } from './openProject';

/**
 * Shows the device that was just added, and those added before it. The user can add another one or open the project.
 */
export default function KeepAddDevice({ route }: ScreenProps<'KeepAddDevice'>) {
  const t = I18n.t;
  const { network, ...device } = route.params;
  const finish = () => openProject(network);
  useHeader({ title: t('addDevice.addDevice'), subtitle: network.networkName, onBack: finish });
  useBackButton(finish);
  const addMore = () => navigate('ScanDeviceQrCode', { network, qrCodeInfo: undefined, activeTab: 0 });
  const earlierDevices = getAddDeviceHistoryList().filter(({ deviceSn }) => deviceSn !== device.deviceSn);
  return (
    <Screen
      foot={[
        <Button key="finish" onPress={finish}>
          {t('createNet2.openProject')}
        </Button>,
        <Button key="more" type="primary" onPress={addMore}>
          {t('common.continueAdd')}
        </Button>,
      ]}
    >
      <Empty icon="chenggong" title={t('addDevice.added')} text={t('addDevice.addedText')} />
      {[
        { title: t('addDevice.justAdded'), devices: [device] },
        { title: t('addDevice.addedBefore'), devices: earlierDevices },
      ].map(({ title, devices }) =>
        devices.length ? (
          <Rows key={title} title={title}>
            {devices.map(({ deviceType, deviceModel, deviceSn, deviceName }) => (
              <DeviceRow
                key={deviceSn}
                device={{ deviceType: deviceModel || deviceType }}
                name={deviceName || deviceModel || kindLabel(deviceType)}
                notes={[labelled('SN', deviceSn)]}
              />
            ))}
          </Rows>
        ) : null,
      )}
    </Screen>
  );
}
