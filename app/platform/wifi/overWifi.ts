import { Platform } from 'react-native';
import { NetInfo } from '../netInfo';
import { isOnOwnWifi, wifi } from './index';

/** Long enough to open a connection, or to tie the application to the Wi-Fi. */
const CONNECT_MS = 1000;

/** How many connections are being opened to devices on site, and how many to the Internet. */
const opening = { site: 0, internet: 0 };
/** Resolves when the application is no longer tied to the Wi-Fi. */
let release = Promise.resolve();

const pause = (time = CONNECT_MS) => new Promise<void>((resolve) => setTimeout(resolve, time));

const tie = async (isOn: boolean) => {
  await wifi.forceWifiUsage(isOn).catch((error) => console.log('not tied to the Wi-Fi', error));
  // It took too long, and no request waits any more. Release the application, or the cloud stays out of reach.
  if (isOn && !opening.site) await tie(false);
};

/** Waits until the other side has opened its connections, but at most three seconds. */
const begin = async (side: keyof typeof opening, otherSide: keyof typeof opening) => {
  for (let waits = 0; opening[otherSide] && waits < 30; waits += 1) await pause(CONNECT_MS / 10);
  opening[side] += 1;
};

/** Waits until the connection of a request must be open. */
const untilOpen = (reply: Promise<unknown>) => Promise.race([reply.catch(() => {}), pause()]);

const isWifiBypassed = async () => {
  if (Platform.OS !== 'android') return false;
  if (await isOnOwnWifi()) return true;
  return (await NetInfo.fetch()).type === 'cellular' && (await wifi.getIP()) !== '0.0.0.0';
};

/**
 * Ties the whole application to the Wi-Fi until the returned function is called; the cloud is out of reach meanwhile.
 * Without that, Android bypasses a Wi-Fi that has no Internet, or that it joined for this application alone, and finds
 * no device there.
 */
export const holdWifi = async (): Promise<() => void> => {
  if (!(await isWifiBypassed())) return () => {};
  await begin('site', 'internet');
  await Promise.race([tie(true), pause()]);
  return () => {
    opening.site -= 1;
    if (!opening.site) release = tie(false);
  };
};

/**
 * Sends a request to a device on site. An open connection stays on its Wi-Fi, so the application is tied to it only
 * briefly.
 */
export const overWifi = async <T>(send: () => Promise<T>): Promise<T> => {
  const letGo = await holdWifi();
  const reply = send();
  void untilOpen(reply).then(letGo);
  return reply;
};

/** Returns whether the only way to the Internet is a Wi-Fi that Android joined for this application alone. */
const isOnlyWay = async () =>
  Platform.OS === 'android' && (await isOnOwnWifi()) && (await NetInfo.fetch()).type === 'none';

/** Sends a request to the Internet. Its connection must not be opened while the application is tied to the Wi-Fi. */
export const overInternet = async <T>(send: () => Promise<T>): Promise<T> => {
  if (await isOnlyWay()) return overWifi(send);
  await begin('internet', 'site');
  await release;
  const reply = send();
  void untilOpen(reply).then(() => {
    opening.internet -= 1;
  });
  return reply;
};
