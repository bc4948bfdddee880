import { useEffect, useState } from 'react';
import { Constant } from '#/core/constants/Constant';
import { useIsInFront } from '#/core/inFront';
import { settings } from '#/core/settings';
import type { PingResult } from '#/platform/measurement';
import { addConnectionListener } from '#/platform/reachability';
import { pingTestByIp, speedTestAddListener } from '#/services/device/measurement';

const MIN_SILENT = 3;
const MIN_ANSWERING = 2;
const PING_INTERVAL_MS = 20000;

/**
 * Judges by pings whether there is Internet: no if three addresses are silent, yes if two answer, undefined until then.
 */
export const createInternetJudge = () => {
  const silent = new Set<string>();
  const answering = new Set<string>();
  return ({ address, lossRate, pingOk }: Pick<PingResult, 'address' | 'lossRate' | 'pingOk'>): boolean | undefined => {
    // Some phones count a ping that got no answer as failed.
    if (!pingOk && lossRate !== 100) return undefined;
    (lossRate === 100 ? silent : answering).add(address);
    const verdict = silent.size >= MIN_SILENT ? false : answering.size >= MIN_ANSWERING ? true : undefined;
    if (verdict !== undefined) {
      silent.clear();
      answering.clear();
    }
    return verdict;
  };
};

/** The cloud's own address, and public name servers that answer wherever there is Internet. */
const addresses = () => [
  settings.endpoints.nimboPingBridge,
  ...(Constant.isIntlVersion() ? ['1.1.1.1', '8.8.8.8'] : ['223.5.5.5', '119.29.29.29']),
];

let wasWithoutInternet = false;

/** Whether there was no Internet at the last check. */
export const lacksInternet = (): boolean => wasWithoutInternet;

/**
 * Returns whether the phone has Internet, or undefined until that is known. While the screen is in front, pings known
 * addresses again and again, and keeps the result for `lacksInternet`, too.
 */
export const useInternet = (): boolean | undefined => {
  const isFocused = useIsInFront();
  const [hasInternet, setHasInternet] = useState<boolean>();
  useEffect(() => {
    if (!isFocused) return;
    const judge = createInternetJudge();
    const resultListener = speedTestAddListener('pingTestCallback', 'pingtest', (result) => {
      const verdict = judge(result);
      if (verdict === undefined) return;
      wasWithoutInternet = !verdict;
      setHasInternet(verdict);
    });
    const sendPings = () => {
      try {
        for (const address of addresses()) pingTestByIp(address, 2, 64, 1);
      } catch (error) {
        console.log('ping not started', error);
        clearInterval(timer);
      }
    };
    const timer = setInterval(sendPings, PING_INTERVAL_MS);
    const connectionListener = addConnectionListener(sendPings);
    sendPings();
    return () => {
      resultListener.remove();
      connectionListener.remove();
      clearInterval(timer);
    };
  }, [isFocused]);
  return hasInternet;
};
