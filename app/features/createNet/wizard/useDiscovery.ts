import { useEffect, useRef, useState } from 'react';
import { Errorcode } from '#/core/constants/Errorcode';
import { Urls } from '#/core/constants/Urls';
import { DEVICE_FACTORY_PASSWORD } from '#/core/deviceAccount';
import { getCreateNetUuid } from '#/core/telemetry/creationRun';
import { collectPTechData } from '#/core/telemetry/perf';
import { perpareCreateNetData } from '#/model/create/perpareCreateNetData';
import type { DiscoveryResult, FailedDiscovery, OldKovNetwork } from '#/model/create/types';
import { errorMessage } from '#/services/device/DeviceError';
import { checkWifiConnect } from '#/services/device/phoneWifi';

type Outcome = DiscoveryResult | (Omit<FailedDiscovery, 'error'> & { error: 'wifiLinkError' });
type SearchedWifi = {
  ssid: string;
  /** The main device's address if the phone is elsewhere. */
  mainDeviceUrl?: string;
};
type SearchOptions = { kestroPassword: string; routePassword: string; existingNetwork?: OldKovNetwork };

const firstOptions: SearchOptions = { kestroPassword: DEVICE_FACTORY_PASSWORD, routePassword: DEVICE_FACTORY_PASSWORD };

export const wifiLinkOutcome = (): Outcome => ({
  code: -1,
  error: 'wifiLinkError',
  errorCodeString: Errorcode.fxsb_LinkWifiError.showmsg,
});

const discover = async ({ ssid, mainDeviceUrl }: SearchedWifi, options: SearchOptions): Promise<Outcome> => {
  const isOnWifi = async () => !!mainDeviceUrl || (await checkWifiConnect([{ ssidName: ssid }], ssid)).success;
  if (!(await isOnWifi())) return wifiLinkOutcome();
  const { kestroPassword, routePassword, existingNetwork } = options;
  const address = mainDeviceUrl ?? Urls.kestro;
  const result = await perpareCreateNetData(
    address,
    kestroPassword,
    routePassword,
    ssid,
    !!existingNetwork,
    existingNetwork,
  );
  return result.error && !(await isOnWifi()) ? wifiLinkOutcome() : result;
};

const record = (outcome: Outcome, useTime: number) => {
  const isNew = !outcome.error && !outcome.isPykDevice && outcome.isNewNetwork;
  const { deviceList = undefined, resultCount = 0, conflictCount = 0, conflictList = [] } = isNew ? outcome : {};
  const { lnid, mainDeviceSn } = (('network' in outcome && outcome.network) || {}) as Record<string, unknown>;
  const msg = outcome.error ? outcome.errorCodeString : '';
  collectPTechData(
    { uuid: getCreateNetUuid(), eventName: 'NET_DISCOVERY', code: outcome.code, msg, lnid, sn: mainDeviceSn },
    { useTime, deviceList, resultCount, conflictCount, conflictList },
  );
};

/**
 * Searches for devices when the page opens, when the Wi-Fi changes, and whenever `run` is called. Results of an earlier
 * search are dropped. `fail` shows a failure that the page has found itself.
 */
export const useDiscovery = (wifi: SearchedWifi, onEnd: (outcome: Outcome) => void) => {
  const searchOptions = useRef({ ...firstOptions });
  const [outcome, setOutcome] = useState<Outcome>();
  const latestSearch = useRef(0);
  const latestOnEnd = useRef(onEnd);
  latestOnEnd.current = onEnd;

  const run = async (changes: Partial<SearchOptions> = {}) => {
    const searchNumber = ++latestSearch.current;
    const startedAt = Date.now();
    searchOptions.current = { ...searchOptions.current, ...changes };
    setOutcome(undefined);
    const newOutcome = await discover(wifi, searchOptions.current).catch(
      (error): Outcome => ({ code: -1, error: 'kestroPostError', errorCodeString: errorMessage(error) }),
    );
    if (searchNumber !== latestSearch.current) return;
    record(newOutcome, Date.now() - startedAt);
    setOutcome(newOutcome);
    latestOnEnd.current(newOutcome);
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: only for another Wi-Fi
  useEffect(() => {
    // Typed passwords belong to the devices behind the previous Wi-Fi.
    searchOptions.current = { ...firstOptions };
    void run();
    return () => {
      latestSearch.current++;
    };
  }, [wifi.ssid]);
  return { outcome, run, fail: setOutcome, searchOptions };
};
