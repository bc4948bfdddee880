import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { onNetworkWifi } from '#/components/network/onNetworkWifi';
import { Empty } from '#/components/screen/Empty';
import { Screen } from '#/components/screen/Screen';
import { useWrite } from '#/core/changes/useWrite';
import { replace, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { checkWifiConnect, switchWifiAndReadSsid, wifiFindAndConnect, wifiToJoin } from '#/services/device/phoneWifi';
import { beginLocalUpgrade } from './openLocalUpgrade';

/** Joins the network's Wi-Fi if the phone knows the password, else lets the user do it. */
const joinWifi = async ({ mainSsid, ssidPassword, ssidList }: NetworkRecord) => {
  if ((await checkWifiConnect(ssidList, mainSsid)).success) return;
  const ssid = wifiToJoin(ssidList, mainSsid);
  const password = ssid === mainSsid ? ssidPassword : ssidList?.find(({ ssidName }) => ssidName === ssid)?.password;
  const isJoined = ssid && password && (await wifiFindAndConnect(ssid, password)) === 0;
  if (!isJoined) await switchWifiAndReadSsid();
};

/**
 * Lets the user start an upgrade while the phone is on another Wi-Fi: the phone first joins the network's Wi-Fi. It has
 * the firmware file already.
 */
export default function UpgradeLocalReady({ route }: ScreenProps<'UpgradeLocalReady' | 'UpgradeLocal'>) {
  useHeader({ title: I18n.t('localUpgrade.upgrade') });
  const { network } = route.params;
  const ssid = wifiToJoin(network.ssidList, network.mainSsid);
  const { run, isBusy } = useWrite(
    async () => {
      await joinWifi(network);
      return onNetworkWifi(network);
    },
    [],
    (isOnWifi) => isOnWifi && beginLocalUpgrade(route.params, replace),
  );
  return (
    <Screen
      foot={
        <Button type="primary" loading={isBusy} onPress={run}>
          {I18n.t('localUpgrade.joinAndUpgrade')}
        </Button>
      }
    >
      <Empty
        icon="wifi"
        title={ssid ? I18n.t('localUpgrade.joinWifi', { ssid }) : I18n.t('localUpgrade.joinSomeWifi')}
        text={I18n.t('localUpgrade.joinWifiNote')}
      />
    </Screen>
  );
}
