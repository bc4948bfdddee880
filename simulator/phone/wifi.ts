/*
 * Simulates the phone's Wi-Fi and cellular state and answers an application's requests to read or
 * change it. Routes that change the connection do so inside one wrapper, which compares the state
 * before and after, updates the site's client list and sends a `connection` event if something
 * differs. Routes that only read derive their answers from the joined Wi-Fi and the world's clock.
 */
import { joinedWifiOf, joinWifi, leaveWifi, receivedWifisOf } from '../air';
import { phoneRoute } from '../routes';
import type { Client, Phone, ReceivedWifi, World } from '../world';
import { happen } from './happenings';

/**
 * Wi-Fi takes precedence, so `noCellular` matters only while the phone has joined no network.
 */
export const connectionOf = (world: World, phone: Phone) => {
  const isOnWifi = joinedWifiOf(world, phone) !== null;
  const type = isOnWifi ? 'wifi' : phone.documents.noCellular ? 'none' : 'cellular';
  return { type, isConnected: type !== 'none', isConnectionExpensive: type === 'cellular' };
};

/**
 * Lists a phone among the clients of the place whose Wi-Fi it is on, and as offline once it has left. Does so only at new
 * places: elsewhere, the clients that the site has made stand for all phones.
 */
const updateClientOf = (world: World, phone: Phone) => {
  const knownClient = world.clients.find(({ mac }) => mac === phone.mac);
  // Marked offline before any early return, so a phone that has left, or moved to a place with its
  // own clients, doesn't stay online in the old one.
  if (knownClient) knownClient.online = false;
  const wifi = joinedWifiOf(world, phone);
  const phoneMacs = new Set([...world.phones.values()].map(({ mac }) => mac));
  const clientsThere = world.clients.filter(({ lanId }) => lanId === wifi?.lanId);
  // Phones that have left stay in the list, so a place that only phones have filled still counts
  // as new.
  const isNewPlace = !clientsThere.length || clientsThere.some(({ mac }) => phoneMacs.has(mac));
  if (!wifi?.lanId || !isNewPlace) return;
  const client: Client = {
    mac: phone.mac,
    ip: phone.ip,
    name: `Phone ${phone.mac.slice(-2)}`,
    vendor: 'Velwick',
    kind: 'phone',
    lanId: wifi.lanId,
    parentSn: wifi.deviceSn,
    parentPort: '',
    ssid: wifi.ssid,
    band: wifi.frequency > 5000 ? '5G' : '2.4G',
    rssi: wifi.level,
    online: true,
    since: world.clock.now(),
    upRate: 90000,
    downRate: 1400000,
    upBytes: 0,
    downBytes: 0,
  };
  // Overwriting the entry keeps one client per MAC address; it also restarts `since` and the byte
  // counters.
  if (knownClient) Object.assign(knownClient, client);
  else world.clients.push(client);
};

/** Runs `change`. If the phone's connection differs afterwards, the application hears of it. */
const reportConnection = <T>(world: World, phone: Phone, change: () => T): T => {
  // Taken as text because `change` may alter the phone in place. The SSID is included so that a
  // move between two Wi-Fis, where the type stays `wifi`, is reported too.
  const before = JSON.stringify([connectionOf(world, phone), phone.ssid]);
  const result = change();
  updateClientOf(world, phone);
  const after = connectionOf(world, phone);
  if (JSON.stringify([after, phone.ssid]) !== before) happen(world, phone, 'connection', after);
  return result;
};

/** A small variation of the signal over time, the same in every run. */
const variationOf = (world: World, seed: string) => Math.round(3 * Math.sin(world.clock.now() / 2100 + seed.length));

/**
 * Grows linearly with the level, from a tenth of the best rate up to all of it at -45. For
 * example, level -60 above 5000 MHz gives 866 × 30 / 45, rounded to 577.
 */
export const linkSpeedOf = ({ frequency, level }: ReceivedWifi) => {
  const best = frequency > 5000 ? 866 : 144;
  return Math.round(best * Math.min(1, Math.max(0.1, (level + 90) / 45)));
};

