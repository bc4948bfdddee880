import { type ComponentProps, useEffect, useRef, useState } from 'react';
import type { HeaderAction } from '#/components/header/HeaderBar';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Screen } from '#/components/screen/Screen';
import { useWrite } from '#/core/changes/useWrite';
import { Urls } from '#/core/constants/Urls';
import { DEVICE_FACTORY_PASSWORD } from '#/core/deviceAccount';
import { goBackToPage } from '#/core/helpers/goBack';
import { useIsInFront } from '#/core/inFront';
import { isOpen, navigate, replace, setParams } from '#/core/navigation';
import { store } from '#/core/store/store';
import { getCreateNetUuid } from '#/core/telemetry/creationRun';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { collectPTechData } from '#/core/telemetry/perf';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { renewSession } from '#/model/create/steps';
import type { DiscoveryResult, FailedDiscovery, NewDevices } from '#/model/create/types';
import { checkWifiConnect } from '#/services/device/phoneWifi';
import type { Discovered, Discovery } from '../routes';
import { openFoundAfar } from './afterCreation';
import { DiscoveryFailure } from './DiscoveryFailure';
import { FoundDevices } from './FoundDevices';
import { JoinAgain } from './JoinAgain';
import { OutdatedGateway } from './OutdatedGateway';
import { Searching } from './Searching';
import { useDiscovery, wifiLinkOutcome } from './useDiscovery';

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
  onHiddenSwitch?: (newDevices: NewDevices) => void;
  onBegin: (devices: Discovered) => void;
};

/** Opens the page of a bridge, or of a network that is set up already. New devices stay on this page. */
const openUnlessNew = (result: Exclude<DiscoveryResult, FailedDiscovery>, searchKey: string, isFromAfar: boolean) => {
  if (result.isPykDevice) return replace('BridgeCreate', { deviceInfo: result.deviceInfo });
  if (result.isNewNetwork) return;
  const { network } = result;
  const { lnid, mainDeviceSn: sn } = network;
  collectPTechData({ uuid: getCreateNetUuid(), eventName: 'NET_CONFIGED', code: 0, msg: '', lnid, sn });
  if (isFromAfar) return void openFoundAfar(network, searchKey);
  replace('NetInfoDetailTabsLocal', { network, localOnly: true, iosRefresh: true, fromNimbo: false });
};

/**
 * Searches for devices on the Wi-Fi that the phone has joined or, if the phone is elsewhere, around the main device at
 * `mainDeviceUrl`. Lists new devices: the user can begin their configuration, search again, or take over devices that
 * still belong to another network. If a bridge or a network that is set up already is found, opens its page instead.
 */
