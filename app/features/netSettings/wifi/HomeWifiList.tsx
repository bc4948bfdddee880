import { useHeader } from '#/components/header/useHeader';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { ask } from '#/components/overlay/ask';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { navigate, replace, type ScreenProps, useBackButton } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { wifiKey } from '#/model/readKeys';
import { formatHomeWifiConfig, type HomeWifiGroup } from '#/model/settings/wirelessConfigApi';
import { bandsOf } from './bands';
import { changeWifis, readWifi } from './changeWifis';
import { sameSsid } from './ssids';

/** The names under which the network's page stores whether a Wi-Fi is on. */
export const statusNames = { master: 'master', guest: 'guest_ssid', smart: 'smart_home' } as const;

/**
 * Lists the Wi-Fis of a home: the main one, that for guests and that for its appliances. The user can switch them on
 * and off, edit them and add a missing one.
 */
export default function HomeWifiList({ route }: ScreenProps<'HomeWifiList'>) {
  const t = I18n.t;
  const { network, fromNimbo = false, loadData, isGotoNetworkDetail } = route.params;
  // After a network was set up, its page comes next.
  const leave = isGotoNetworkDetail
    ? () => replace('NetInfoDetailTabsLocal', { network, localOnly: true, fromNimbo: false })
    : undefined;
  useHeader({ title: t('netInfo.wifiList'), subtitle: network.networkName, onBack: leave });
  const query = useRead(wifiKey(network, `${fromNimbo}`, 'home', route.key), async () =>
    formatHomeWifiConfig(await readWifi(network, fromNimbo)),
  );
  const toggle = useWrite(
    async ({ type, ssidList }: HomeWifiGroup, isOn: boolean) => {
      await changeWifis(network, fromNimbo, (currentSsids) =>
        currentSsids.map((ssid) =>
          ssidList.some((otherSsid) => sameSsid(otherSsid, ssid)) ? { ...ssid, enable: `${isOn}` } : ssid,
        ),
      );
      loadData?.({ name: statusNames[type], status: isOn });
    },
    wifiKey(network),
    undefined,
    { name: `wifi ${network.lnid}` },
  );
  const askToSwitchOff = (group: HomeWifiGroup) =>
    ask({
      title: t('netInfo.switchOffWifi', { name: group.text }),
      message: t(group.type === 'master' ? 'netInfo.closeMasterWifiTips' : 'netInfo.deleteWifiTip'),
      buttons: [
        { text: t('common.cancel'), style: 'cancel' },
        { text: t('netInfo.switchOff'), onPress: () => toggle.run(group, false) },
      ],
    });
  const lookOnly = lookOnlyNote(network, fromNimbo);
  return (
    <Screen refreshing={query.isRefetching} onRefresh={() => void query.refetch()} foot={lookOnly}>
      {leave ? <BackButton onBack={leave} /> : null}
      <Reading query={query} failure={t('netInfo.getConfFailTryLater')}>
        {(ssidConfigList) =>
          ssidConfigList.map((group) => {
            const edit = () =>
              navigate('HomeWifiConfig', { network, fromNimbo, ssidConfig: group, ssidConfigList, loadData });
            const onChange = (isOn: boolean) => {
              if (!isOn) askToSwitchOff(group);
              else if (group.ssidList.length) toggle.run(group, true);
              else edit();
            };
            return (
              <Rows key={group.type}>
                <SwitchRow
                  title={group.text}
                  value={group.isOpen}
                  onChange={onChange}
                  disabled={toggle.isBusy || !!lookOnly}
                />
                {group.ssidList.map((ssid) => (
                  <Row key={ssid.wlanId} icon="wifi" title={ssid.ssidName} note={bandsOf(ssid)} onPress={edit} />
                ))}
                {group.isNeedAdd ? (
                  <Row icon="plus" iconColor={Colors.primary5} title={t('netInfo.addNewWiFi')} onPress={edit} />
                ) : null}
              </Rows>
            );
          })
        }
      </Reading>
    </Screen>
  );
}

function BackButton({ onBack }: { onBack: () => void }) {
  useBackButton(onBack);
  return null;
}
