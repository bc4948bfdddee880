import { useRoute } from '@react-navigation/native';
import { useRef } from 'react';
import { Canceled } from '#/core/changes/Canceled';
import { back } from '#/core/navigation';
import { keyOfNetwork } from '#/model/readKeys';
import type { BridgeTarget } from './BridgeAccess';
import { atBridge } from './bridgeSession';

export const bridgesKey = keyOfNetwork('bridges');

/**
 * Gives a screen access to the bridges of a network:
 *
 *     const runAtBridge = useBridge(route.params);
 *     const query = useRead(['bridge radio', sn], () =>
 *       runAtBridge((weburl, sid) => nbGetRadioConfig(weburl, sid, true, sn)),
 *     );
 *
 * Call `demandChange` before each change.
 *
 * If the user cancels joining the Wi-Fi or signing in, the screen closes. Not with `staysOnCancel`, nor once a bridge
 * has answered: it may hold typed text then.
 */
export const useBridge = (target: BridgeTarget, { staysOnCancel = false } = {}) => {
  const { key } = useRoute();
  const isHeard = useRef(false);
  return async <T>(work: (weburl: string, sid: string) => Promise<T>): Promise<T> => {
    try {
      const answer = await atBridge(target, work);
      isHeard.current = true;
      return answer;
    } catch (error) {
      if (error instanceof Canceled && !staysOnCancel && !isHeard.current) back({ key });
      throw error;
    }
  };
};
