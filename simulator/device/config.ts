/*
 * Serves the settings that devices read and write through the web API, and carries the changes
 * over to the simulated place. A write can change radios, clients, addresses, passwords or the
 * Internet state besides the stored document. Settings of a whole place, such as its Wi-Fis and
 * groups, live in `lan.documents`; `setWireless` and `moveLan` keep clients and phones in step
 * with them. Makers such as those from `stampedDocument` supply the content that a document has
 * before its first write.
 */
import { devicesAt, joinedWifiOf, leaveWifi } from '../air';
import { decipher } from '../cipher';
import { applyMacFilters } from '../macFilter';
import { Refusal } from '../routes';
import { GUEST_WLAN_ID, makeWirelessDocument } from '../site/make';
import type { Device, Doc, Lan, SsidEntry, World } from '../world';
import { updateVlanPorts } from './gatewayPorts';
import { type Call, command, configDocument, configList, documentOf, systemCall } from './webApi';

/**
 * How long `setWireless` keeps the former list in `lan.airBefore`.
 */
const OLD_WIFI_MS = 5000;

const stampOf = (world: World) => {
  const stamp = Math.floor(world.clock.now() / 1000);
  return { configId: stamp, configTime: stamp, currentTime: stamp };
};

/**
 * Returns a maker, so the time stamps are taken when a document is made and not when the module
 * loads. The fields are cloned because the same defaults serve many calls, and an edit of one
 * document must not reach the next.
 */
const stampedDocument = (fields: Doc) => (call: Call) => ({
  version: '1.0.0',
  ...stampOf(call.world),
  ...structuredClone(fields),
});

/** Keeps clients on a Wi-Fi that gets another name. Disconnects them if it is deleted or switched off. */
const updateClients = (world: World, lan: Lan, before: SsidEntry[], after: SsidEntry[]) => {
  for (const client of world.clients) {
    // A client knows its Wi-Fi only by name, so the old list is needed to find the number behind
    // it.
    const oldSsid = client.lanId === lan.id && before.find(({ ssidName }) => ssidName === client.ssid);
    if (!oldSsid) continue;
    // The number stays the same when a Wi-Fi is renamed. If number 2 goes from "Shop" to "Store",
    // its clients move to "Store" and stay connected.
    const newSsid = after.find(({ wlanId }) => `${wlanId}` === `${oldSsid.wlanId}`);
    if (newSsid) client.ssid = newSsid.ssidName;
    // The online state is touched only if `enable` changed or the Wi-Fi is gone. Otherwise, a
    // client that was offline would come online with any edit of the list.
    if (newSsid?.enable !== oldSsid.enable) client.online = !!newSsid && newSsid.enable !== 'false';
  }
};

/**
 * A single access point at the place raises the limit from 8 to 16.
 */
const mostSsidsAt = (world: World, lan: Lan) =>
  devicesAt(world, lan.id).some(({ productType }) => productType === 'AP') ? 16 : 8;

/** Returns the number for a new Wi-Fi. That of the guests is the last one to be taken. */
export const freeNumberAt = (world: World, lan: Lan, takenNumbers: number[]): number => {
  // Takes the lowest free number, so with 1 and 3 in use it is 2, unless that is the guests'
  // number. The guests' number comes up only when no other is left, and with none left at all it
  // throws.
  const numbers = Array.from({ length: mostSsidsAt(world, lan) }, (_, index) => index + 1);
  const freeNumbers = numbers.filter((number) => !takenNumbers.includes(number));
  const number = freeNumbers.find((freeNumber) => freeNumber !== GUEST_WLAN_ID) ?? freeNumbers[0];
  if (!number) throw new Refusal(3, 'There are too many Wi-Fis');
  return number;
};

