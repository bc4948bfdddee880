import { DeviceRow } from '#/components/device/DeviceRow';
import { useHeader } from '#/components/header/useHeader';
import { Empty } from '#/components/screen/Empty';
import { IconTile } from '#/components/screen/IconTile';
import { Notice } from '#/components/screen/Notice';
import { navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import { shortVersion } from '../versionLabel';
import { CardList } from './CardList';
import { CardPage } from './CardPage';
import { groupCards } from './groups';
import { upgradeKey } from './useInstallation';

/**
 * Says that every device of the network that is online runs the firmware that the cloud recommends, and lists the
 * devices. Devices that are offline are mentioned: their firmware is unknown.
 */
export default function NoUpgrade({ route }: ScreenProps<'NoUpgrade'>) {
  const { network, fromNimbo } = route.params;
  useHeader({
    title: I18n.t('toolkit.networkUpgrade'),
    subtitle: network.networkName,
    right: {
      label: I18n.t('upgradeNet.upgradeRecord'),
      icon: 'lishi',
      onPress: () => navigate('UpgradeLog', { network, fromNimbo }),
    },
  });
  const query = useRead(upgradeKey(network, 'devices'), () => getDevicesList(network, true));
  return (
    <CardPage query={query} failure={I18n.t('deviceUpdate.notRead')}>
      {({ deviceList }) => {
        const offlineCount = deviceList.filter((device) => !isOnlineNow(device)).length;
        return (
          <CardList
            query={query}
            above={
              <>
                {offlineCount ? <Notice text={I18n.t('deviceUpdate.awayUnread', { count: offlineCount })} /> : null}
                {offlineCount && offlineCount === deviceList.length ? null : (
                  <Empty
                    picture={<IconTile name="chenggong" tone="success" size={56} round />}
                    title={I18n.t(offlineCount ? 'deviceUpdate.upToDateNote' : 'deviceUpdate.upToDate')}
                    text={offlineCount ? undefined : I18n.t('deviceUpdate.upToDateNote')}
                  />
                )}
              </>
            }
            cards={groupCards(deviceList)}
            keyOf={({ serialNumber }) => serialNumber}
          >
            {(device) => (
              <DeviceRow device={device} notes={[device.serialNumber, shortVersion(device.softwareVersion)]} />
            )}
          </CardList>
        );
      }}
    </CardPage>
  );
}
