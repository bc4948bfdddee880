import { Text } from 'react-native';
import { DeviceRow } from '#/components/device/DeviceRow';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Empty } from '#/components/screen/Empty';
import { Notice } from '#/components/screen/Notice';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { type } from '#/components/theme';
import { macText } from '#/core/helpers/mac';
import { navigate, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { MeshSwitch } from '#/features/devDetail';
import { wifiToJoin } from '#/services/device/phoneWifi';
import { RouterWifiGone } from '../RouterWifiGone';
import { useRouterWifi } from '../useRouterWifi';
import type { PairableRouter } from './pairing';
import { Ripples } from './Ripples';
import { useMeshSearch } from './useMeshSearch';

/**
 * Looks for new routers near the home's own, and lists them. A button lets one join the home. If there are none, says
 * what may be wrong. If the phone has left the home's Wi-Fi, asks the user to join that first.
 */
export default function FindMeshDevice({ route }: ScreenProps<'FindMeshDevice'>) {
  const t = I18n.t;
  const { network } = route.params;
  const [mainRouter] = network.masterList ?? [];
  const ssidName = wifiToJoin(network.ssidList, network.mainSsid);
  const wifi = useRouterWifi(ssidName);
  const otherSsids = (network.ssidList ?? []).map((ssid) => ssid.ssidName);
  const { foundRouters, isSearching, fault, search } = useMeshSearch(
    network,
    async () => !ssidName || wifi.isOn(...otherSsids),
  );
  useHeader({ title: t('mesh.findMeshDev') });

  const openPairing = (device: PairableRouter) => {
    trackEvent(eventRecords.evClickMeshDevice, { sn: device.sn }, { network });
    navigate('MeshDevice', { network, device });
  };
  const searchAgain = () => {
    trackEvent(eventRecords.evClickMeshResearch);
    search();
  };

  if (wifi.isGone) {
    const onJoined = () => {
      wifi.dismiss();
      search();
    };
    return <RouterWifiGone ssidName={ssidName} current={wifi.current} onJoined={onJoined} />;
  }
  if (!isSearching && !foundRouters.length) {
    return (
      <Screen
        foot={
          <Button type="primary" onPress={searchAgain}>
            {t('mesh.searchRestry')}
          </Button>
        }
      >
        {fault ? <Notice tone="danger" text={fault} /> : null}
        <Empty icon="router-wireless" title={t('mesh.searchUnFound')} />
        <Rows>
          {[1, 2, 3].map((tip) => (
            <Row key={tip} icon="information" title={t(`mesh.searchUnFoundTips${tip}`)} />
          ))}
        </Rows>
        {mainRouter ? <MeshSwitch page={{ network, fromNimbo: true, item: mainRouter }} /> : null}
      </Screen>
    );
  }
  return (
    <Screen>
      <Card>
        <Text role="heading" style={[type.title, { textAlign: 'center' }]}>
          {t('mesh.searching')}
        </Text>
        <Ripples />
      </Card>
      {foundRouters.length ? (
        <Rows title={t('mesh.searchFound')}>
          {foundRouters.map((device) => {
            const name = device.hostName || device.deviceType;
            return (
              <DeviceRow
                key={device.mac}
                device={device}
                name={name}
                notes={[macText(device.mac)]}
                control={
                  <Button
                    type="primary"
                    size="small"
                    accessibilityLabel={`${t('mesh.join')}, ${name}, ${macText(device.mac)}`}
                    onPress={() => openPairing(device)}
                  >
                    {t('mesh.join')}
                  </Button>
                }
              />
            );
          })}
        </Rows>
      ) : null}
    </Screen>
  );
}
