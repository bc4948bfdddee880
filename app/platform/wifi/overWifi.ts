import { Platform } from 'react-native';
import { NetInfo } from '../netInfo';
import { wifi } from './index';

/** In this time, in milliseconds, a connection has been opened, or the phone has said that it is tied to its Wi-Fi. */
const OPENING = 1000;
let holders = 0;

const pause = () => new Promise<void>((resolve) => setTimeout(resolve, OPENING));

const tie = async (on: boolean) => {
  await wifi.forceWifiUsage(on).catch((error) => console.log('not tied to the Wi-Fi', error));
  // Late, and nobody waits any more: the cloud would be out of reach.
  if (on && !holders) await tie(false);
};

const isPassedOver = async () =>
  Platform.OS === 'android' && (await NetInfo.fetch()).type === 'cellular' && (await wifi.getIP()) !== '0.0.0.0';

/**
 * Android uses the mobile network while the Wi-Fi has no Internet, and finds no device of the room there. This ties the
 * whole application to the Wi-Fi until the returned function is called; the cloud is out of reach meanwhile.
 */
export const holdWifi = async (): Promise<() => void> => {
  if (!(await isPassedOver())) return () => {};
  holders += 1;
  await Promise.race([tie(true), pause()]);
  return () => {
    holders -= 1;
    if (!holders) void tie(false);
  };
};

/** Speaks to a device in the room. A connection stays on the Wi-Fi over which it was opened, so the tie is short. */
export const overWifi = async <T>(speak: () => Promise<T>): Promise<T> => {
  const release = await holdWifi();
  const spoken = speak();
  void Promise.race([spoken.catch(() => {}), pause()]).then(release);
  return spoken;
};
