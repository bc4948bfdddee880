import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import QRCode from 'react-native-qrcode-svg';
import { useHeader } from '#/components/header/useHeader';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { SecretRow } from '#/components/screen/SecretRow';
import { Tabs } from '#/components/screen/Tabs';
import { radius, shadow, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { wifiKey } from '#/model/readKeys';
import { getWireless } from '#/model/settings/getWireless';
import { passwordOf } from '#/model/settings/ssidSigns';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Ssid } from '#/services/device/wireless';
import { homeGroupsOf } from '../../shared/homeGroups';
import { useHomeNetwork } from '../../shared/useHomeNetwork';
import { renderCardButtons } from './CardButtons';
import { useDrawnCard } from './useDrawnCard';
import { wifiCodeOf } from './wifiCodeOf';

/**
 * Returns the Wi-Fis that visitors may use: the one for guests first, because it keeps them apart from the home's
 * devices, then the family's. Lists each name once.
 */
const ssidsForVisitors = (network: NetworkRecord, allSsids: Ssid[]): Ssid[] => {
  const openGroups = homeGroupsOf(network, allSsids).filter(({ isOpen }) => isOpen);
  const ssidsOf = (groupType: 'guest' | 'master') =>
    openGroups.filter(({ type }) => type === groupType).flatMap(({ ssidList }) => ssidList);
  const ssidsByName = new Map([...ssidsOf('guest'), ...ssidsOf('master')].map((ssid) => [ssid.ssidName, ssid]));
  return [...ssidsByName.values()];
};

/**
 * Shows a QR code with which visitors join the home's Wi-Fi, and its password. Tabs offer the other Wi-Fis for
 * visitors.
 */
export default function WifiShare({ route }: ScreenProps<'WifiShare'>) {
  const t = I18n.t;
  const shownNetwork = useHomeNetwork();
  const network = route.params?.network ?? shownNetwork;
  useHeader({ title: t('shareHomeApp.wifi'), subtitle: network?.networkName });
  const query = useRead(wifiKey({ lnid: `${network?.lnid}` }, 'share'), async () => ({
    list: network ? ssidsForVisitors(network, await getWireless(network)) : [],
  }));
  // What an earlier visit has read may have an old password.
  const data = query.isFetchedAfterMount && !query.error ? query.data : undefined;
  const [name, setName] = useState(route.params?.ssidName ?? '');
  const list = data?.list ?? [];
  const ssid = list.find(({ ssidName }) => ssidName === name) ?? list[0];
  const drawnCard = useDrawnCard(ssid?.ssidName ?? '');
  return (
    <Screen
      top={
        list.length > 1 && ssid ? (
          <Tabs
            value={ssid.ssidName}
            onChange={setName}
            tabs={list.map(({ ssidName }) => ({ value: ssidName, label: ssidName }))}
          />
        ) : undefined
      }
      foot={renderCardButtons(drawnCard, !ssid)}
    >
      <Reading
        query={{ ...query, data }}
        failure={t('shareHomeApp.wifiNotRead')}
        isEmpty={() => !ssid}
        empty={<Empty icon="wifi-off" title={t('shareHomeApp.noWifi')} />}
      >
        {() =>
          ssid ? (
            <>
              <View ref={drawnCard.card} collapsable={false} style={styles.card}>
                <Text style={styles.name}>{ssid.ssidName}</Text>
                <View role="img" aria-label={t('shareHomeApp.wifiCode')}>
                  <QRCode value={wifiCodeOf(ssid)} size={200} color={Colors.text0} backgroundColor={Colors.bg3} />
                </View>
                <Text style={styles.tip}>{t('shareHomeApp.wifiTip')}</Text>
              </View>
              {passwordOf(ssid) ? (
                <Rows>
                  <SecretRow title={t('common.password')} value={passwordOf(ssid)} />
                </Rows>
              ) : null}
            </>
          ) : null
        }
      </Reading>
    </Screen>
  );
}

const styles = StyleSheet.create({
  card: {
    alignItems: 'center',
    gap: space.l,
    padding: space.xl,
    borderRadius: radius.card,
    backgroundColor: Colors.bg3,
    ...shadow.card,
  },
  name: { ...type.title, textAlign: 'center' },
  tip: { ...type.text, color: Colors.text2, textAlign: 'center' },
});
