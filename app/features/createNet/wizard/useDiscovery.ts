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
type Asked = { kestroPassword: string; routePassword: string; old?: OldKovNetwork };

const atFirst: Asked = { kestroPassword: DEVICE_FACTORY_PASSWORD, routePassword: DEVICE_FACTORY_PASSWORD };

export const notOnWifi = (): Outcome => ({
  code: -1,
  error: 'wifiLinkError',
  errorCodeString: Errorcode.fxsb_LinkWifiError.showmsg,
});

const discover = async ({ ssid, mainDeviceUrl }: SearchedWifi, request: Asked): Promise<Outcome> => {
  const isOnWifi = async () => !!mainDeviceUrl || (await checkWifiConnect([{ ssidName: ssid }], ssid)).success;
  if (!(await isOnWifi())) return notOnWifi();
  const { kestroPassword, routePassword, old } = request;
  const address = mainDeviceUrl ?? Urls.kestro;
  const foundResult = await perpareCreateNetData(address, kestroPassword, routePassword, ssid, !!old, old);
  return foundResult.error && !(await isOnWifi()) ? notOnWifi() : foundResult;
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

/** Searches for devices: at once, for another Wi-Fi, and on `run`. Results of an earlier run are dropped. */
export const useDiscovery = (place: SearchedWifi, onEnd: (outcome: Outcome) => void) => {
  const asked = useRef({ ...atFirst });
  const [outcome, setOutcome] = useState<Outcome>();
  const turn = useRef(0);
  const latest = useRef(onEnd);
  latest.current = onEnd;

  const run = async (changes: Partial<Asked> = {}) => {
    const searchNumber = ++turn.current;
    const startedAt = Date.now();
    asked.current = { ...asked.current, ...changes };
    setOutcome(undefined);
    const found = await discover(place, asked.current).catch(
      (error): Outcome => ({ code: -1, error: 'kestroPostError', errorCodeString: errorMessage(error) }),
    );
    if (searchNumber !== turn.current) return;
    record(found, Date.now() - startedAt);
    setOutcome(found);
    latest.current(found);
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: only for another place
  useEffect(() => {
    // Typed passwords belong to the devices of the previous place.
    asked.current = { ...atFirst };
    void run();
    return () => {
      turn.current++;
    };
  }, [place.ssid]);
  return { outcome, run, fail: setOutcome, asked };
};
