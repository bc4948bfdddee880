import { joinedAir, joinWifi, leaveWifi, receivable } from '../air';
import { phoneRoute } from '../routes';
import type { Air, Phone, World } from '../world';
import { happen } from './happenings';

export const connectionOf = (world: World, phone: Phone) => {
  const joined = joinedAir(world, phone) !== null;
  const type = joined ? 'wifi' : phone.documents.noCellular ? 'none' : 'cellular';
  return { type, isConnected: type !== 'none', isConnectionExpensive: type === 'cellular' };
};

/** Runs `change`. If the phone's connection differs afterwards, the application hears of it. */
const reconnect = <T>(world: World, phone: Phone, change: () => T): T => {
  const before = JSON.stringify([connectionOf(world, phone), phone.ssid]);
  const result = change();
  const after = connectionOf(world, phone);
  if (JSON.stringify([after, phone.ssid]) !== before) happen(world, phone, 'connection', after);
  return result;
};

/** A small variation of the signal over time, the same in every run. */
const wobble = (world: World, seed: string) => Math.round(3 * Math.sin(world.clock.now() / 2100 + seed.length));

export const linkSpeedOf = ({ frequency, level }: Air) => {
  const best = frequency > 5000 ? 866 : 144;
  return Math.round(best * Math.min(1, Math.max(0.1, (level + 90) / 45)));
};

const entry = (world: World, air: Air) => ({
  SSID: air.ssid,
  BSSID: air.bssid,
  level: air.level + wobble(world, air.bssid + air.ssid),
  frequency: air.frequency,
  capabilities: air.password ? '[WPA2-PSK-CCMP][ESS]' : '[ESS]',
});

phoneRoute('POST', '/wifi', ({ world, phone }) => {
  const air = joinedAir(world, phone);
  const lan = world.lans.find(({ id }) => id === air?.lanId);
  return {
    enabled: phone.wifiOn,
    ssid: air?.ssid ?? '',
    bssid: air?.bssid ?? '',
    ip: air ? phone.ip : '',
    gateway: air ? (lan?.gateway ?? phone.ip.replace(/\d+$/, '1')) : '',
    level: air ? air.level + wobble(world, air.ssid) : -127,
    frequency: air?.frequency ?? 0,
    linkSpeed: air ? linkSpeedOf(air) : 0,
    locationMode: phone.locationOn ? 3 : 0,
    mayReadSsid: phone.locationOn && phone.locationPermission !== 'denied',
    mac: phone.mac,
  };
});

phoneRoute('POST', '/wifi/scan', ({ world, phone }) =>
  phone.wifiOn ? receivable(world, phone).map((air) => entry(world, air)) : [],
);

phoneRoute('POST', '/wifi/join', ({ world, phone, body }) => ({
  result: reconnect(world, phone, () => joinWifi(world, phone, `${body.ssid}`, body.password)),
}));

/** What the user does when an application wants to join a Wi-Fi: "agrees", "agrees later" or "refuses". */
phoneRoute('POST', '/wifi/user', ({ phone, body }) => {
  phone.documents.wifiUser = body.does ?? phone.documents.wifiUser ?? 'agrees';
  return { does: phone.documents.wifiUser };
});

/** Joins a Wi-Fi for an application. The phone asks its user first. */
phoneRoute('POST', '/wifi/ask', async ({ world, phone, body }) => {
  const ssid = `${body.ssid}`;
  if (!phone.wifiOn || !receivable(world, phone).some((air) => air.ssid === ssid)) return { result: 'notFound' };
  await world.clock.wait(phone.documents.wifiUser === 'agrees later' ? 20000 : 200);
  if (phone.documents.wifiUser === 'refuses') return { result: 'refused' };
  return { result: reconnect(world, phone, () => joinWifi(world, phone, ssid, body.password)) };
});

phoneRoute('POST', '/wifi/leave', ({ world, phone }) => {
  reconnect(world, phone, () => leaveWifi(phone));
  return {};
});

phoneRoute('POST', '/wifi/enable', ({ world, phone, body }) => {
  reconnect(world, phone, () => {
    phone.wifiOn = body.on === true;
    if (!phone.wifiOn) leaveWifi(phone);
  });
  return {};
});

phoneRoute('POST', '/cellular', ({ world, phone, body }) => {
  reconnect(world, phone, () => {
    phone.documents.noCellular = body.on !== true;
  });
  return {};
});

phoneRoute('POST', '/connection', ({ world, phone }) => connectionOf(world, phone));
