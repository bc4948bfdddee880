import { Platform } from 'react-native';
import { isPrivateAddress } from '#/core/privateAddress';
import { client } from '../http/client';
import { overInternet, overWifi } from '../wifi/overWifi';
import { createMeasurement } from './createMeasurement';
import { ping } from './ping';

export type * from './types';

export const measurement = createMeasurement({
  ping,
  request: (config) => {
    const runOver = isPrivateAddress(new URL(config.url).hostname) ? overWifi : overInternet;
    return runOver(() => client.request(config));
  },
  dnsEvent: Platform.OS === 'ios' ? 'pingDnsTest' : 'pingTestCallback',
});