/** Refuses new Wi-Fis above the limit. Those that are there may stay. */
const demandRoom = (world: World, lan: Lan, before: SsidEntry[], after: SsidEntry[]) => {
  const most = mostSsidsAt(world, lan);
  // An entry is new if its number wasn't there before; a changed name or password doesn't make it
  // new.
  const newEntries = after.filter(({ wlanId }) => !before.some((entry) => `${entry.wlanId}` === `${wlanId}`));
  // Say the limit is 8 and 10 Wi-Fis are there. Editing them passes, and so does swapping one for
  // a new entry, as 10 is not above the larger of 8 and 10. An eleventh is refused.
  const isTooMany = newEntries.length > 0 && after.length > Math.max(most, before.length);
  // A new number above the limit is refused even if the count would fit.
  if (isTooMany || newEntries.some(({ wlanId }) => Number(wlanId) > most)) {
    throw new Refusal(3, 'There are too many Wi-Fis');
  }
};

/**
 * Replaces the Wi-Fis of a place, for the devices' web API and the cloud. Clients of a deleted Wi-Fi go offline. Throws
 * if a name is missing, a password is too short or there are too many. Phones still see the old ones for some seconds.
 */
export const setWireless = (world: World, lan: Lan, document: Doc) => {
  const after: SsidEntry[] = document.ssidList ?? [];
  // All checks, including `demandRoom` below, come before the first change, so a refused document
  // leaves the place as it was.
  for (const { ssidName, encryptionMode, password } of after) {
    if (!ssidName) throw new Refusal(3, 'ssidName is missing');
    // The length is checked only for a password that is present and not empty, and not at all for
    // open Wi-Fis.
    if (encryptionMode !== 'open' && password && `${password}`.length < 8) {
      throw new Refusal(3, 'the password needs at least 8 characters');
    }
  }
  // Only changes of these three fields start the period in which phones see the old list. Any
  // other setting takes effect without it.
  const visibleFieldsOf = (ssid: SsidEntry) => [ssid.ssidName, ssid.password, ssid.enable].join();
  const before: SsidEntry[] = lan.documents.wireless?.ssidList ?? [];
  demandRoom(world, lan, before, after);
  if (before.map(visibleFieldsOf).join() !== after.map(visibleFieldsOf).join()) {
    // The old list needs no clone because the document is replaced below and not edited.
    lan.airBefore = { ssidList: before, until: world.clock.now() + OLD_WIFI_MS };
  }
  updateClients(world, lan, before, after);
  // The clone cuts the tie to the caller's object, which may be the data of the request.
  lan.documents.wireless = structuredClone(document);
};

command('acConfig.get', 'wireless', ({ world, lan }) => {
  // Made on the first read. If a write comes first, `setWireless` starts from an empty list and
  // counts all entries as new.
  lan.documents.wireless ??= makeWirelessDocument(world, []);
  return structuredClone(lan.documents.wireless);
});
command('acConfig.set', 'wireless', ({ world, lan, data }) => {
  if (!Array.isArray(data.ssidList)) throw new Refusal(3, 'ssidList is missing');
  setWireless(world, lan, data);
  return { code: 0, result: 'success' };
});

/**
 * Returns a device's document "network" as it is before the first change: its Internet line, and its addresses in the
 * LAN.
 */
const makeNetworkDocument = ({ world, lan, device }: Call): Doc => {
  // The main router answers at the gateway address, other devices at their own. The range for
  // clients starts at the same address with its last number replaced by 2.
  const lanAddress = device.serialNumber === lan.mainSn ? lan.gateway : device.ip;
  return {
    ...stampOf(world),
    networkId: device.networkId,
    groupId: device.groupId,
    wanName: 'wan',
    wanNum: '1',
    lanNum: '1',
    wan: [{ proto: 'dhcp', ifname: 'wan' }],
    lan: [
      {
        vlanid: '1',
        ipaddr: lanAddress,
        netmask: lan.mask,
        ipstart: lanAddress.replace(/\d+$/, '2'),
        limit: '250',
        leasetime: '480',
        ignore: '0',
      },
    ],
  };
};

