import { useState } from 'react';
import { Keyboard } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Notice } from '#/components/screen/Notice';
import { Screen } from '#/components/screen/Screen';
import { useWrite } from '#/core/changes/useWrite';
import { getTimeStamp } from '#/core/helpers/time';
import { back, navigate, type ScreenProps, useBackButton } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { createLnid } from '#/model/store/names';
import type { HeardWifi } from '#/services/device/repeater';
import { RouterWifiGone } from '../RouterWifiGone';
import { useRouterEntry } from '../useRouterEntry';
import { useRouterWifi } from '../useRouterWifi';
import { createHome, findFormerHome, findHome, type Ids, type Stage, setupSecondsFor } from './createHome';
import { type FormFault, findFault, ssidListOf, type Wishes, withUpstream } from './newWifi';
import { SetupRun } from './SetupRun';
import { UpstreamList } from './UpstreamList';
import { WifiForm } from './WifiForm';

/**
 * Asks for the name and the password of the home's Wi-Fi, then sets the router up with them. If the router is to take
 * its Internet from another Wi-Fi (`isRepeaterConfig`), lets the user choose that first.
 */
export default function ConfigHomeNetWork({ route }: ScreenProps<'ConfigHomeNetWork'>) {
  const t = I18n.t;
  const { ssidName, networkData, isRepeaterConfig = false, isCreateAtcurNet, curNetWork } = route.params;
  const [router] = networkData.masterList ?? [];
  /** An earlier setup that was interrupted. */
  const { networkToJoin } = networkData;
  const [home] = useState(() =>
    isCreateAtcurNet ? curNetWork : findHome(networkToJoin?.networkId ?? networkData.lnid),
  );
  const [ids, keepIds] = useRouterEntry(
    route.params,
    'ids',
    (): Ids => ({
      networkId: home?.lnid ?? networkToJoin?.networkId ?? createLnid(router?.serialNumber ?? ''),
      timeStamp: getTimeStamp(),
    }),
  );
  /** The home whose settings the router doesn't have: it was reset, or another router kept them. */
  const [formerNetwork] = useState(() =>
    isCreateAtcurNet ? home : findFormerHome(router?.serialNumber ?? '', ids.networkId),
  );
  const blank: Wishes = { g2WifiName: '', wifiPassword: '', isSameWfiPsd: true, kestroPassword: '' };
  // With the former name, all devices of the home find the Wi-Fi again.
  const formerSsid = networkToJoin?.networkName ?? (home ?? formerNetwork)?.mainSsid ?? '';
  /** The Wi-Fi that the router is to repeat. */
  const [upstream, setUpstream] = useState<HeardWifi>();
  const firstWishes = () => (upstream ? withUpstream(blank, upstream) : { ...blank, g2WifiName: formerSsid });
  const wishesName = upstream ? `wishes for ${upstream.ssid} ${upstream.bssid}` : 'wishes';
  const [enteredWishes, setWishes] = useRouterEntry(route.params, wishesName, firstWishes);
  /** What the user has entered so far. The channel of `upstream` may have changed since. */
  const wishes: Wishes = { ...enteredWishes, upstream };
  const [formFault, setFormFault] = useState<FormFault>();
  const [stage, setStage] = useState<Stage>('router');
  const wifi = useRouterWifi(ssidName);

  const [fault, setFault] = useState<string>();
  /** Sets up the router and opens the last page. Does nothing if the phone has left the router's Wi-Fi. */
  const setUp = useWrite(
    async () => {
      if (!(await wifi.isOn(...(networkData.sentSsids ?? [])))) return undefined;
      networkData.sentSsids = [wishes.g2WifiName];
      // If the setup fails half-way, the router has them, also when the user comes back from the page before.
      keepIds(ids);
      return createHome({ ...route.params, curNetWork: home }, wishes, ids, setStage);
    },
    [],
    (result) => {
      if (!result) return;
      const { isSyncOK } = result;
      const record = findHome(ids.networkId);
      navigate('ConfigHomeNetWorkSuccess', {
        networkData: isSyncOK && record ? { ...record, masterList: networkData.masterList } : networkData,
        lnid: ids.networkId,
        isRepeaterConfig,
        isSyncOK,
        ssidList: ssidListOf(wishes),
      });
    },
    { setFault },
  );
  const { isBusy } = setUp;

  const isUpstreamChosen = isRepeaterConfig && !!upstream;
  const onBack = () => {
    if (isBusy) return;
    if (!isUpstreamChosen) return back();
    trackEvent(eventRecords.evClickNwBridgeBack);
    setUpstream(undefined);
    setFormFault(undefined);
  };
  useHeader({
    title: t(isRepeaterConfig ? 'createNet.wirelessBridge' : 'createNet.configtitle'),
    noBack: isBusy,
    onBack,
  });
  useBackButton(onBack);

  if (isBusy) {
    const stages: Stage[] = isRepeaterConfig ? ['router', 'wifi'] : ['router', 'wifi', 'cloud'];
    return <SetupRun stage={stage} stages={stages} seconds={setupSecondsFor(isRepeaterConfig)} />;
  }
  if (wifi.isGone) return <RouterWifiGone ssidName={ssidName} current={wifi.current} onJoined={wifi.dismiss} />;
  if (isRepeaterConfig && !upstream) {
    return (
      <UpstreamList
        networkData={networkData}
        onChoose={(chosenWifi) => {
          const { authMode, rssi, channel } = chosenWifi;
          trackEvent(eventRecords.evClickNwBridgeSelectWifi, { authMode, rssi, channel });
          setUpstream(chosenWifi);
        }}
      />
    );
  }
  const submit = () => {
    Keyboard.dismiss();
    const newFault = findFault(wishes);
    setFormFault(newFault);
    if (!newFault) setUp.run();
  };
  return (
    <Screen
      foot={
        <Button type="primary" onPress={submit}>
          {t('common.next')}
        </Button>
      }
    >
      {fault ? <Notice tone="danger" text={fault} /> : null}
      {formerNetwork ? (
        <Notice
          text={t(isCreateAtcurNet ? 'createNet.homeStays' : 'createNet.wasHome', {
            name: formerNetwork.networkName,
            limits: t('guardKid.title'),
            list: t('scene.blackListName'),
          })}
        />
      ) : null}
      {isRepeaterConfig ? <Notice tone="primary" text={t('createNet.sameMainRouter')} /> : null}
      <WifiForm
        wishes={wishes}
        formFault={formFault}
        onChange={(changes) => {
          setWishes({ ...wishes, ...changes });
          setFormFault(undefined);
        }}
      />
    </Screen>
  );
}
