import { useEffect, useRef, useState } from 'react';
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
import { replace, type ScreenProps, setParams } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { gotoLogin, needGoToLogin } from '#/features/account';
import { useLocalUpgrade } from '#/features/upgrade';
import { isUnderWay, readRestart, restartKey } from '#/model/devices/sentAway';
import { switchWifiAndReadSsid, wifiToJoin } from '#/services/device/phoneWifi';
import { RequestError } from '#/services/RequestError';
import { beforeFirstVisit } from './beforeFirstVisit';
import { enterOnSite, OtherWifi } from './enterOnSite';
import { leavePage, NetworkPage } from './NetworkPage';

type Props = ScreenProps<'NetInfoDetailTabsLocal' | 'NetInfoDetailTabsLocalOld'>;
type Entry = { isFetching: boolean; error: unknown; refetch: () => unknown };
type Entering = Props & {
  entry: Entry;
  /** Why the page can't open yet, while it keeps trying. */
  obstacle?: Error;
  chooseWifi: () => void;
};

/** Shown until the network's main device accepts the phone. */
function Entrance({ route, entry, obstacle, chooseWifi }: Entering) {
  const t = I18n.t;
  const { network } = route.params;
  const { lnid, networkName, mainSsid, ssidList } = network;
  const { isFetching, refetch } = entry;
  // A read that is repeated has no error.
  const error = entry.error ?? obstacle;
  const { data: mark } = useRead(restartKey({ lnid }), () => readRestart(lnid));
  const isRestarting = !!mark?.restart && isUnderWay(mark.restart, undefined);
  const isUpgrading = useLocalUpgrade(network.mainDeviceSn ?? '', () => void refetch())?.isRunning;
  useHeader({
    title: networkName || t('domain.networkDetailPage'),
    subtitle: t('NetInfoDetail.onSite'),
    onBack: () => leavePage(route),
  });
  // While an `obstacle` is checked again, the page stays as it is.
  if ((isFetching && !obstacle) || isCalledOff(error)) {
    return (
      <Screen>
        <Skeleton kind="block" />
        <Skeleton />
      </Screen>
    );
  }
  const choose = t('NetInfoDetail.chooseWifi');
  const name = wifiToJoin(ssidList, mainSsid);
  if (error instanceof OtherWifi) {
    const hint = error.isOthers ? 'errorCode.authWrongLnid' : 'NetInfoDetail.joinWifiText';
    return (
      <Screen>
        {isRestarting ? <Notice tone="primary" icon="restart" text={t('NetInfoDetail.restarting')} /> : null}
        <Empty
          icon="wifi-off"
          title={name ? t('components.joinWifi', { name }) : t('components.joinNetworkWifi')}
          // A main device that was reset no longer has the Wi-Fi in the title.
          text={t(error.isNew ? 'netInfo.resetDevice' : hint)}
          action={choose}
          onAction={chooseWifi}
        />
      </Screen>
    );
  }
  const openInCloud = () =>
    needGoToLogin(network) ? gotoLogin() : replace('NetInfoDetailTabs', { network, localOnly: false, fromNimbo: true });
  return (
    <Screen foot={<Button onPress={chooseWifi}>{choose}</Button>}>
      {isRestarting ? <Notice tone="primary" icon="restart" text={t('NetInfoDetail.restarting')} /> : null}
      {isUpgrading ? <Notice tone="primary" icon="update" text={t('deviceUpdate.upgrading')} /> : null}
      <Failure title={t('NetInfoDetail.notReached')} error={error} onRetry={() => void refetch()} />
      {/* Some main devices never accept a phone. */}
      {network.nimboGroupId ? (
        <Rows>
          <Row title={t('projectV2.cloudManage')} onPress={openInCloud} />
        </Rows>
      ) : null}
    </Screen>
  );
}

/** The user may join the right Wi-Fi outside the application, or the devices may come back from a restart. */
const RETRY_INTERVAL_MS = 5000;

/** A device that answers is back, also when it refuses the phone. */
const isRestartingStill = async (lnid: string, error: unknown) => {
  const { restart } = await readRestart(lnid);
  const isSilent = error instanceof RequestError && error.isUnanswered;
  return isSilent && !!restart && isUnderWay(restart, undefined);
};

/** A network's page on site. The phone has to be on its Wi-Fi. */
export default function NetInfoDetailTabsLocal({ route, isEarlier }: Props & { isEarlier?: boolean }) {
  const { network, iosRefresh } = route.params;
  const [obstacle, setObstacle] = useState<Error>();
  // The user says that the phone is on the network's Wi-Fi, although the record doesn't have it.
  const joined = useRef(iosRefresh);
  const enter = async () => {
    const identifiedNetwork = await beforeFirstVisit(network);
    const isJoined = joined.current;
    joined.current = false;
    const entered = await enterOnSite(identifiedNetwork, isJoined);
    if (identifiedNetwork !== network) setParams(route, { network: identifiedNetwork });
    return entered;
  };
  const read = async () => {
    try {
      const entered = await enter();
      setObstacle(undefined);
      return entered;
    } catch (error) {
      if (isCalledOff(error)) throw error;
      const isElsewhere = error instanceof OtherWifi;
      // Another try doesn't ask the other network's device again, so its reason stays.
      const isStillOthers = isElsewhere && !error.isNew && obstacle instanceof OtherWifi && obstacle.isOthers;
      const shownError = isElsewhere ? error : new Error((await getAndroidNetInfoLocalErrMsg(error as Error)).msg);
      const fault = isStillOthers ? obstacle : shownError;
      setObstacle(isElsewhere || (await isRestartingStill(network.lnid, error)) ? fault : undefined);
      throw fault;
    }
  };
  // With the route's key, each visit reads anew.
  const entry = useRead(['onSite', network.lnid, route.key], read, obstacle && RETRY_INTERVAL_MS);
  const isOver = isCalledOff(entry.error);
  // The user has cancelled the question for the password.
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each question
  useEffect(() => {
    if (isOver) leavePage(route);
  }, [isOver]);
  const enterAgain = () => {
    setObstacle(undefined);
    return entry.refetch();
  };
  const chooseWifi = async () => {
    const name = await switchWifiAndReadSsid().catch(() => '');
    const { error } = await enterAgain();
    if (!(error instanceof OtherWifi) || error.isNew) return;
    const enterThere = () => {
      joined.current = true;
      void enterAgain();
    };
    ask({
      // Not every phone knows its Wi-Fi's name.
      title: name ? I18n.t('NetInfoDetail.isItsWifi', { name }) : I18n.t('NetInfoDetail.isOnItsWifi'),
      message: I18n.t('NetInfoDetail.passwordGoes'),
      buttons: [{ text: I18n.t('common.cancel') }, { text: I18n.t('NetInfoDetail.yes'), onPress: enterThere }],
    });
  };
  return entry.data && !(entry.error instanceof OtherWifi) ? (
    <NetworkPage route={route} isEarlier={isEarlier} />
  ) : (
    <Entrance route={route} entry={entry} obstacle={obstacle} chooseWifi={() => void chooseWifi()} />
  );
}