/** Gives the router a new address, and all devices one in the same range. Phones have to join the Wi-Fi again. */
export const moveLan = (world: World, lan: Lan, router: Device, address: string, mask = lan.mask) => {
  // An unchanged address ends it here, so phones keep their Wi-Fi when other network settings are
  // saved.
  if (address === lan.gateway) return;
  for (const phone of world.phones.values()) if (joinedWifiOf(world, phone)?.lanId === lan.id) leaveWifi(phone);
  const start = address.replace(/\d+$/, '');
  // Swaps all up to the last dot and keeps the last number: a client that ended in .23 ends in .23
  // in the new range.
  const movedIpOf = (ip: string) => ip.replace(/^.*\./, start);
  // The router takes the exact address, as its last number may change, too.
  for (const device of devicesAt(world, lan.id)) device.ip = device === router ? address : movedIpOf(device.ip);
  for (const client of world.clients) if (client.lanId === lan.id) client.ip = movedIpOf(client.ip);
  Object.assign(lan, { gateway: address, mask });
  // Command-line routers don't have this document.
  const range = router.documents.network?.lan?.[0];
  // `setQuickInfo` stores its document before it gets here, so the address already matches and the
  // sent start of the range is kept. Otherwise the stored document is brought up to date.
  if (range && range.ipaddr !== address)
    Object.assign(range, { ipaddr: address, netmask: mask, ipstart: movedIpOf(`${range.ipstart}`) });
};

const applyLanAddress = (world: World, lan: Lan, device: Device, document: Doc) => {
  const { ipaddr, netmask } = document.lan?.[0] ?? {};
  // Only the main router can move the LAN. Without a mask in the document, `moveLan` falls back to
  // the present one.
  if (ipaddr && device.serialNumber === lan.mainSn) moveLan(world, lan, device, `${ipaddr}`, netmask);
};

/** Tells whether a place has Internet. A line that requires an account or an address works once the router has it. */
const hasInternet = ({ line, ...lan }: Lan, { wan }: Doc) => {
  // A line with a fixed address works as soon as the first WAN entry is static; the address itself
  // isn't compared.
  if (line?.dial === 'static' && wan?.[0]) return wan[0].proto === 'static';
  // If the line needs no account, or the document has no WAN entry, the present state is kept.
  if (!line?.username || !wan?.[0]) return lan.internet;
  const { proto, username, password } = wan[0];
  // The type and both parts of the account must match. A right account under "dhcp" gives no
  // Internet.
  return proto === 'pppoe' && username === line.username && password === line.password;
};

const applyNetwork = (world: World, lan: Lan, device: Device, document: Doc) => {
  lan.internet = hasInternet(lan, document);
  applyLanAddress(world, lan, device, document);
};

configDocument('devConfig', 'network', makeNetworkDocument, ({ world, lan, device, data }, before) => {
  applyNetwork(world, lan, device, data);
  updateVlanPorts(device, before);
});

systemCall('common', 'setQuickInfo', ({ world, lan, device, params }) => {
  // The Wi-Fi comes first because it can be refused. The error then leaves the network settings
  // untouched.
  if (params.wireless) setWireless(world, lan, params.wireless);
  // With "nat" the access point routes its clients.
  if (device.productType === 'KIV' && params.wireless?.ssidList?.some((ssid: SsidEntry) => ssid.fowardType === 'nat'))
    device.forwardMode = 'ROUTER';
  if (params.network) {
    // Stored before it is applied, so that `moveLan` finds the new address in the document and
    // doesn't shift the range a second time.
    device.documents.network = structuredClone(params.network);
    applyNetwork(world, lan, device, params.network);
  }
});

command('acConfig.get', 'network_group', (call) => {
  const { lan, device, world } = call;
  // Made once per place, with the network of the device that is asked first. Later reads through
  // other devices get the same document.
  lan.documents.network_group ??= {
    version: '1.0.0',
    ...stampOf(world),
    networkId: device.networkId,
    networkName: device.networkName,
    parentGroupId: '',
    groupInfo: [{ isDefault: 'true', groupId: '0', groupName: 'default', deviceList: [{ devSN: lan.mainSn }] }],
  };
  return structuredClone(lan.documents.network_group);
});
command('acConfig.set', 'network_group', ({ lan, data }) => {
  if (!data.networkId || !Array.isArray(data.groupInfo)) throw new Refusal(3, 'networkId or groupInfo is missing');
  // Replaces the whole document, so groups that aren't sent are dropped.
  lan.documents.network_group = structuredClone(data);
  return { code: 0, result: 'success', networkId: data.networkId };
});

