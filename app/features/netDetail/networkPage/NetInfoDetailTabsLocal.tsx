import { useRef, useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { ask } from '#/components/overlay/ask';
import { Empty } from '#/components/screen/Empty';
import { Failure } from '#/components/screen/Failure';
import { Notice } from '#/components/screen/Notice';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { Skeleton } from '#/components/screen/Skeleton';
import { isCalledOff } from '#/core/changes/Canceled';
import { getAndroidNetInfoLocalErrMsg } from '#/core/helpers/localLoginError';
import { useWhenInFront } from '#/core/inFront';
import { replace, type ScreenProps, setParams } from '#/core/navigation';
import { rememberScreen } from '#/core/rememberScreen';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { gotoLogin, needGoToLogin } from '#/features/account';
import { useLocalUpgrade } from '#/features/upgrade';
import { phoneUpgradesOf } from '#/model/devices/phoneUpgrades';
import { isUnderWay, readRestart, restartKey } from '#/model/devices/sentAway';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { switchWifiAndReadSsid, wifiToJoin } from '#/services/device/phoneWifi';
import { RequestError } from '#/services/RequestError';
import { beforeFirstVisit } from './beforeFirstVisit';
import { enterOnSite, OtherWifi } from './enterOnSite';
import { leavePage, NetworkPage } from './NetworkPage';

type Props = ScreenProps<'NetInfoDetailTabsLocal' | 'NetInfoDetailTabsLocalOld'>;
type EntryQuery = { isFetching: boolean; error: unknown; refetch: () => unknown };
type EntranceProps = Props & {
  query: EntryQuery;
  /** Why the page can't open yet, while it keeps trying. */
  obstacle?: Error;
  chooseWifi: () => void;
};

const Restarting = () => <Notice tone="primary" icon="restart" text={I18n.t('NetInfoDetail.restarting')} />;

/** Opens the network's page through the cloud in place of this one. */
const openInCloud = (network: NetworkRecord) =>
  replace('NetInfoDetailTabs', { network, localOnly: false, fromNimbo: true });

type WifiQuestionProps = { network: NetworkRecord; error: OtherWifi; chooseWifi: () => void };

/** Asks the user to join the network's Wi-Fi. `error`: what the phone is connected to instead. */
function WifiQuestion({ network, error, chooseWifi }: WifiQuestionProps) {
  const t = I18n.t;
  const name = wifiToJoin(network.ssidList, network.mainSsid);
  const hint = error.isOthers ? 'errorCode.authWrongLnid' : 'NetInfoDetail.joinWifiText';
  return (
    <Empty
      icon="wifi-off"
      title={name ? t('components.joinWifi', { name }) : t('components.joinNetworkWifi')}
      // A main device that was reset no longer has the Wi-Fi in the title.
      text={t(error.isNew ? 'netInfo.resetDevice' : hint)}
      action={t('NetInfoDetail.chooseWifi')}
      onAction={chooseWifi}
    />
  );
}

/**
 * Says why the phone can't manage the network on site yet: it is on another Wi-Fi, or the main device restarts,
 * installs firmware or refuses the phone. The user can choose the Wi-Fi, try again, or open the network through the
 * cloud.
 */
function Entrance({ route, query, obstacle, chooseWifi }: EntranceProps) {
  const t = I18n.t;
  const { network } = route.params;
  const { lnid, networkName } = network;
  const { isFetching, refetch } = query;
  // While a read is repeated, `query` has no error.
  const error = query.error ?? obstacle;
  const { data: lastRestart } = useRead(restartKey({ lnid }), () => readRestart(lnid));
  // How many devices are online isn't known here (`undefined`).
  const isRestarting = !!lastRestart?.restart && isUnderWay(lastRestart.restart, undefined);
  const upgrade = useLocalUpgrade(network.mainDeviceSn ?? '', () => void refetch());
  // The upgrade may have begun before the application was opened again.
  const isUpgrading = upgrade?.isRunning || phoneUpgradesOf(network).includes(network.mainDeviceSn ?? '');
  useHeader({
    title: networkName || t('domain.networkDetailPage'),
    note: t('NetInfoDetail.onSite'),
    onBack: () => leavePage(route),
    // Like the network's page that follows: “Back” would jump sideways.
    wide: true,
  });
  // While an `obstacle` is checked again, the page stays as it is.
  if ((isFetching && !obstacle) || isCalledOff(error)) {
    return (
      <Screen wide>
        <Skeleton kind="block" />
        <Skeleton />
      </Screen>
    );
  }
  if (error instanceof OtherWifi) {
    return (
      <Screen wide>
        {isRestarting ? <Restarting /> : null}
        <WifiQuestion network={network} error={error} chooseWifi={chooseWifi} />
      </Screen>
    );
  }
  return (
    <Screen wide foot={<Button onPress={chooseWifi}>{t('NetInfoDetail.chooseWifi')}</Button>}>
      {isRestarting ? <Restarting /> : null}
      {isUpgrading ? <Notice tone="primary" icon="update" text={t('deviceUpdate.upgrading')} /> : null}
      <Failure title={t('NetInfoDetail.notReached')} error={error} onRetry={() => void refetch()} />
      {/* Some main devices never accept a phone. */}
      {network.nimboGroupId ? (
        <Rows>
          <Row
            title={t('projectV2.cloudManage')}
            onPress={() => (needGoToLogin(network) ? gotoLogin() : openInCloud(network))}
          />
        </Rows>
      ) : null}
    </Screen>
  );
}

/** The user may join the right Wi-Fi outside the application, or the devices may come back from a restart. */
const RETRY_INTERVAL_MS = 5000;

/** Whether the main device still restarts. If it answers, it is back, also when it refuses the phone. */
const isStillRestarting = async (lnid: string, error: unknown) => {
  const { restart } = await readRestart(lnid);
  const isSilent = error instanceof RequestError && error.isUnanswered;
  return isSilent && !!restart && isUnderWay(restart, undefined);
};

/**
 * Opens a session at the network's main device. `query` shows whether that has worked. `obstacle` is the reason why it
 * hasn't, if that may end by itself: the phone is on another Wi-Fi, or the device restarts. Then it tries again every
 * few seconds.
 */
const useEntry = ({ route }: Props) => {
  const { network, iosRefresh } = route.params;
  const [obstacle, setObstacle] = useState<Error>();
  // The phone is on the network's Wi-Fi, although it may not know that: it has just joined it, or the user says so.
  const isSureOfWifi = useRef(iosRefresh);
  const enter = async () => {
    const identifiedNetwork = await beforeFirstVisit(network);
    const isSureNow = isSureOfWifi.current;
    isSureOfWifi.current = false;
    const session = await enterOnSite(identifiedNetwork, isSureNow);
    if (identifiedNetwork !== network) setParams(route, { network: identifiedNetwork });
    return session;
  };
  const shownErrorFor = async (error: unknown): Promise<Error> => {
    if (!(error instanceof OtherWifi)) return new Error((await getAndroidNetInfoLocalErrMsg(error as Error)).msg);
    // At an earlier try, another network's device has answered (`isOthers`). It isn't asked again, so only that error
    // tells of it.
    const isStillAtOtherNetwork = !error.isNew && obstacle instanceof OtherWifi && obstacle.isOthers;
    return isStillAtOtherNetwork ? obstacle : error;
  };
  const read = async () => {
    try {
      const session = await enter();
      setObstacle(undefined);
      return session;
    } catch (error) {
      if (isCalledOff(error)) throw error;
      const shownError = await shownErrorFor(error);
      const mayEndByItself = error instanceof OtherWifi || (await isStillRestarting(network.lnid, error));
      setObstacle(mayEndByItself ? shownError : undefined);
      throw shownError;
    }
  };
  // With the route's key, each visit reads anew.
  const query = useRead(['onSite', network.lnid, route.key], read, obstacle && RETRY_INTERVAL_MS);

  const enterAgain = () => {
    setObstacle(undefined);
    return query.refetch();
  };
  /**
   * Lets the user choose the network's Wi-Fi, and tries again. If the network's record doesn't list the chosen Wi-Fi,
   * asks him whether it is the right one, unless it belongs to a new device (`isNew`).
   */
  const chooseWifi = async () => {
    const isHere = rememberScreen();
    const name = await switchWifiAndReadSsid().catch(() => '');
    const { error } = await enterAgain();
    if (!isHere() || !(error instanceof OtherWifi) || error.isNew) return;
    const enterThere = () => {
      isSureOfWifi.current = true;
      void enterAgain();
    };
    ask({
      // Not every phone knows its Wi-Fi's name.
      title: name ? I18n.t('NetInfoDetail.isItsWifi', { name }) : I18n.t('NetInfoDetail.isOnItsWifi'),
      message: I18n.t('NetInfoDetail.passwordGoes'),
      buttons: [{ text: I18n.t('common.cancel') }, { text: I18n.t('NetInfoDetail.yes'), onPress: enterThere }],
    });
  };
  return { query, obstacle, chooseWifi };
};

/** A network's page on site. The phone has to be on its Wi-Fi. */
export default function NetInfoDetailTabsLocal({ route, isEarlier }: Props & { isEarlier?: boolean }) {
  const { query, obstacle, chooseWifi } = useEntry({ route });
  // The user has cancelled the question for the password.
  useWhenInFront(isCalledOff(query.error), () => {
    const { network, tool } = route.params;
    // For a tool, the user has switched over from the page through the cloud.
    if (tool) openInCloud(network);
    else leavePage(route);
  });
  return query.data && !(query.error instanceof OtherWifi) ? (
    <NetworkPage route={route} isEarlier={isEarlier} />
  ) : (
    <Entrance route={route} query={query} obstacle={obstacle} chooseWifi={() => void chooseWifi()} />
  );
}
