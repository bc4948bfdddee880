import { isOnAir } from './hours';
import { frequencyOf, heardOnWalk, isWalking, keptOnWalk } from './walk';
import type { Air, Device, Doc, Lan, Phone, World } from './world';

const MAIN_DEVICE_ADDRESSES = ['192.168.110.1', '10.44.77.253'];
const JOINED_DEVICE_ADDRESSES = ['192.168.110.254', '10.44.77.254'];

const WITH_RADIO = /^(KIV|HUX|AP|ZOQ|WIM|PEQ|VUX|PYK)$/;

export const isUp = (world: World, device: Device) => device.status === 'ON' && device.awayUntil <= world.clock.now();

const places = new WeakMap<World, Map<string, Lan>>();

export const lanOf = (world: World, device: Device): Lan => {
  let known = places.get(world);
  if (!known?.has(device.lanId)) {
    known = new Map(world.lans.map((otherLan) => [otherLan.id, otherLan]));
    places.set(world, known);
  }
  const lan = known.get(device.lanId);
  if (!lan) throw new Error(`${device.serialNumber} hangs nowhere`);
  return lan;
};

export const devicesAt = (world: World, lanId: string) => world.devices.filter((device) => device.lanId === lanId);

const shifted = (mac: string, by: number) => {
  const last = (Number.parseInt(mac.slice(-2), 16) + by) & 255;
  return mac.slice(0, -2) + last.toString(16).padStart(2, '0').toUpperCase();
};

/** Every radio sends each Wi-Fi from an address of its own. */
export const bssidOf = ({ mac }: Device, ssid: Doc, radio: number) => {
  const first = (Number.parseInt(mac, 16) + 4 * (radio + Number(ssid.wlanId) * 2)) & 255;
  return first.toString(16).padStart(2, '0').toUpperCase() + mac.slice(2);
};

export const radiosOf = ({ relatedRadio }: Doc) => `${relatedRadio ?? '1,2'}`.split(',').map(Number);

/** The name of the Wi-Fi that a bridge always sends out. */
const bridgeSsid = ({ mac }: Device) => `@Tolvar-b${mac.replaceAll(':', '').slice(-4)}`;

/** Returns the Wi-Fis that the phone receives, strongest first. */
export const receivable = (world: World, phone: Phone): Air[] => {
  const air: Air[] = [];
  phone.near.forEach((lanId, distance) => {
    const lan = world.lans.find(({ id }) => id === lanId);
    if (!lan) return;
    const senders = devicesAt(world, lanId).filter(
      (device) => isUp(world, device) && WITH_RADIO.test(device.productType),
    );
    // A gateway without radios leaves the Wi-Fi to the access points behind it.
    const own = mainDeviceOf(world, lan)?.networkId;
    const points = senders.filter(({ radios, networkId, productType }) =>
      // Bridges of other networks may stand at the place, too.
      productType === 'PYK' ? networkId === own : radios.length || networkId === '0',
    );
    const strength = Math.max(-84, -42 - distance * 5);
    const ssids =
      lan.airBefore && lan.airBefore.until > world.clock.now()
        ? lan.airBefore.ssidList
        : lan.documents.wireless?.ssidList;
    for (const ssid of ssids ?? []) {
      if (!isOnAir(world, ssid) || ssid.ishidden === 'true') continue;
      const isPassed = isWalking(phone, senders);
      const heard = points.length ? points : senders;
      (isPassed ? heard : heard.slice(0, 2)).forEach((device, i) => {
        for (const radio of radiosOf(ssid)) {
          const still = { level: strength - i * 7 - (radio > 1 ? 4 : 0), frequency: frequencyOf(device, radio) };
          const reception = isPassed ? heardOnWalk(world, phone, device, radio) : still;
          if (!reception) continue;
          air.push({
            ssid: ssid.ssidName,
            bssid: bssidOf(device, ssid, radio),
            password: ssid.encryptionMode === 'open' ? '' : (ssid.password ?? ''),
            ...reception,
            lanId,
            deviceSn: device.serialNumber,
            alone: false,
          });
        }
      });
    }
    for (const device of senders) {
      if (device.productType === 'PYK') {
        air.push({
          ssid: bridgeSsid(device),
          bssid: shifted(device.mac, 1),
          password: '',
          level: strength - 2,
          frequency: 2437,
          lanId,
          deviceSn: device.serialNumber,
          alone: false,
        });
      }
      if (!device.setupSsid || device.networkId !== '0') continue;
      air.push({
        ssid: device.setupSsid,
        bssid: shifted(device.mac, 1),
        password: '',
        level: strength - 3,
        frequency: 2437,
        lanId,
        deviceSn: device.serialNumber,
        alone: true,
      });
    }
  });
  for (const stranger of world.strangers) air.push(stranger);
  return air.sort((a, b) => b.level - a.level);
};

