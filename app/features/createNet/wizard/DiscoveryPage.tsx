import { useIsFocused } from '@react-navigation/native';
import { useEffect, useRef } from 'react';
import type { HeaderAction } from '#/components/header/HeaderBar';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Screen } from '#/components/screen/Screen';
import { useWrite } from '#/core/changes/useWrite';
import { Urls } from '#/core/constants/Urls';
import { DEVICE_FACTORY_PASSWORD } from '#/core/deviceAccount';
import { goBackToPage } from '#/core/helpers/goBack';
import { isOpen, navigate, replace, setParams } from '#/core/navigation';
import { store } from '#/core/store/store';
import { getCreateNetUuid } from '#/core/telemetry/creationRun';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { collectPTechData } from '#/core/telemetry/perf';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { renewSession } from '#/model/create/steps';
import type { NewDevices } from '#/model/create/types';
import { checkWifiConnect } from '#/services/device/phoneWifi';
import type { Discovered, Discovery } from '../routes';
import { openFoundAfar } from './afterCreation';
import { DiscoveryFailure } from './DiscoveryFailure';
import { FoundDevices } from './FoundDevices';
import { JoinAgain } from './JoinAgain';
import { OutdatedGateway } from './OutdatedGateway';
import { Searching } from './Searching';
import { notOnWifi, useDiscovery } from './useDiscovery';

const USUAL_SECONDS = 30;