/** Sets the password of all devices of a network. A new one ends their sessions. */
export const setPasswords = (world: World, lan: Lan, networkId: string, password: string) => {
  for (const device of devicesAt(world, lan.id)) {
    // Gateways are left out, and a device that has the password already keeps its sessions.
    if (device.networkId !== networkId || device.productType === 'GATEWAY' || device.password === password) continue;
    device.password = password;
    device.sessions.clear();
  }
};

command('acConfig.set', 'kestro_password', ({ world, lan, device, data }) => {
  const sentPassword = `${data.password ?? ''}`;
  // Only "enc" is deciphered; any other type is taken as plain text. If deciphering gives nothing,
  // the empty string fails the length check below.
  const password = data.type === 'enc' ? (decipher(sentPassword, world.deviceKey) ?? '') : sentPassword;
  if (password.length < 5 || password.length > 64) return { result: 'fail' };
  // Reaches the whole network of the device at this place, unlike the bridges' command of this
  // name, which changes one device.
  setPasswords(world, lan, device.networkId, password);
  return { result: 'success' };
});

configDocument(
  'acConfig',
  'timezone',
  stampedDocument({ timezone: 'GMT+08:00', zonename: 'Asia/Shanghai', networkId: '0' }),
);
configDocument('acConfig', 'timeReboot', stampedDocument({ enable: '0', time: '0 3 * * 1', type: 'week' }));
configDocument('acConfig', 'wirelan', stampedDocument({ list: [] }));
/**
 * Both filter documents share this step, so a write to either one applies the filters of the place
 * again.
 */
const applyFilters = ({ world, lan }: Call) => applyMacFilters(world, lan);
configDocument('acConfig', 'wirelessMacFilter', stampedDocument({ type: 'deny', macList: [] }), applyFilters);
configDocument('acConfig', 'ssidMacFilter', stampedDocument({ list: [] }), applyFilters);
configDocument('acConfig', 'app_identify', stampedDocument({ signature: { version: '2' } }));
configDocument('acConfig', 'cwmp', stampedDocument({ CWMPEnable: 'true' }));
command('devSta.get', 'ssidMacFilter', ({ lan }) => ({ total: lan.documents.ssidMacFilter?.list?.length ?? 0 }));

configDocument('devConfig', 'cwmp', stampedDocument({ CWMPEnable: 'true' }));
/**
 * The rows have no channel, width or power. A read takes these from the radio itself through
 * `radioSettingsOf`.
 */
const makeRadioDocument = ({ world, device }: Call) => ({
  ...stampOf(world),
  radioList: device.radios.map(({ radioId }) => ({
    radioIndex: `${radioId}`,
    type: radioId === 1 ? '2.4G' : '5G',
    country: 'CN',
    enable: 'true',
    beacon_txpow: '100',
    assoc_rssi: '-95',
  })),
});
/** Returns a radio with its present settings, which the cloud may have changed, too. */
const radioSettingsOf = ({ device }: Call, { radioIndex }: Doc) => {
  const radio = device.radios.find(({ radioId }) => `${radioId}` === `${radioIndex}`);
  if (!radio) return undefined;
  // Only an explicit false is shown as "auto". A radio without the flag shows its channel number.
  const channel = radio.fixed === false ? 'auto' : `${radio.channel}`;
  const txpower = radio.freePower ? 'auto' : `${radio.power}`;
  return { radio, shown: { channel, bandWidth: `${radio.bandwidth}`, txpower } };
};
configDocument('devConfig', 'radio', makeRadioDocument, (call) => {
  for (const radioRow of (call.data.radioList ?? []) as Doc[]) {
    const { radio, shown } = radioSettingsOf(call, radioRow) ?? {};
    if (!radio) continue;
    // Compared with what a read would show, so sending a document back unchanged doesn't alter the
    // flag.
    if (radioRow.channel && radioRow.channel !== shown?.channel) radio.fixed = radioRow.channel !== 'auto';
    // "auto" is not a number, so the radio stays on its last channel and only the flag changes.
    // Power below works the same way.
    if (Number(radioRow.channel)) radio.channel = Number(radioRow.channel);
    if (Number(radioRow.bandWidth)) radio.bandwidth = Number(radioRow.bandWidth);
    if (radioRow.txpower) radio.freePower = radioRow.txpower === 'auto';
    if (Number(radioRow.txpower)) radio.power = Number(radioRow.txpower);
  }
});
command('devConfig.get', 'radio', (call) => {
  const document = structuredClone(documentOf(call, makeRadioDocument));
  // Puts the present values over those stored in the clone. A row whose radio doesn't exist stays
  // as it is, since assigning undefined adds nothing.
  for (const radioRow of document.radioList as Doc[]) Object.assign(radioRow, radioSettingsOf(call, radioRow)?.shown);
  return document;
});
// The name ends with the last four characters of the MAC address without colons, so one that ends
// in 3C:4D gives "3C4D".
configDocument('devConfig', 'pyk_wireless', ({ world, device }) => ({
  ...stampOf(world),
  ssidList: [
    {
      wlanId: '1',
      relatedRadio: '2',
      mode: device.role === 'cpe' ? 'sta' : 'ap',
      ssidName: `@Tolvar-pyk-${device.mac.replaceAll(':', '').slice(-4)}`,
      encryptionMode: 'wpa_wpa2-psk',
      password: '',
      enable: 'true',
    },
  ],
}));