export function DiscoveryPage({ route, title, mainDeviceUrl, help, onHiddenSwitch, onBegin, ...handlers }: Props) {
  const t = I18n.t;
  const { SSID } = route.params;
  useHeader({ title, subtitle: hostOf(mainDeviceUrl) ?? SSID, right: help });
  const times = useRef({ startedAt: Date.now(), endedAt: 0 });
  const [setup] = useState(() => ({}));

  const { outcome, run, fail, searchOptions } = useDiscovery({ ssid: SSID, mainDeviceUrl }, (result) => {
    times.current.endedAt = Date.now();
    if (!isOpen(route.key)) return;
    if (result.error) return handlers.onFailed?.(result.error);
    if (!result.isPykDevice) handlers.onFound?.(result.network, result.isNewNetwork);
  });
  const isInFront = useIsInFront();
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each outcome
  useEffect(() => {
    if (isInFront && outcome && !outcome.error) openUnlessNew(outcome, route.key, !!mainDeviceUrl);
  }, [isInFront, outcome]);
  const newDevices: NewDevices | undefined =
    outcome && !outcome.error && !outcome.isPykDevice && outcome.isNewNetwork ? outcome : undefined;
  /** Searches again. For another Wi-Fi, it is enough to note its name: the search begins whenever `SSID` changes. */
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

  const foundNetwork = { networkData: newDevices?.network, conflictCount: newDevices?.conflictCount };
  const record = (eventName: string, data: object, msg = '') => {
    const { lnid, mainDeviceSn: sn } = newDevices?.network ?? {};
    collectPTechData({ uuid: getCreateNetUuid(), eventName, code: 0, msg, lnid, sn }, { ...data });
  };

  /**
   * Begins the configuration of the new devices. Shows an error instead if the phone has left their Wi-Fi. It needn't
   * be there if they are reached at `mainDeviceUrl`.
   */
  const beginConfiguration = useWrite(
    async (devices: NewDevices) => ({
      devices,
      isInReach: !!mainDeviceUrl || (await checkWifiConnect([{ ssidName: SSID }], SSID)).success,
    }),
    [],
    ({ devices, isInReach }) => {
      if (!isInReach) return fail(wifiLinkOutcome());
      const { network, kestroSid, resultCount, conflictCount, conflictList, deviceList } = devices;
      const [mainDevice] = network.masterList ?? [];
      if (!mainDevice) return;
      const { startedAt, endedAt } = times.current;
      const usedTimes = { findDeviceUseTime: endedAt - startedAt, totalUseTime: Date.now() - startedAt };
      trackEvent(eventRecords.evFindNetworkUseTime, usedTimes, { ...foundNetwork, mainDevice });
      record('CLICK_START_CONFIG', { conflictCount, deviceList, resultCount, conflictList });
      const { existingNetwork } = searchOptions.current;
      onBegin({
        setup,
        kestroSid,
        resultCount,
        conflictCount,
        mainDevice,
        ssidName: SSID,
        networkData: network,
        resultDeviceList: deviceList,
        isAddToOldKovDevice: !!existingNetwork,
        oldKovDeviceNetworkInfo: existingNetwork,
      });
      const { startTime } = store.getState().app;
      const seconds = typeof startTime === 'number' && startTime >= 0 ? Math.round((Date.now() - startTime) / 1000) : 0;
      if (seconds > 0) trackEvent(eventRecords.TimeSearch, seconds, { networkData: network, mainDevice });
    },
  );

  /** Opens the page on which the user takes over devices that still belong to another network. */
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
      // If the user adds the new devices to a router's present network, the search runs again for that.
      refreshFunc: (networkId, networkName, webPassword) =>
        void latest.current.run({ existingNetwork: { networkId, networkName, webPassword } }),
      // A router that has left its old network keeps its password: the next search needs it.
      onRouterFree: (routePassword) => Object.assign(searchOptions.current, { routePassword }),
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
    const { kestroPassword, routePassword } = searchOptions.current;
    const refusedPassword = isRouterPassword ? routePassword : kestroPassword;
    /** Opens the self-check of the device that the phone is connected to. */
    const openSelfCheck: ComponentProps<typeof DiscoveryFailure>['onCheck'] = (type) => {
      trackEvent(eventRecords.evFindTopoClickCheck, {
        errorCode: errorCodeString,
        errorMsg: error,
        checkType: type,
      });
      record('NET_SELF_CHECK', { wifiName: SSID, type }, '网络检查');
      navigate('DeviceCheck', {
        SSID,
        type,
        password: '',
        kestropassword: kestroPassword,
        isCheckLogin: true,
        isCheckNeighbor: false,
        kestroSid: '',
      });
    };
    return (
      <Screen>
        <DiscoveryFailure
          error={error}
          reason={errorCodeString}
          isPasswordTyped={refusedPassword !== DEVICE_FACTORY_PASSWORD}
          onRetry={() => {
            trackEvent(eventRecords.evFindTopoReStryDiscovery, {}, { netowrkData: {} });
            void run();
          }}
          // The self-check asks the device beside the phone.
          onCheck={mainDeviceUrl ? undefined : openSelfCheck}
          onPassword={(password) => {
            handlers.onRetryWithPassword?.();
            void run(isRouterPassword ? { routePassword: password } : { kestroPassword: password });
          }}
        />
      </Screen>
    );
  }
  if (!newDevices) {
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
      isLocked={beginConfiguration.isBusy}
      foot={[
        <Button
          key="again"
          disabled={beginConfiguration.isBusy}
          onPress={() => {
            trackEvent(
              eventRecords.evFindTopoReDisCovery,
              {},
              { ...foundNetwork, mainDevice: newDevices.network.masterList?.[0] },
            );
            void run();
          }}
        >
          {t('createNet2.discoverAgain')}
        </Button>,
        <Button
          key="begin"
          type="primary"
          loading={beginConfiguration.isBusy}
          onPress={() => beginConfiguration.run(newDevices)}
        >
          {t('createNet2.beginConfig')}
        </Button>,
      ]}
    >
      <FoundDevices
        // Otherwise the header leads to more help.
        hasHelp={!help}
        newDevices={newDevices}
        onConflicts={() => resolveConflicts(newDevices)}
        onHiddenSwitch={onHiddenSwitch && (() => onHiddenSwitch(newDevices))}
      />
    </Screen>
  );
}