const scanRowOf = (world: World, wifi: ReceivedWifi) => ({
  SSID: wifi.ssid,
  BSSID: wifi.bssid,
  level: wifi.level + variationOf(world, wifi.bssid + wifi.ssid),
  frequency: wifi.frequency,
  capabilities: wifi.password ? '[WPA2-PSK-CCMP][ESS]' : '[ESS]',
});

// Without a joined Wi-Fi, the texts are empty, the level is -127 and the speed 0. If the network
// has no gateway on record, the phone's own address with 1 as its last number stands in.
phoneRoute('POST', '/wifi', ({ world, phone }) => {
  const wifi = joinedWifiOf(world, phone);
  const lan = world.lans.find(({ id }) => id === wifi?.lanId);
  return {
    enabled: phone.wifiOn,
    ssid: wifi?.ssid ?? '',
    bssid: wifi?.bssid ?? '',
    ip: wifi ? phone.ip : '',
    gateway: wifi ? (lan?.gateway ?? phone.ip.replace(/\d+$/, '1')) : '',
    level: wifi ? wifi.level + variationOf(world, wifi.ssid) : -127,
    frequency: wifi?.frequency ?? 0,
    linkSpeed: wifi ? linkSpeedOf(wifi) : 0,
    locationMode: phone.locationOn ? 3 : 0,
    mayReadSsid: phone.locationOn && phone.locationPermission !== 'denied',
    mac: phone.mac,
  };
});

phoneRoute('POST', '/wifi/scan', ({ world, phone }) =>
  phone.wifiOn ? receivedWifisOf(world, phone).map((wifi) => scanRowOf(world, wifi)) : [],
);

phoneRoute('POST', '/wifi/join', ({ world, phone, body }) => ({
  result: reportConnection(world, phone, () => joinWifi(world, phone, `${body.ssid}`, body.password)),
}));

/** What the user does when an application wants to join a Wi-Fi: "agrees", "agrees later" or "refuses". */
phoneRoute('POST', '/wifi/user', ({ phone, body }) => {
  // A request without `does` keeps the present choice, so it can be used to read it.
  phone.documents.wifiUser = body.does ?? phone.documents.wifiUser ?? 'agrees';
  return { does: phone.documents.wifiUser };
});

/** Joins a Wi-Fi for an application. The phone asks its user first. */
phoneRoute('POST', '/wifi/ask', async ({ world, phone, body }) => {
  const ssid = `${body.ssid}`;
  // A network out of range is answered at once, before the user is asked.
  if (!phone.wifiOn || !receivedWifisOf(world, phone).some((wifi) => wifi.ssid === ssid)) return { result: 'notFound' };
  await world.clock.wait(phone.documents.wifiUser === 'agrees later' ? 20000 : 200);
  // Read again after the wait, so a choice changed to "refuses" in the meantime still counts.
  if (phone.documents.wifiUser === 'refuses') return { result: 'refused' };
  return { result: reportConnection(world, phone, () => joinWifi(world, phone, ssid, body.password)) };
});

phoneRoute('POST', '/wifi/leave', ({ world, phone }) => {
  reportConnection(world, phone, () => leaveWifi(phone));
  return {};
});

phoneRoute('POST', '/wifi/enable', ({ world, phone, body }) => {
  reportConnection(world, phone, () => {
    // Anything but `true` switches Wi-Fi off, which also has to end the joined connection.
    phone.wifiOn = body.on === true;
    if (!phone.wifiOn) leaveWifi(phone);
  });
  return {};
});

phoneRoute('POST', '/cellular', ({ world, phone, body }) => {
  reportConnection(world, phone, () => {
    // While the phone is on Wi-Fi, this changes nothing in the connection, so no event follows.
    phone.documents.noCellular = body.on !== true;
  });
  return {};
});

phoneRoute('POST', '/connection', ({ world, phone }) => connectionOf(world, phone));
