/*
 * Simulates how a home router gets online: it checks a dial-up account, repeats another Wi-Fi or
 * pairs with new routers. Commands that take time return at once. They leave their state in the
 * device's documents or set a callback on the world's clock, and a later get command reports the
 * progress. Scanning, repeating and pairing search the same shared world, so changes to one LAN
 * show up for the others.
 */
import { devicesAt, isUp } from '../air';
import { Refusal } from '../routes';
import { addNetwork } from '../site/make';
import type { Device, Doc, Lan, SsidEntry, World } from '../world';
import { setPasswords, setWireless } from './config';
import { giveNetworkId } from './state';
import { type Call, command, systemCall } from './webApi';

// How home routers get online: by the provider's line, by another router's Wi-Fi, or in a mesh.

command('devSta.get', 'network_dial', ({ lan }) => ({ dial_type: lan.line?.dial ?? 'dhcp' }));

/** The account that the router learns from the old one at its LAN port: its document `oldRouter`. */
command('devSta.get', 'pppoe_learn', ({ device }) => {
  if (!device.documents.oldRouter) throw new Refusal(1, '未学习到账号');
  return device.documents.oldRouter;
});

/** Tells whether an account is right. For a line without one, only a password with "wrong" in it is not. */
const isRightAccount = ({ line }: Lan, { username, password }: Doc) =>
  line?.username ? line.username === username && line.password === password : !`${password ?? ''}`.includes('wrong');

const CHECK_MS = 4000;

command('devSta.set', 'pppoeCheck', ({ world, device, data }) => {
  // Only the account and the end time are stored; the verdict comes with the query. Another
  // request replaces this one and starts the wait again.
  device.documents.pppoeAsked = { ...data, ends: world.clock.now() + CHECK_MS };
  return { result: 'success' };
});
command('devSta.get', 'pppoeCheck', ({ world, lan, device }) => {
  // Without a request the end is infinitely far away, so the answer stays `checking`. After the
  // wait, the account is compared with the line as it is at the time of the query.
  const account: Doc = device.documents.pppoeAsked ?? { ends: Number.POSITIVE_INFINITY };
  if (account.ends > world.clock.now()) return { status: 'checking', result: '' };
  return { status: 'finish', result: isRightAccount(lan, account) ? 'success' : 'fail' };
});

// Links over the air.

const repeaterOf = ({ documents, relayMode }: Device) =>
  documents.repeater ?? { ssid: '', radio: relayMode === 'wirelessBridge' ? '5G' : '' };

command('devSta.get', 'repeater_status', ({ device }) => {
  const { radio, ssid } = repeaterOf(device);
  return { repeater: { radio, ssid } };
});

/** The Wi-Fis around a place, but not its own. */
const foreignWifisAt = (world: World, lan: Lan) => [
  ...world.strangers.map(({ ssid, password, level, bssid, frequency }) => ({
    ssid,
    password,
    level,
    bssid,
    bands: [frequency > 5000 ? '5G' : '2.4G'],
  })),
  ...world.lans
    .filter((otherLan) => otherLan !== lan && otherLan.id !== 'new')
    .flatMap((otherLan, i) => {
      // A LAN shows up with its first Wi-Fi alone, and not at all if it has none.
      const [firstSsid] = (otherLan.documents.wireless?.ssidList ?? []) as SsidEntry[];
      if (!firstSsid) return [];
      const bssid = `5E:20:00:00:00:${(10 + i).toString(16)}`;
      const { ssidName, password } = firstSsid;
      // Signals get weaker along the list: the third LAN has i = 2 and so -55 - 8 = -63. Skipped
      // LANs count in `i` too, so the levels of the others don't depend on them.
      return [{ ssid: `${ssidName}`, password: `${password}`, level: -55 - i * 4, bssid, bands: ['2.4G', '5G'] }];
    }),
];

