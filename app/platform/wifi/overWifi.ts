import { Platform } from 'react-native';
import { NetInfo } from '../netInfo';
import { isOnOwnWifi, wifi } from './index';

/** Long enough to open a connection, or to tie the application to the Wi-Fi. */
const CONNECT_MS = 1000;

/** How many connections are being opened to the devices in the room, and how many to the Internet. */
const opening = { room: 0, internet: 0 };
let loosened = Promise.resolve();

const pause = (time = CONNECT_MS) => new Promise<void>((resolve) => setTimeout(resolve, time));

const tie = async (on: boolean) => {
  await wifi.forceWifiUsage(on).catch((error) => console.log('not tied to the Wi-Fi', error));
  // Late, and nobody waits any more: the cloud would be out of reach.
  if (on && !opening.room) await tie(false);
};

/** Each side lets the other open its connections first, but waits no longer than a few of them take. */
const begin = async (side: keyof typeof opening, other: keyof typeof opening) => {
  for (let waits = 0; opening[other] && waits < 30; waits += 1) await pause(CONNECT_MS / 10);
  opening[side] += 1;
};

const untilOpen = (spoken: Promise<unknown>) => Promise.race([spoken.catch(() => {}), pause()]);

const isWifiBypassed = async () => {
  if (Platform.OS !== 'android') return false;
  if (await isOnOwnWifi()) return true;
  return (await NetInfo.fetch()).type === 'cellular' && (await wifi.getIP()) !== '0.0.0.0';
};

/**
 * Android goes past a Wi-Fi that has no Internet, or that it joined for this application alone, and finds no device of
 * the room there. This ties the whole application to the Wi-Fi until the returned function is called; the cloud is out of
 * reach meanwhile.
 */
export const holdWifi = async (): Promise<() => void> => {
  if (!(await isWifiBypassed())) return () => {};
  await begin('room', 'internet');
  await Promise.race([tie(true), pause()]);
  return () => {
    opening.room -= 1;
    if (!opening.room) loosened = tie(false);
  };
};

/** Speaks to a device in the room. A connection stays on the Wi-Fi over which it was opened, so the tie is short. */
export const overWifi = async <T>(speak: () => Promise<T>): Promise<T> => {
  const release = await holdWifi();
  const spoken = speak();
  void untilOpen(spoken).then(release);
  return spoken;
};

/** Whether nothing else leads to the Internet than a Wi-Fi that Android joined for this application alone. */
const isOnlyWay = async () =>
  Platform.OS === 'android' && (await isOnOwnWifi()) && (await NetInfo.fetch()).type === 'none';

/** Speaks to the Internet: its connections must not be opened while the application is tied to the Wi-Fi. */
export const overInternet = async <T>(speak: () => Promise<T>): Promise<T> => {
  if (await isOnlyWay()) return overWifi(speak);
  await begin('internet', 'room');
  await loosened;
  const spoken = speak();
  void untilOpen(spoken).then(() => {
    opening.internet -= 1;
  });
  return spoken;
};
