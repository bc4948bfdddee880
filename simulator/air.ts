import { isOnAir } from './hours';
import { makeMac } from './site/make';
import { chooseWifiOnWalk, frequencyOf, isWalking, receptionOnWalk } from './walk';
import type { Device, Doc, Lan, Phone, ReceivedWifi, SsidEntry, World } from './world';

const MAIN_DEVICE_ADDRESSES = ['192.168.110.1', '10.44.77.253'];
const JOINED_DEVICE_ADDRESSES = ['192.168.110.254', '10.44.77.254'];

/** How much weaker the phone receives the next device, and a device's 5 GHz radio, in dB. */
const NEXT_DEVICE_LOSS = 7;
const HIGHER_BAND_LOSS = 4;

const WITH_RADIO = /^(KIV|HUX|AP|ZOQ|WIM|PEQ|VUX|PYK)$/;

/** Tells whether a device is on and not just restarting. */
export const isUp = (world: World, device: Device) => device.status === 'ON' && device.awayUntil <= world.clock.now();

const lansByWorld = new WeakMap<World, Map<string, Lan>>();

/** Returns the place (the LAN) where a device is connected. */
export const lanOf = (world: World, device: Device): Lan => {
  let lansById = lansByWorld.get(world);
  if (!lansById?.has(device.lanId)) {
    lansById = new Map(world.lans.map((otherLan) => [otherLan.id, otherLan]));
    lansByWorld.set(world, lansById);
  }
  const lan = lansById.get(device.lanId);
  if (!lan) throw new Error(`${device.serialNumber} hangs nowhere`);
  return lan;
};

export const devicesAt = (world: World, lanId: string) => world.devices.filter((device) => device.lanId === lanId);

const shiftMac = (mac: string, by: number) => {
  const lastByte = (Number.parseInt(mac.slice(-2), 16) + by) & 255;
  return mac.slice(0, -2) + lastByte.toString(16).padStart(2, '0').toUpperCase();
};

/** Every radio sends each Wi-Fi from an address of its own. */
export const bssidOf = ({ mac }: Device, ssid: Doc, radio: number) => {
  const firstByte = (Number.parseInt(mac, 16) + 4 * (radio + Number(ssid.wlanId) * 2)) & 255;
  return firstByte.toString(16).padStart(2, '0').toUpperCase() + mac.slice(2);
};

export const radiosOf = ({ relatedRadio }: Doc) => `${relatedRadio ?? '1,2'}`.split(',').map(Number);

/** The name of the Wi-Fi that a bridge always sends out. */
const bridgeSsidOf = ({ mac }: Device) => `@Tolvar-b${mac.replaceAll(':', '').slice(-4)}`;

export const mainDeviceOf = (world: World, lan: Lan) =>
  world.devices.find(({ serialNumber }) => serialNumber === lan.mainSn) ?? null;

/**
 * Returns the Wi-Fis that a place sends out and doesn't hide. For a moment after a change these are still the former
 * ones.
 */
const visibleSsidsAt = (world: World, lan: Lan): SsidEntry[] => {
  const hasJustChanged = lan.airBefore && lan.airBefore.until > world.clock.now();
  const ssids: SsidEntry[] = (hasJustChanged ? lan.airBefore?.ssidList : lan.documents.wireless?.ssidList) ?? [];
  return ssids.filter((ssid) => isOnAir(world, ssid) && ssid.ishidden !== 'true');
};

/** Returns those of the devices with a radio that send out the Wi-Fis of the place: all if there is no access point. */
const accessPointsAmong = (world: World, lan: Lan, senders: Device[]): Device[] => {
  const ownNetworkId = mainDeviceOf(world, lan)?.networkId;
  const accessPoints = senders.filter(({ radios, networkId, productType }) => {
    // Bridges of other networks may stand at the place, too.
    if (productType === 'PYK') return networkId === ownNetworkId;
    // A gateway without radios leaves the Wi-Fi to the access points behind it.
    return radios.length || networkId === '0';
  });
  return accessPoints.length ? accessPoints : senders;
};

/**
 * Returns the Wi-Fis of a place as the phone receives them from the devices there (`senders`). `strength` is the signal
 * of the nearest access point, in dBm. If the phone is carried past the devices, their signals rise and fall instead.
 */
const wifisFrom = (world: World, phone: Phone, lan: Lan, senders: Device[], strength: number): ReceivedWifi[] => {
  const isPassed = isWalking(phone, senders);
  const accessPoints = accessPointsAmong(world, lan, senders);
  // A phone that stands still receives the two nearest ones.
  const heardDevices = isPassed ? accessPoints : accessPoints.slice(0, 2);
  const wifis: ReceivedWifi[] = [];
  for (const ssid of visibleSsidsAt(world, lan)) {
    for (const [index, device] of heardDevices.entries()) {
      for (const radio of radiosOf(ssid)) {
        const levelAtRest = strength - index * NEXT_DEVICE_LOSS - (radio > 1 ? HIGHER_BAND_LOSS : 0);
        const reception = isPassed
          ? receptionOnWalk(world, phone, device, radio)
          : { level: levelAtRest, frequency: frequencyOf(device, radio) };
        if (!reception) continue;
        wifis.push({
          ssid: ssid.ssidName,
          bssid: bssidOf(device, ssid, radio),
          password: ssid.encryptionMode === 'open' ? '' : (ssid.password ?? ''),
          ...reception,
          lanId: lan.id,
          deviceSn: device.serialNumber,
          alone: false,
        });
      }
    }
  }
  return wifis;
};

/**
 * Returns the open Wi-Fis by which single devices are set up: wireless bridges always have one, others in factory
 * state.
 */