command('devSta.get', 'repeater_scan', ({ world, lan, data }) => {
  // Anything but `5G`, even a missing radio, scans the 2.4G band.
  const isFive = data.radio === '5G';
  return {
    apList: foreignWifisAt(world, lan)
      .filter(({ bands }) => bands.includes(isFive ? '5G' : '2.4G'))
      .map(({ ssid, bssid, password, level }) => ({
        ssid,
        bssid,
        channel: isFive ? '36' : '6',
        extCh: '0',
        rssi: `${level}`,
        authMode: password ? 'WPA2PSK' : 'OPEN',
        encrypType: password ? 'AES' : 'NONE',
        ssidEncode: 'utf-8',
      })),
  };
});

/** With `remoteIp` the main device answers for another one. */
command('devSta.get', 'apcliInfo', ({ world, device: askedDevice, lan, params }) => {
  // If no device of the LAN has that address, the asked one answers for itself.
  const device = devicesAt(world, lan.id).find(({ ip }) => ip === params.remoteIp) ?? askedDevice;
  // A device with a parent counts as connected even without Internet. One without a parent needs
  // both a repeater SSID and Internet at its LAN.
  const { ssid, radio, rssi } = repeaterOf(device);
  return {
    connStatus: device.parentSn || (ssid && lan.internet) ? '1' : '0',
    ssid: ssid || '@Tolvar-link',
    band: radio === '24G' ? '2.4G' : '5G',
    rssi: `${rssi ?? -52}`,
    channf: '-95',
    chutil: `${device.radios[1]?.chutil ?? 10}`,
    rxrate: '780',
    txrate: '650',
    flowup: '182000',
    flowdown: '1460000',
    assoctime: `${Math.floor((world.clock.now() - device.startTime) / 1000)}`,
  };
});

const REGISTRATION_MS = 20000;

const registerItself = (world: World, lan: Lan, { lnid, networkName, parentGroupId }: Doc) => {
  // Both ids are compared as text, since one may be a number and the other a string.
  const tenant = world.tenants.find(({ ovraParentGroupId }) => `${ovraParentGroupId}` === `${parentGroupId}`);
  const isKnown = world.networks.some((network) => network.lnid === lnid);
  // This is checked when the time is up, not when the command came. A network already known by its
  // `lnid` is not added again, so repeating the command makes no duplicate.
  if (!tenant || isKnown || !lan.internet) return;
  addNetwork(world, [], { name: networkName, tenantId: tenant.id, lnid, createTime: world.clock.now() });
};

/** Connects a home router to another Wi-Fi and makes it a network, in one step. */
systemCall('wireless', 'setRepeater', ({ world, lan, device, params }) => {
  // The default for `host` lets a call without it end in the refusal below instead of a TypeError.
  const { lnid, networkName, parentGroupId, pwd, host = {} } = params;
  const { repeater, radio, wifi } = host;
  // Nothing has been changed up to here, so a refused call leaves the router as it was.
  if (!repeater?.ssid || !lnid || !wifi?.ssid) throw new Refusal(3, 'ssid or lnid is missing');
  device.documents.repeater = { ...repeater, radio };
  Object.assign(device, { relayMode: 'wirelessBridge', forwardMode: 'wirelessBridge' });
  // Strangers come first in the list, so one of them wins over a LAN with the same SSID.
  const upstream = foreignWifisAt(world, lan).find(({ ssid }) => ssid === repeater.ssid);
  // A wrong password or unknown SSID is not refused. The router is set up all the same, but its
  // LAN has no Internet and the later registration does nothing. A missing password counts as
  // empty, which fits an open Wi-Fi.
  lan.internet = !!upstream && upstream.password === `${repeater.ssidPwd ?? ''}`;

  // Both new Wi-Fis inherit the remaining settings of the first old one, so it must be read before
  // setWireless gets the new list.
  const [template] = lan.documents.wireless.ssidList as SsidEntry[];
  const makeSsid = (ssidName: string, band: string) => ({
    ...template,
    ...{ ssidName, wlanId: band, relatedRadio: band, password: wifi.key },
    encryptionMode: wifi.key ? 'wpa_wpa2-psk' : 'open',
  });
  setWireless(world, lan, {
    ...lan.documents.wireless,
    ssidList: [makeSsid(wifi.ssid, '1'), makeSsid(wifi.ssid5G, '2')],
  });
  // This has to precede setPasswords, which is given the device's `networkId` as it stands by
  // then.
  giveNetworkId(world, lan, device, { networkId: lnid, networkName, parentGroupId });
  if (pwd) setPasswords(world, lan, device.networkId, `${pwd}`);
  world.clock.after(REGISTRATION_MS, () => registerItself(world, lan, params));
});

