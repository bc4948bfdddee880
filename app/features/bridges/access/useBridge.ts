import { useRoute } from '@react-navigation/native';
import { useRef } from 'react';
import { Canceled } from '#/core/changes/Canceled';
import { back } from '#/core/navigation';
import { keyOfNetwork } from '#/model/readKeys';
import type { BridgePlace } from './BridgeAccess';
import { atBridge } from './bridgeSession';

export const bridgesKey = keyOfNetwork('bridges');

/**
 * The way screens reach the bridges of a network:
 *
 *     const ask = useBridge(route.params);
 *     const read = useRead(['bridge radio', sn], () => ask((weburl, sid) => nbGetRadioConfig(weburl, sid, true, sn)));
 *
 * What changes them goes after `demandChange`.
 *
 * Who neither joins their Wi-Fi nor signs in leaves the screen, unless it `stays` or has had an answer before: then it may
 * hold what he has typed.
 */
export const useBridge = (place: BridgePlace, stays = false) => {
  const { key } = useRoute();
  const isHeard = useRef(false);
  return async <T>(work: (weburl: string, sid: string) => Promise<T>): Promise<T> => {
    try {
      const answer = await atBridge(place, work);
      isHeard.current = true;
      return answer;
    } catch (error) {
      if (error instanceof Canceled && !stays && !isHeard.current) back({ key });
      throw error;
    }
  };
};