/** Renames the devices that the command names by serial number, or the device itself. */
const renameDevices = (call: Call, name: string) => {
  // Accepts one serial number, a list or none: "A1" becomes ["A1"], and a missing value becomes an
  // empty list, which means the device itself.
  const serialNumbers = [call.data.sn ?? []].flat();
  for (const device of devicesAt(call.world, call.lan.id)) {
    if (serialNumbers.length ? serialNumbers.includes(device.serialNumber) : device === call.device)
      device.hostName = name;
  }
};
command('devConfig.get', 'hostName', ({ device }) => ({ name: device.hostName, sn: device.serialNumber }));
command('devConfig.set', 'hostName', (call) => {
  // Callers may send the name under either key; `name` wins if both are there.
  const name = call.data.name ?? call.data.hostName;
  if (!name) throw new Refusal(3, 'name is missing');
  renameDevices(call, `${name}`);
  return { code: 0, result: 'success' };
});

/**
 * One maker serves the settings command and the status command below, so both start from the same
 * defaults.
 */
const flowControl = stampedDocument({
  tcSwitch: 'off',
  p2pSwtich: 'off',
  list: [{ ifname: 'br-wan', downloadBand: '500', uploadBand: '100' }],
});
configDocument('devConfig', 'flowctrl', flowControl);
command('devSta.get', 'flowctrl', (call) => structuredClone(documentOf(call, flowControl)));
const customFlowControl = stampedDocument({ enable: '0', list: [] });
configDocument('devConfig', 'flowctrl_udp', customFlowControl);
command('devSta.get', 'flowctrl_udp', (call) => structuredClone(documentOf(call, customFlowControl)));

const balancing = stampedDocument({
  enable: '0',
  mode: 'weight',
  policy: 'session',
  intf_cnt: 1,
  weight_list: [{ ifname: 'wan', w: 1 }],
});
configDocument('devConfig', 'mllb', balancing);
command('devSta.get', 'mllb', (call) => structuredClone(documentOf(call, balancing)));

const routeDatabase = stampedDocument({ enable: '0', isp_list: [{ isp: '自动' }] });
command('devSta.get', 'route_db', (call) => structuredClone(documentOf(call, routeDatabase)));
command('devConfig.set', 'route_db', (call) => {
  const { func: _func, ...settings } = call.data;
  // Lays the sent fields over the present document instead of replacing it: sending only `enable`
  // keeps `isp_list`. A list that is sent replaces the old one as a whole.
  call.device.documents.route_db = { ...documentOf(call, routeDatabase), ...settings };
  return { code: 0, result: 'success' };
});

configDocument('devConfig', 'mesh', () => ({ rlink_enable: 'true' }));

configList('access_ctrl', 'list', 'name');
configList('policy_route', 'list', 'name');
