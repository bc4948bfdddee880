import { useRef, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Card } from '#/components/screen/Card';
import { Screen } from '#/components/screen/Screen';
import { type } from '#/components/theme';
import type { StopFlag } from '#/core/helpers/time';
import { back, navigate, replace, type ScreenProps } from '#/core/navigation';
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
import { eventContext, useRouterSearch } from './useRouterSearch';

type PendingAction = 'find' | 'onekey' | 'bridge';

/** Finds the router and checks its Internet. The result decides how the setup continues. */
export default function FindDeviceAndCheckNet({ route }: ScreenProps<'FindDeviceAndCheckNet'>) {
  const t = I18n.t;
  const { SSID: ssidName, selectProduct, isCreateAtcurNet, curNetWork } = route.params;
  const [nextStep, setNextStep] = useState<NextStep>();
  /** What to continue with once the phone is back on the router's Wi-Fi. */
  const pendingAction = useRef<PendingAction>('find');

  const openHome = async (network: NetworkData, foundResult: HomeDiscoveryResult, leaving: StopFlag) => {
    const taken = await takeOverRouter(network, ssidName, leaving);
    if (leaving.stop) return;
    if (taken.holder !== undefined) return replace('BindFail', { accountInfo: taken.holder, networkData: network });
    const { topoData = [], isOffline } = foundResult.network ? foundResult : {};
    replace('BindSuccess', { network: taken.network, topoData, isOffline });
  };

  const { wifi, isOnWifi, step, found, isTyped, run } = useRouterSearch(ssidName, (wanted, result, leaving) => {
    setNextStep(wanted);
    if (wanted === 'reset') return replace('CreateNetAccessDevFail', route.params);
    const { network } = result;
    if (!network) return;
    const home = { ssidName, networkData: network, isCreateAtcurNet, curNetWork };
    if (wanted === 'configure') replace('ConfigHomeNetWork', home);
    else if (wanted === 'dialIn') replace('ConfigPppoeNetWork', home);
    else if (wanted === 'takeOver') void openHome(network, result, leaving);
  });
  useHeader({ title: t(nextStep === 'enterPassword' ? 'createNet.bindTitile' : 'createNet.preparePageTitle') });

  const search = (password?: string) => {
    pendingAction.current = 'find';
    setNextStep(undefined);
    void run(password);
  };
  const again = () => {
    trackEvent(eventRecords.evClickNwRestryConn, undefined, eventContext(found));
    search();
  };

  const open = {
    find: () => search(),
    onekey: (networkData: NetworkData) => {
      trackEvent(eventRecords.evClickNwMesh, undefined, eventContext(found));
      navigate('OneKeyMesh', { ssidName, networkData });
    },
    bridge: (networkData: NetworkData) => {
      trackEvent(eventRecords.evClickNwBridge, undefined, eventContext(found));
      navigate('ConfigHomeNetWork', { ssidName, networkData, isRepeaterConfig: true, isCreateAtcurNet, curNetWork });
    },
  };
  const goOn = async (wanted: PendingAction) => {
    pendingAction.current = wanted;
    if (found?.network && (await isOnWifi())) open[wanted](found.network);
  };

  if (wifi.isGone) {
    const onJoined = () => {
      wifi.dismiss();
      if (found?.network) open[pendingAction.current](found.network);
      else search();
    };
    return <RouterWifiGone ssidName={ssidName} current={wifi.current} onJoined={onJoined} />;
  }
  if (nextStep === 'plugIn' && found?.network) {
    return (
      <NoCable
        picture={selectProduct.nocableImg}
        router={found.network.masterList?.[0]}
        onRetry={again}
        onBridge={() => void goOn('bridge')}
        onMesh={() => void goOn('onekey')}
      />
    );
  }
  if (nextStep === 'chooseOther') return <NotHome ssidName={ssidName} onBack={() => back(route)} />;
  if (nextStep === 'askProvider') return <NoAnswerFromLine onRetry={again} />;
  if (nextStep === 'enterPassword') {
    return (
      <RouterPassword
        ssidName={ssidName}
        isRefused={isTyped}
        reason={found?.errorCodeString}
        onForgotten={() => {
          trackEvent(eventRecords.evClickNwFgPwd, undefined, eventContext(found));
          navigate('ForgotPassword');
        }}
        onPassword={(password) => {
          trackEvent(eventRecords.evClickNwPwdConfirm, undefined, eventContext(found));
          search(password);
        }}
      />
    );
  }
  const doing = nextStep === 'takeOver' ? 'binding' : step === 'checknet' ? 'netChecking' : 'routerConnecting';
  return (
    <Screen>
      <Card>
        <HomeLoadingRing loading text={t(`createNet.${doing}`)} />
        <Text style={[type.note, styles.centred]}>{t('createNet.checkWifiConTips', { wifiName: ssidName })}</Text>
      </Card>
    </Screen>
  );
}

const styles = StyleSheet.create({ centred: { textAlign: 'center' } });