// Mesh

const isMeshOn = ({ documents }: Device) => documents.mesh?.rlink_enable !== 'false';

/** Returns the home routers nearby that are in factory state. */
const newRoutersNear = ({ world, lan, device }: Call): Device[] =>
  world.devices.filter(
    (otherDevice) =>
      isMeshOn(device) &&
      otherDevice.lanId !== lan.id &&
      otherDevice.networkId === '0' &&
      /^(WIM|PEQ)$/.test(otherDevice.productType) &&
      isUp(world, otherDevice),
  );

/**
 * The node takes over the main device's network, group and password and moves to its LAN. With
 * `networkId` no longer `0`, it also disappears from newRoutersNear.
 */
const joinMesh = (world: World, lan: Lan, main: Device, node: Device) => {
  const { networkId, networkName, groupId, groupName, password } = main;
  Object.assign(node, { networkId, networkName, groupId, groupName, password }, { lanId: lan.id, role: 'slave' });
  Object.assign(node, { parentSn: main.serialNumber, relayMode: 'wirelessBridge', forwardMode: 'wirelessBridge' });
  node.ip = main.ip.replace(/\d+$/, `${20 + (Number(node.serialNumber.slice(-3)) % 200)}`);
  node.firstOnLineTime = world.clock.now();
  node.startTime = node.firstOnLineTime;
};

const PAIRING_MS = 12000;

/** Pairs with the chosen routers. Those with the document `meshFault` don't join. */
command('devSta.set', 'meshpair', (call) => {
  const { world, lan, device, data } = call;
  // `choicepair` may be a single MAC address or an array; flat() makes one list of either.
  const chosenMacs = [data.choicepair ?? []].flat().map((mac) => `${mac}`.toUpperCase());
  // The choice is fixed now, before the wait. If the main device has its mesh turned off, no
  // router is found and the call is refused.
  const chosenDevices = newRoutersNear(call).filter(({ mac }) => chosenMacs.includes(mac.toUpperCase()));
  if (!chosenDevices.length) throw new Refusal(3, 'nothing to pair with');
  const pairing: Doc = { pairstatus: 'pairing', list: [] };
  // The callback below changes this same object, so queries see the result without another write
  // to the documents.
  device.documents.pairing = pairing;
  world.clock.after(PAIRING_MS, () => {
    const joinedDevices = chosenDevices.filter(({ documents }) => !documents.meshFault);
    for (const otherDevice of joinedDevices) joinMesh(world, lan, device, otherDevice);
    // If one of two routers fails, the whole pairing reads `fail`, yet the other has joined and
    // stays. The list tells them apart.
    pairing.pairstatus = joinedDevices.length === chosenDevices.length ? 'success' : 'fail';
    pairing.list = chosenDevices.map((otherDevice) => ({
      sn: otherDevice.serialNumber,
      status: joinedDevices.includes(otherDevice) ? 'success' : 'fail',
    }));
  });
  return { result: 'success' };
});

command('devSta.get', 'meshpair', (call) => {
  // The mere presence of the key `pairstatus` asks for the progress, whatever its value. Without
  // it the command lists the routers that could be paired.
  if ('pairstatus' in call.data) return call.device.documents.pairing ?? { pairstatus: 'idle', list: [] };
  return {
    routelist: newRoutersNear(call).map(({ serialNumber, mac, productClass, hostName }) => ({
      ...{ sn: serialNumber, mac, deviceType: productClass, hostName },
      rssi: '-48',
    })),
  };
});
