import { useRoute } from '@react-navigation/native';
import { Canceled } from '#/core/Canceled';
import { back } from '#/core/navigation';
import type { BridgePlace } from './BridgeAccess';
import { atBridge } from './bridgeSession';

/**
 * The way screens reach the bridges of a network:
 *
 *     const ask = useBridge(route.params);
 *     const read = useRead(['bridge radio', sn], () => ask((weburl, sid) => nbGetRadioConfig(weburl, sid, true, sn)));
 *
 * Who neither joins their Wi-Fi nor signs in leaves the screen, unless it `stays`.
 */
export const useBridge = (place: BridgePlace, stays = false) => {
  const { key } = useRoute();
  return async <T>(work: (weburl: string, sid: string) => Promise<T>): Promise<T> => {
    try {
      return await atBridge(place, work);
    } catch (error) {
      if (error instanceof Canceled && !stays) back({ key });
      throw error;
    }
  };
};
