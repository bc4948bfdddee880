import { useEffect, useRef, useState } from 'react';
import { Urls } from '#/core/constants/Urls';
import { I18n } from '#/core/text/I18n';
import { askDevicePassword } from '#/model/onSite/askDevicePassword';
import { errorMessage } from '#/services/device/DeviceError';
import { checkWifiConnect, wifiFindAndConnect } from '#/services/device/phoneWifi';
import { getDeviceCheckByCode } from '#/services/device/selfCheck';
import { kestroNeighborReachable } from '#/services/device/switchProbe';
import type { CheckParams } from '../routes';
import { type CheckedDevice, noResult, openMainDevice, runSelfCheck, type SelfCheckItem } from './selfCheck';

type State = { percent?: number; items: SelfCheckItem[]; isRunning: boolean; isOffWifi?: boolean; fault?: string };

const isOnWifi = async (ssid: string, password: string) =>
  !ssid ||
  (await checkWifiConnect([{ ssidName: ssid }], ssid)).success ||
  (await wifiFindAndConnect(ssid, password)) === 0;

const REACHABLE = '1000000011';
const UNREACHABLE = '1000000012';

const testReachability = async ({ sid, host }: CheckedDevice, ip: string): Promise<SelfCheckItem> => {
  const { success, result } = await kestroNeighborReachable(sid, ip, host === Urls.kestro254);
  const code = success && result?.connected === 'true' ? REACHABLE : UNREACHABLE;
  return { ...getDeviceCheckByCode(code), checkType: code, result: 'error' };
};

/**
 * Runs the main device's self-check when the screen opens, and again on `run`. With `isCheckPing` the device only tests
 * whether it reaches the address `ip`. Results of an earlier run are dropped.
 */
export const useSelfCheck = ({ SSID, password, isCheckPing, ip = '', ...access }: CheckParams) => {
  const [state, setState] = useState<State>({ items: [], isRunning: true });
  const latestRunFlag = useRef({ stop: false });
  const knownAccess = useRef(access);

  /** Begins a new check of the main device, and stops the one that is still running. */
  const run = async () => {
    latestRunFlag.current.stop = true;
    const runFlag = { stop: false };
    latestRunFlag.current = runFlag;
    const update = (change: Partial<State>) => {
      if (!runFlag.stop) setState((current) => ({ ...current, ...change }));
    };
    update({ percent: undefined, items: [], isRunning: true, isOffWifi: false, fault: undefined });
    try {
      if (!(await isOnWifi(SSID, password))) return update({ isRunning: false, isOffWifi: true });
      const askPassword = async () =>
        runFlag.stop ? undefined : askDevicePassword(I18n.t('createNet.needCorrectDevicePwd'));
      const checkedDevice = await openMainDevice(knownAccess.current, askPassword);
      if (!checkedDevice) return update({ isRunning: false, fault: I18n.t('deviceCheck.needsPassword') });
      if (runFlag.stop) return;
      if (isCheckPing) update({ items: [await testReachability(checkedDevice, ip)] });
      else await runSelfCheck(checkedDevice, ({ percent, items }) => update({ percent, items }), runFlag);
      update({ isRunning: false });
    } catch (error) {
      if (!runFlag.stop) {
        setState(({ items }) => ({ items: [...items, noResult()], isRunning: false, fault: errorMessage(error) }));
      }
    }
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: only when the screen opens
  useEffect(() => {
    void run();
    return () => {
      latestRunFlag.current.stop = true;
    };
  }, []);
  return { ...state, run };
};
