import { useEffect, useRef, useState } from 'react';
import { Urls } from '#/core/constants/Urls';
import { DEVICE_FACTORY_PASSWORD } from '#/core/deviceAccount';
import type { StopFlag } from '#/core/helpers/time';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { type HomeDiscoveryResult, perpareCreateHomeNetData } from '#/model/create/homeDiscovery';
import { readCurrentSsid } from '#/services/device/phoneWifi';
import { useRouterWifi } from '../useRouterWifi';
import { type NextStep, nextStepFor } from './nextStep';

type Step = 'login' | 'checknet';

const OFF_WIFI = 1204;

/** Returns the network and main device that events of the search report. */
export const eventContext = (foundResult: HomeDiscoveryResult | undefined) => ({
  network: foundResult?.network,
  mainDevice: foundResult?.network?.masterList?.[0],
});

/**
 * Logs in to the router behind the phone's Wi-Fi and checks its Internet, at once and whenever `run` is called. `onEnd`
 * gets the result, unless the user has left the page or the phone has left the router's Wi-Fi. Its parameter `leaving`
 * tells later whether the user has left the page or begun another check.
 */
export const useRouterSearch = (
  ssidName: string,
  onEnd: (nextStep: NextStep, foundResult: HomeDiscoveryResult, leaving: StopFlag) => void,
) => {
  const wifi = useRouterWifi(ssidName);
  const [step, setStep] = useState<Step>('login');
  const [foundResult, setFoundResult] = useState<HomeDiscoveryResult>();
  const password = useRef(DEVICE_FACTORY_PASSWORD);
  const leaving = useRef<StopFlag>({ stop: false });
  const latestOnEnd = useRef(onEnd);
  latestOnEnd.current = onEnd;

  const isOnWifi = async () => {
    if (await wifi.isOn()) return true;
    const failure = { success: false, code: OFF_WIFI, errMsg: 'Wi-Fi连接错误', useTime: 0 };
    trackEvent(eventRecords.rspNwConnDev, { ...failure, currentName: await readCurrentSsid() });
    return false;
  };

  /**
   * Logs in to the router with the typed password, or else with the last one, and checks its Internet. Stops an earlier
   * check that is still running.
   */
  const run = async (typedPassword?: string) => {
    leaving.current.stop = true;
    const stopFlag: StopFlag = { stop: false };
    leaving.current = stopFlag;
    password.current = typedPassword ?? password.current;
    setFoundResult(undefined);
    setStep('login');
    const startedAt = Date.now();
    if (!(await isOnWifi()) || stopFlag.stop) return;
    const result = await perpareCreateHomeNetData(Urls.kestro, password.current, ssidName, (progress) => {
      if (!stopFlag.stop) setStep(progress.step);
    });
    // If the phone has left the router's Wi-Fi, a failure doesn't count.
    if (stopFlag.stop || (!result.network && !(await isOnWifi())) || stopFlag.stop) return;
    const { code, errorCodeString: errMsg = '' } = result;
    const { dialType, isNewNetwork } = result.network ? result : {};
    const outcome = { success: true, code, errMsg, useTime: Date.now() - startedAt, dialType, isNewNetwork };
    trackEvent(eventRecords.rspNwConnDev, outcome, eventContext(result));
    setFoundResult(result);
    latestOnEnd.current(nextStepFor(result), result, stopFlag);
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: only when the screen opens
  useEffect(() => {
    void run();
    return () => {
      leaving.current.stop = true;
    };
  }, []);
  return { wifi, isOnWifi, step, foundResult, isPasswordTyped: password.current !== DEVICE_FACTORY_PASSWORD, run };
};
