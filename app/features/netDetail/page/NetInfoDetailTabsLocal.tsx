/*
 * Stands before the page of a network that is looked after on site, and shows that page once its
 * main device has let the phone in. A read runs enterOnSite, and its outcome decides what is
 * drawn: a skeleton, the request to join another Wi-Fi, a failure with a retry, or NetworkPage.
 * Choosing a Wi-Fi sets a ref that the next attempt hands to enterOnSite, and then starts that
 * attempt.
 */
import { useRef } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Empty } from '#/components/screen/Empty';
import { Failure } from '#/components/screen/Failure';
import { Screen } from '#/components/screen/Screen';
import { Skeleton } from '#/components/screen/Skeleton';
import { getAndroidNetInfoLocalErrMsg } from '#/core/helpers/localLoginError';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { switchWifiAndReadSsid } from '#/services/device/phoneWifi';
import { enterOnSite, OtherWifi } from './enterOnSite';
import { leavePage, NetworkPage } from './NetworkPage';

type Props = ScreenProps<'NetInfoDetailTabsLocal'>;
type Entry = { isFetching: boolean; error: unknown; refetch: () => unknown };

/** What stands there until the network's main device lets the phone in. */
function Entrance({ route, entry, chooseWifi }: Props & { entry: Entry; chooseWifi: () => void }) {
  const t = I18n.t;
  const { networkName, mainSsid, ssidList } = route.params.network;
  const { isFetching, error, refetch } = entry;
  useHeader({
    title: networkName || t('domain.networkDetailPage'),
    subtitle: t('NetInfoDetail.onSite'),
    onBack: () => leavePage(route),
  });
  if (isFetching) {
    return (
      <Screen>
        <Skeleton kind="block" />
        <Skeleton />
      </Screen>
    );
  }
  const choose = t('NetInfoDetail.chooseWifi');
  // Without a main SSID the first of the list is named, and without either the title asks for the
  // network's Wi-Fi in general.
  const name = mainSsid || ssidList?.[0]?.ssidName;
  if (error instanceof OtherWifi) {
    return (
      <Screen>
        <Empty
          icon="wifi-off"
          title={name ? t('components.joinWifi', { name }) : t('components.joinNetworkWifi')}
          text={t('NetInfoDetail.joinWifiText')}
          action={choose}
          onAction={chooseWifi}
        />
      </Screen>
    );
  }
  return (
    <Screen foot={<Button onPress={chooseWifi}>{choose}</Button>}>
      <Failure title={t('NetInfoDetail.notReached')} error={error} onRetry={() => void refetch()} />
    </Screen>
  );
}

/** A network, looked after from its own Wi-Fi, which the phone has to be on. */
export default function NetInfoDetailTabsLocal({ route }: Props) {
  const { network, iosRefresh } = route.params;
  // The user has just chosen a Wi-Fi, perhaps one that the record doesn't know yet.
  const joined = useRef(iosRefresh);
  // Another visit asks anew.
  const entry = useRead(['onSite', network.lnid, route.key], async () => {
    try {
      return await enterOnSite(network, joined.current);
    } catch (error) {
      // The choice counts for one failed attempt only: a plain retry passes false until the user
      // chooses a Wi-Fi again.
      joined.current = false;
      // This error has to keep its class, since the class picks the screen that asks for another
      // Wi-Fi. Other errors are turned into a message for the failure screen.
      if (error instanceof OtherWifi) throw error;
      throw new Error((await getAndroidNetInfoLocalErrMsg(error as Error)).msg);
    }
  });
  const chooseWifi = async () => {
    await switchWifiAndReadSsid().catch(() => '');
    // Has to be set before the refetch, which reads it. It is set even if the switch failed, so
    // enterOnSite is asked in either case.
    joined.current = true;
    void entry.refetch();
  };
  // Once data is there, a later read that fails for another reason leaves the page open. Only
  // OtherWifi brings the entrance back.
  return entry.data && !(entry.error instanceof OtherWifi) ? (
    <NetworkPage route={route} />
  ) : (
    <Entrance route={route} entry={entry} chooseWifi={() => void chooseWifi()} />
  );
}
