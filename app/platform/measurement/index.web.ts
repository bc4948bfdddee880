import { isPrivateAddress } from '#/core/privateAddress';
import { settings } from '#/core/settings';
import { client } from '../http/client';
import { phoneId, room, roomAddress } from '../simulatedPhone';
import { createMeasurement } from './createMeasurement';
import type { PingResult } from './types';

export type * from './types';

export const measurement = createMeasurement({
  ping: (address, count, interval) =>
    room<PingResult>('ping', { address, count, interval }).catch(() => ({
      address,
      lossRate: 100,
      delay: -1,
      pingOk: false,
    })),
  request: (config) => {
    const url = new URL(config.url);
    const isOfRoom = url.origin === settings.endpoints.room;
    if (!isOfRoom && !isPrivateAddress(url.hostname)) return client.request(config);
    // The speed depends on where the phone is.
    const headers = { ...config.headers, 'x-phone': phoneId() };
    return client.request({ ...config, headers, url: isOfRoom ? config.url : roomAddress(url) });
  },
  dnsEvent: 'pingTestCallback',
});
