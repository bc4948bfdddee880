import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { onNetworkWifi } from '#/components/network/onNetworkWifi';
import { tell } from '#/components/overlay/tell';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { navigate, type ScreenProps } from '#/core/navigation';
import { rememberScreen } from '#/core/rememberScreen';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { wifiToJoin } from '#/services/device/phoneWifi';

const words = (key: string, params?: object) => I18n.t(`netRoaming.${key}`, params);

/**
 * Explains a test of how well the phone changes between access points while the user walks through the building. The
 * button starts it, if the phone is on the network's Wi-Fi.
 */
export default function NetRoamingIndex({ route }: ScreenProps<'NetRoamingIndex'>) {
  const { network } = route.params;
  const { ssidList, mainSsid, networkName, nimboGroupId } = network;
  useHeader({
    title: I18n.t('toolkit.netRoaming'),
    subtitle: networkName,
    right: {
      label: words('instructions'),
      icon: 'help-circle',
      onPress: () => {
        trackEvent(eventRecords.evRecodeToRoamingIns);
        tell('netRoaming.instructions', words('instructionsText'));
      },
    },
  });

  const start = async () => {
    if (!(await onNetworkWifi(network, rememberScreen()))) return;
    trackEvent(eventRecords.evRecodeToRoaming);
    navigate('NetRoamingMove', { network, fromNimbo: !!nimboGroupId });
  };
  return (
    <Screen
      foot={
        <Button type="primary" onPress={start}>
          {words('start')}
        </Button>
      }
    >
      <Rows>
        <Row icon="wifi" title={words('join', { ssid: wifiToJoin(ssidList, mainSsid) })} note={words('joinTip')} />
        <Row icon="walk" title={words('walk')} note={words('walkTip')} />
        <Row icon="clipboard-check" title={words('judge')} note={words('judgeTip')} />
      </Rows>
    </Screen>
  );
}
