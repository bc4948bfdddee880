import { useRef, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Card } from '#/components/screen/Card';
import { Screen } from '#/components/screen/Screen';
import { type } from '#/components/theme';
import type { StopFlag } from '#/core/helpers/time';
import { navigate, replace, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import type { HomeDiscoveryResult } from '#/model/create/homeDiscovery';
import type { NetworkData } from '#/model/create/types';
import { HomeLoadingRing } from '../HomeLoadingRing';
import { RouterWifiGone } from '../RouterWifiGone';
import { NoAnswerFromLine } from './NoAnswerFromLine';
import { NoCable } from './NoCable';
import { NotHome } from './NotHome';
import type { NextStep } from './nextStep';
import { RouterPassword } from './RouterPassword';
import { takeOverRouter } from './takeOverRouter';
import { UpstreamLost } from './UpstreamLost';
import { eventContext, useRouterSearch } from './useRouterSearch';

/** Searching for the router, pairing other routers with it, or letting it repeat another Wi-Fi. */
type PendingAction = 'find' | 'onekey' | 'bridge';

/**
 * Logs in to the router behind the phone's Wi-Fi and checks its Internet, then opens the page with which the setup goes
 * on. If that needs something first, such as a cable or the router's password, says so here.
 */
export default function FindDeviceAndCheckNet({ route }: ScreenProps<'FindDeviceAndCheckNet'>) {
  const t = I18n.t;
  const { SSID: ssidName, selectProduct, setup, isCreateAtcurNet, curNetWork } = route.params;
  const [nextStep, setNextStep] = useState<NextStep>();
  /** What to continue with once the phone is back on the router's Wi-Fi. */
  const pendingAction = useRef<PendingAction>('find');

  /** Adds the router's home to the user's, unless it belongs to another account. */
  const takeOver = async (network: NetworkData, result: HomeDiscoveryResult, leaving: StopFlag) => {
    const takeover = await takeOverRouter(network, ssidName, leaving);
    if (leaving.stop) return;
    if (takeover.holder !== undefined)
      return replace('BindFail', { accountInfo: takeover.holder, networkData: network });
    const { topoData = [], isOffline } = result.network ? result : {};
    replace('BindSuccess', { network: takeover.network, topoData, isOffline });
  };

  const { wifi, isOnWifi, step, foundResult, isPasswordTyped, run } = useRouterSearch(
    ssidName,
    (newStep, result, leaving) => {
      setNextStep(newStep);
      if (newStep === 'reset') return replace('CreateNetAccessDevFail', route.params);
      const { network } = result;
      if (!network) return;
      const home = { ssidName, networkData: network, setup, isCreateAtcurNet, curNetWork };
      if (newStep === 'configure') replace('ConfigHomeNetWork', home);
      else if (newStep === 'dialIn') replace('ConfigPppoeNetWork', home);
      else if (newStep === 'takeOver') void takeOver(network, result, leaving);
    },
  );
  useHeader({ title: t(nextStep === 'enterPassword' ? 'createNet.bindTitile' : 'createNet.preparePageTitle') });

  const search = (password?: string) => {
    pendingAction.current = 'find';
    setNextStep(undefined);
    void run(password);
  };
  const searchAgain = () => {
    trackEvent(eventRecords.evClickNwRestryConn, undefined, eventContext(foundResult));
    search();
  };

  const actions = {
    find: () => search(),
    onekey: (networkData: NetworkData) => {
      trackEvent(eventRecords.evClickNwMesh, undefined, eventContext(foundResult));
      navigate('OneKeyMesh', { ssidName, networkData });
    },
    bridge: (networkData: NetworkData) => {
      trackEvent(eventRecords.evClickNwBridge, undefined, eventContext(foundResult));
      const home = { ssidName, networkData, setup, isCreateAtcurNet, curNetWork };
      navigate('ConfigHomeNetWork', { ...home, isRepeaterConfig: true });
    },
  };
  const continueWith = async (action: PendingAction) => {
    pendingAction.current = action;
    if (foundResult?.network && (await isOnWifi())) actions[action](foundResult.network);
  };

  if (wifi.isGone) {
    const onJoined = () => {
      wifi.dismiss();
      if (foundResult?.network) actions[pendingAction.current](foundResult.network);
      else search();
    };
    return <RouterWifiGone ssidName={ssidName} current={wifi.current} onJoined={onJoined} />;
  }
  if (nextStep === 'plugIn' && foundResult?.network) {
    return (
      <NoCable
        picture={selectProduct.nocableImg}
        router={foundResult.network.masterList?.[0]}
        onRetry={searchAgain}
        onBridge={() => void continueWith('bridge')}
        onMesh={() => void continueWith('onekey')}
      />
    );
  }
  if (nextStep === 'chooseUpstream') {
    return <UpstreamLost onRetry={searchAgain} onChooseUpstream={() => void continueWith('bridge')} />;
  }
  if (nextStep === 'chooseOther') {
    const { SSID: _ssid, ...start } = route.params;
    return (
      <NotHome ssidName={ssidName} onChooseOther={() => navigate('ConnectWifi', { ...start, isChoosing: true })} />
    );
  }
  if (nextStep === 'askProvider') return <NoAnswerFromLine onRetry={searchAgain} />;
  if (nextStep === 'enterPassword') {
    return (
      <RouterPassword
        ssidName={ssidName}
        isRefused={isPasswordTyped}
        reason={foundResult?.errorCodeString}
        onForgotten={() => {
          trackEvent(eventRecords.evClickNwFgPwd, undefined, eventContext(foundResult));
          navigate('ForgotPassword');
        }}
        onPassword={(password) => {
          trackEvent(eventRecords.evClickNwPwdConfirm, undefined, eventContext(foundResult));
          search(password);
        }}
      />
    );
  }
  const searchText = step === 'checknet' ? 'netChecking' : 'routerConnecting';
  const progressText = nextStep === 'takeOver' ? 'binding' : searchText;
  return (
    <Screen>
      <Card>
        <HomeLoadingRing loading text={t(`createNet.${progressText}`)} />
        <Text style={[type.note, styles.centred]}>{t('createNet.checkWifiConTips', { wifiName: ssidName })}</Text>
      </Card>
    </Screen>
  );
}

const styles = StyleSheet.create({ centred: { textAlign: 'center' } });
