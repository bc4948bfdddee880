import type { PingResult } from '#/platform/measurement';
import { pingTestByIp, speedTestAddListener } from '#/services/device/measurement';

const PACKET = 64;

/** The result of pinging one address, once a second; nothing when none comes in time. */
export const ping = (address: string, count: number): Promise<PingResult | undefined> =>
  new Promise((resolve) => {
    const end = (result?: PingResult) => {
      clearTimeout(timer);
      listener.remove();
      resolve(result);
    };
    const timer = setTimeout(end, (count + 3) * 1000);
    const listener = speedTestAddListener('pingTestCallback', 'pingtest', (result) => {
      if (result.address === address) end(result);
    });
    try {
      pingTestByIp(address, count, PACKET, 1);
    } catch (error) {
      console.log('ping not started', error);
      end();
    }
  });