/** Returns the phone's Wi-Fi, or null if it is on none, or if the Wi-Fi has gone or changed its password. */
export const joinedAir = (world: World, phone: Phone): Air | null => {
  if (!phone.wifiOn || !phone.ssid) return null;
  const isJoined = ({ ssid, password }: Air) => ssid === phone.ssid && password === (phone.known[ssid] ?? '');
  const own = receivable(world, phone).filter(isJoined);
  return (isWalking(phone) ? keptOnWalk(phone, own) : own[0]) ?? null;
};

type JoinResult = 'joined' | 'wrongPassword' | 'notFound' | 'wifiOff';

/** Joins a Wi-Fi. Without `password` the phone uses the one that it knows. */
export const joinWifi = (world: World, phone: Phone, ssid: string, password?: string): JoinResult => {
  if (!phone.wifiOn) return 'wifiOff';
  const air = receivable(world, phone).find((one) => one.ssid === ssid);
  if (!air) return 'notFound';
  const given = password || phone.known[ssid] || '';
  if (air.password && given !== air.password) return 'wrongPassword';
  phone.ssid = ssid;
  phone.known[ssid] = air.password;
  const lan = world.lans.find(({ id }) => id === air.lanId);
  phone.ip = (lan?.gateway ?? '192.168.1.1').replace(/\d+$/, '250');
  return 'joined';
};

export const leaveWifi = (phone: Phone) => {
  phone.ssid = '';
  phone.ip = '';
};

export const mainDeviceOf = (world: World, lan: Lan) =>
  world.devices.find(({ serialNumber }) => serialNumber === lan.mainSn) ?? null;

/** Returns the device that a phone reaches at a private address, or null if none answers. */
export const deviceAtAddress = (world: World, phone: Phone, address: string): Device | null => {
  const air = joinedAir(world, phone);
  const lan = air && world.lans.find(({ id }) => id === air.lanId);
  if (!air || !lan) return null;
  const sender = world.devices.find(({ serialNumber }) => serialNumber === air.deviceSn) ?? null;
  const device = air.alone
    ? [...MAIN_DEVICE_ADDRESSES, ...JOINED_DEVICE_ADDRESSES, sender?.ip].includes(address)
      ? sender
      : null
    : JOINED_DEVICE_ADDRESSES.includes(address)
      ? sender
      : (devicesAt(world, lan.id).find(({ ip }) => ip === address) ??
        (MAIN_DEVICE_ADDRESSES.includes(address) || address === lan.gateway ? mainDeviceOf(world, lan) : null));
  return device && isUp(world, device) ? device : null;
};

export const phoneWithId = (world: World, id: string): Phone => {
  const known = world.phones.get(id);
  if (known) return known;
  const near = world.lans.map((lan) => lan.id);
  const phone: Phone = {
    id,
    wifiOn: true,
    locationOn: true,
    locationPermission: 'granted',
    ssid: '',
    ip: '',
    mac: '7A:10:22:00:00:01',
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