const setupWifisFrom = (senders: Device[], strength: number): ReceivedWifi[] => {
  const wifis: ReceivedWifi[] = [];
  const add = ({ mac, lanId, serialNumber }: Device, ssid: string, level: number, alone: boolean) =>
    wifis.push({
      ssid,
      bssid: shiftMac(mac, 1),
      password: '',
      level,
      frequency: 2437,
      lanId,
      deviceSn: serialNumber,
      alone,
    });
  for (const device of senders) {
    if (device.productType === 'PYK') add(device, bridgeSsidOf(device), strength - 2, false);
    if (device.setupSsid && device.networkId === '0') add(device, device.setupSsid, strength - 3, true);
  }
  return wifis;
};

/** Returns the Wi-Fis that the phone receives, strongest first: those of the places near it, and those of strangers. */
export const receivedWifisOf = (world: World, phone: Phone): ReceivedWifi[] => {
  const wifis: ReceivedWifi[] = [];
  for (const [distance, lanId] of phone.near.entries()) {
    const lan = world.lans.find(({ id }) => id === lanId);
    if (!lan) continue;
    const senders = devicesAt(world, lanId).filter(
      (device) => isUp(world, device) && WITH_RADIO.test(device.productType),
    );
    const strength = Math.max(-84, -42 - distance * 5);
    wifis.push(...wifisFrom(world, phone, lan, senders, strength), ...setupWifisFrom(senders, strength));
  }
  return [...wifis, ...world.strangers].sort((a, b) => b.level - a.level);
};

/** Tells whether a place's MAC filters keep the phone off its Wi-Fis. */
const isKeptOut = (world: World, { mac }: Phone, lanId: string) =>
  !!world.lans.find(({ id }) => id === lanId)?.documents.keptOut?.includes(mac);

/**
 * Returns the phone's Wi-Fi, or null if it is on none, or if the Wi-Fi has gone, has changed its password or refuses the
 * phone.
 */
export const joinedWifiOf = (world: World, phone: Phone): ReceivedWifi | null => {
  if (!phone.wifiOn || !phone.ssid) return null;
  const isJoined = ({ ssid, password, lanId }: ReceivedWifi) =>
    ssid === phone.ssid && password === (phone.known[ssid] ?? '') && !isKeptOut(world, phone, lanId);
  const joinedWifis = receivedWifisOf(world, phone).filter(isJoined);
  return (isWalking(phone) ? chooseWifiOnWalk(phone, joinedWifis) : joinedWifis[0]) ?? null;
};

/** Returns the last number of a phone's addresses. The first phone has 250. */
const hostNumberOf = ({ mac }: Phone) => 251 - (Number.parseInt(mac.slice(-2), 16) % 50);

type JoinResult = 'joined' | 'wrongPassword' | 'notFound' | 'wifiOff';

/** Joins a Wi-Fi. Without `password` the phone uses the one that it knows. */
export const joinWifi = (world: World, phone: Phone, ssid: string, password?: string): JoinResult => {
  if (!phone.wifiOn) return 'wifiOff';
  const wifi = receivedWifisOf(world, phone).find((receivedWifi) => receivedWifi.ssid === ssid);
  if (!wifi) return 'notFound';
  const usedPassword = password || phone.known[ssid] || '';
  if (wifi.password && usedPassword !== wifi.password) return 'wrongPassword';
  phone.ssid = ssid;
  phone.known[ssid] = wifi.password;
  const lan = world.lans.find(({ id }) => id === wifi.lanId);
  phone.ip = (lan?.gateway ?? '192.168.1.1').replace(/\d+$/, `${hostNumberOf(phone)}`);
  return 'joined';
};

export const leaveWifi = (phone: Phone) => {
  phone.ssid = '';
  phone.ip = '';
};

/**
 * Returns the device that has an address on a Wi-Fi. Some addresses always mean the main device, or the one that sends
 * the Wi-Fi.
 */
const deviceOnWifi = (world: World, wifi: ReceivedWifi, lan: Lan, address: string): Device | null => {
  const sender = world.devices.find(({ serialNumber }) => serialNumber === wifi.deviceSn) ?? null;
  if (JOINED_DEVICE_ADDRESSES.includes(address)) return sender;
  const isMainAddress = MAIN_DEVICE_ADDRESSES.includes(address);
  if (wifi.alone) return isMainAddress || address === sender?.ip ? sender : null;
  const device = devicesAt(world, lan.id).find(({ ip }) => ip === address);
  if (device) return device;
  return isMainAddress || address === lan.gateway ? mainDeviceOf(world, lan) : null;
};

/** Returns the device that a phone reaches at a private address, or null if none answers. */
export const deviceAtAddress = (world: World, phone: Phone, address: string): Device | null => {
  const wifi = joinedWifiOf(world, phone);
  const lan = wifi && world.lans.find(({ id }) => id === wifi.lanId);
  if (!wifi || !lan) return null;
  const device = deviceOnWifi(world, wifi, lan, address);
  return device && isUp(world, device) ? device : null;
};

/** Returns the simulated phone with this id. Creates it at its first request, in the state `world.newPhone`. */
export const phoneWithId = (world: World, id: string): Phone => {
  const knownPhone = world.phones.get(id);
  if (knownPhone) return knownPhone;
  const near = world.lans.map((lan) => lan.id);
  const phone: Phone = {
    id,
    wifiOn: true,
    locationOn: true,
    locationPermission: 'granted',
    ssid: '',
    ip: '',
    mac: makeMac('7A:10:22', world.phones.size + 1),
    near,
    known: {},
    latitude: 31.2304,
    longitude: 121.4737,
    clipboard: '',
    camera: '',
    documents: {},
    ...structuredClone(world.newPhone),
  };
  world.phones.set(id, phone);
  return phone;
};
