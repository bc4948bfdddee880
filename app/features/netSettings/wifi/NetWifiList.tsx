/*
 * Shows one row for each Wi-Fi and leads on to the screen that edits or adds one. Two reads feed
 * it: the Wi-Fi list decides what the screen shows, while the client list only adds a count to the
 * notes, so its failure leaves the rows usable. `fromNimbo` picks the way both reads go and is
 * handed on to the next screen.
 */
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { tell } from '#/components/overlay/tell';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { Constant } from '#/core/constants/Constant';
import { navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { useClients } from '#/features/clients';
import { wifiKey } from '#/model/readKeys';
import { isSsidOff } from '#/model/settings/ssidSigns';
import type { Ssid } from '#/services/device/wireless';
import { bandsOf } from './bands';
import { readWifi } from './changeWifis';
import { isGuestSsid, whyFull } from './ssids';

/** Lists the Wi-Fis of a network, with how many clients are on each. The user can open one or add another. */
export default function NetWifiList({ route }: ScreenProps<'NetWifiList'>) {
  const t = I18n.t;
  const { network, fromNimbo = false } = route.params;
  useHeader({
    title: t('netInfo.wifiList'),
    subtitle: network.networkName,
    right:
      fromNimbo && !Constant.isIntlVersion()
        ? { label: t('offlineThreshold.entry'), onPress: () => navigate('OfflineThreshold', { network, fromNimbo }) }
        : undefined,
  });
  // `fromNimbo` is part of the key because its two values read from different places: through the
  // cloud, or from the main device on site.
  const query = useRead(wifiKey(network, `${fromNimbo}`, route.key), () => readWifi(network, fromNimbo));
  const ssidList = query.data;
  const onPressAdd = () => {
    if (!ssidList) return;
    // A reason stops the user here, before the form opens. Without one, the form gets no `index`,
    // as a new Wi-Fi has no place in the list yet.
    const reason = whyFull(network, ssidList);
    if (reason) tell('common.notice', reason);
    else navigate('EditNetInfo', { network, fromNimbo, ssidList, isEdit: false });
  };
  const titleOf = (ssid: Ssid) =>
    isGuestSsid(network, ssid) ? t('netInfo.guestNet', { nameEn: ssid.ssidName }) : ssid.ssidName;
  const { data, error } = useClients(network, fromNimbo);
  // After a failed read, the counts vanish instead of turning to 0, even if `data` still holds
  // clients.
  const staList = error ? undefined : data?.staList;
  const countOn = (otherSsid: Ssid) => {
    // An old number would look current.
    if (!staList || isSsidOff(otherSsid)) return undefined;
    // Clients are matched by name alone, so two Wi-Fis with the same name both show the total:
    // with 3 clients on "Home", each "Home" row says 3.
    return t('netInfo.clientCount', { count: staList.filter(({ ssid }) => ssid === otherSsid.ssidName).length });
  };
  // The filter drops an unknown band (''), `false` for an encrypted Wi-Fi and a missing count, so
  // no stray dots remain. A count of 0 stays, because it is already text.
  const noteOf = (ssid: Ssid) =>
    [bandsOf(ssid), ssid.encryptionMode === 'open' && t('createNet2.openWiFi'), countOn(ssid)]
      .filter(Boolean)
      .join(' · ');
  // Each row passes `index` with the very list it was drawn from, so the two fit together even if
  // a refetch replaces `query.data`.
  return (
    <Screen
      refreshing={query.isRefetching}
      onRefresh={() => void query.refetch()}
      foot={
        lookOnlyNote(network, fromNimbo) ??
        (ssidList ? (
          <Button type="primary" onPress={onPressAdd}>
            {t('netInfo.addNewWiFi')}
          </Button>
        ) : undefined)
      }
    >
      <Reading
        query={query}
        failure={t(fromNimbo ? 'netInfo.getConfFailTryLater' : 'netInfo.getConfFailTryLater1')}
        isEmpty={(list) => !list.length}
        empty={<Empty icon="wifi" title={t('netInfo.noWifi')} text={t('netInfo.noWifiText')} />}
      >
        {(list) => (
          <Rows>
            {list.map((ssid, index) => (
              <Row
                key={ssid.wlanId ?? ssid.ssidName}
                icon="wifi"
                title={titleOf(ssid)}
                note={noteOf(ssid)}
                value={isSsidOff(ssid) ? t('netInfo.closed') : undefined}
                onPress={() => navigate('EditNetInfo', { network, fromNimbo, ssidList: list, isEdit: true, index })}
              />
            ))}
          </Rows>
        )}
      </Reading>
    </Screen>
  );
}