/** Returns an address without its protocol. */
export const hostOf = (url?: string) => url?.replace(/^https?:\/\//, '');

type Props = {
  route: { key: string; params: Discovery };
  title: string;
  /** The main device's address if the phone is elsewhere. Its Wi-Fi doesn't matter then. */
  mainDeviceUrl?: string;
  help?: HeaderAction;
  /** Devices were found, new or already set up. */
  onFound?: (network: object, isNewNetwork: boolean) => void;
  /** `error`: the kind of failure. */
  onFailed?: (error: string) => void;
  /** The user searches again with a password. */
  onRetryWithPassword?: () => void;
  /** The user presses a switch that the main device can't list. Without it, none is looked for. */
  onHiddenSwitch?: (found: NewDevices) => void;
  onBegin: (devices: Discovered) => void;
};

/** Finds the new devices behind the Wi-Fi that the phone has joined, or around one whose address is known. */
export function DiscoveryPage({ route, title, mainDeviceUrl, help, onHiddenSwitch, onBegin, ...handlers }: Props) {
  const t = I18n.t;
  const { SSID } = route.params;
  useHeader({ title, subtitle: hostOf(mainDeviceUrl) ?? SSID, right: help });
  const times = useRef({ begun: Date.now(), ended: 0 });

  const { outcome, run, fail, asked } = useDiscovery({ ssid: SSID, mainDeviceUrl }, (result) => {
    times.current.ended = Date.now();
    if (!isOpen(route.key)) return;
    if (result.error) return handlers.onFailed?.(result.error);
    if (!result.isPykDevice) handlers.onFound?.(result.network, result.isNewNetwork);
  });
  const isInFront = useIsFocused();
  // Anything but a new network has its own page, which opens once this one is in front.
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each outcome
  useEffect(() => {
    if (!isInFront || !outcome || outcome.error) return;
    if (outcome.isPykDevice) return replace('BridgeCreate', { deviceInfo: outcome.deviceInfo });
    if (outcome.isNewNetwork) return;
    const { network } = outcome;
    const { lnid, mainDeviceSn: sn } = network;
    collectPTechData({ uuid: getCreateNetUuid(), eventName: 'NET_CONFIGED', code: 0, msg: '', lnid, sn });
    if (mainDeviceUrl) return void openFoundAfar(network, route.key);
    replace('NetInfoDetailTabsLocal', { network, localOnly: true, iosRefresh: true, fromNimbo: false });
  }, [isInFront, outcome]);
  const found: NewDevices | undefined =
    outcome && !outcome.error && !outcome.isPykDevice && outcome.isNewNetwork ? outcome : undefined;
  const searchOn = (ssid?: string) => {
    if (!ssid || ssid === SSID || mainDeviceUrl) void run();
    else setParams({ key: route.key, name: 'FindNetTopo3' }, { SSID: ssid });
  };
  const latest = useRef({ run, searchOn });
  latest.current = { run, searchOn };
  // biome-ignore lint/correctness/useExhaustiveDependencies: other screens find it there from the beginning
  useEffect(
    () =>
      setParams(
        { key: route.key, name: 'FindNetTopo3' },
        { isAdd: false, onRefreshFunc: (ssid) => latest.current.searchOn(ssid) },
      ),
    [],
  );

  const seen = { networkData: found?.network, conflictCount: found?.conflictCount };
  const record = (eventName: string, data: object, msg = '') => {
    const { lnid, mainDeviceSn: sn } = found?.network ?? {};
    collectPTechData({ uuid: getCreateNetUuid(), eventName, code: 0, msg, lnid, sn }, { ...data });
  };

  const configure = useWrite(
    async (devices: NewDevices) => ({
      devices,
      isOn: !!mainDeviceUrl || (await checkWifiConnect([{ ssidName: SSID }], SSID)).success,
    }),
    [],
    ({ devices, isOn }) => {
      if (!isOn) return fail(notOnWifi());
      const { network, kestroSid, resultCount, conflictCount, conflictList, deviceList } = devices;
      const [mainDevice] = network.masterList ?? [];
      if (!mainDevice) return;
      const { begun, ended } = times.current;
      const spent = { findDeviceUseTime: ended - begun, totalUseTime: Date.now() - begun };
      trackEvent(eventRecords.evFindNetworkUseTime, spent, { ...seen, mainDevice });
      record('CLICK_START_CONFIG', { conflictCount, deviceList, resultCount, conflictList });
      const { old } = asked.current;
      onBegin({
        kestroSid,
        resultCount,
        conflictCount,
        mainDevice,
        ssidName: SSID,
        networkData: network,
        resultDeviceList: deviceList,
        isAddToOldKovDevice: !!old,
        oldKovDeviceNetworkInfo: old,
      });
      const { startTime } = store.getState().app;
      const seconds = typeof startTime === 'number' && startTime >= 0 ? Math.round((Date.now() - startTime) / 1000) : 0;
      if (seconds > 0) trackEvent(eventRecords.TimeSearch, seconds, { networkData: network, mainDevice });
    },
  );

  const resolveConflicts = ({ conflictCount, conflictList, kestroSid, network: networkData }: NewDevices) => {
    const session = { host: mainDeviceUrl ?? Urls.kestro, sid: kestroSid, networkData };
    trackEvent(eventRecords.evClickMaunulHandleConflic, { conflictCount });
    record('CONFLICT_CLICK', { conflictCount, conflictList });
    navigate('ConflictHandle', {
      kestroSid,
      renewSid: async () => {
        await renewSession(session);
        return session.sid;
      },
      conflictList,
      ssidName: SSID,
      mainDeviceUrl,
      isFindDevice: true,
      refreshFunc: (networkId, networkName, webPassword) =>
        void latest.current.run({ old: { networkId, networkName, webPassword } }),
      onRouterFree: (routePassword) => Object.assign(asked.current, { routePassword }),
    });
  };

  if (outcome?.error) {
    const { error, errorCodeString, outdated } = outcome;
    if (error === 'wifiLinkError') {
      const leave = () => goBackToPage(undefined, 'HomeTabs');
      return <JoinAgain ssidName={SSID} onJoined={() => void run()} onSkip={leave} skipText={t('common.cancel')} />;
    }
    if (outdated && !mainDeviceUrl) {
      return <OutdatedGateway network={outdated} ssidName={SSID} reason={errorCodeString} onRetry={() => void run()} />;
    }
    const isRouterPassword = error === 'routeDevicePasswordError';
    const { kestroPassword, routePassword } = asked.current;
    const isTyped = (isRouterPassword ? routePassword : kestroPassword) !== DEVICE_FACTORY_PASSWORD;
    return (
      <Screen>
        <DiscoveryFailure
          error={error}
          reason={errorCodeString}
          isRefused={isTyped}
          onRetry={() => {
            trackEvent(eventRecords.evFindTopoReStryDiscovery, {}, { netowrkData: {} });
            void run();
          }}
          // The self-check asks the device beside the phone.
          onCheck={
            mainDeviceUrl
              ? undefined
              : (type) => {
                  const check = { errorCode: errorCodeString, errorMsg: error, checkType: type };
                  trackEvent(eventRecords.evFindTopoClickCheck, check);
                  record('NET_SELF_CHECK', { wifiName: SSID, type }, '网络检查');
                  const how = { isCheckLogin: true, isCheckNeighbor: false };
                  navigate('DeviceCheck', {
                    SSID,
                    type,
                    password: '',
                    kestropassword: kestroPassword,
                    ...how,
                    kestroSid: '',
                  });
                }
          }
          onPassword={(password) => {
            handlers.onRetryWithPassword?.();
            void run(isRouterPassword ? { routePassword: password } : { kestroPassword: password });
          }}
        />
      </Screen>
    );
  }
  if (!found) {
    return (
      <Screen>
        <Searching
          seconds={USUAL_SECONDS}
          title={t('createNet2.discoverringDevice')}
          note={t(mainDeviceUrl ? 'createNet2.keepTunnel' : 'createNet2.holdOn')}
        />
      </Screen>
    );
  }
  return (
    <Screen
      isLocked={configure.isBusy}
      foot={[
        <Button
          key="again"
          disabled={configure.isBusy}
          onPress={() => {
            trackEvent(eventRecords.evFindTopoReDisCovery, {}, { ...seen, mainDevice: found.network.masterList?.[0] });
            void run();
          }}
        >
          {t('createNet2.discoverAgain')}
        </Button>,
        <Button key="begin" type="primary" loading={configure.isBusy} onPress={() => configure.run(found)}>
          {t('createNet2.beginConfig')}
        </Button>,
      ]}
    >
      <FoundDevices
        hasHelp={!help}
        found={found}
        onConflicts={() => resolveConflicts(found)}
        onHiddenSwitch={onHiddenSwitch && (() => onHiddenSwitch(found))}
      />
    </Screen>
  );
}
