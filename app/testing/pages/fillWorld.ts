import { poolsOf, readDocument, ssidsOf } from '../../../simulator/cloud/smartScene';
import { dottedMacOf } from '../../../simulator/cloudWorld';
import { GUEST_WLAN_ID } from '../../../simulator/site/make';
import { isSwitch, switchSettingsOf } from '../../../simulator/site/switches';
import type { Device, Lan, Network, World } from '../../../simulator/world';

const HOUR_MS = 3600000;
const NIGHT = Object.fromEntries(['mon', 'tue', 'wed', 'thu', 'fri'].map((day) => [day, [['22:00', '23:59']]]));

type Site = { world: World; network: Network; lan: Lan; devices: Device[]; main: Device };

/** Returns an address of the site by its last number. */
const addressAt = ({ lan }: Site, last: number) => lan.gateway.replace(/\d+$/, `${last}`);
const clientsAt = ({ world, lan }: Site) => world.clients.filter(({ lanId }) => lanId === lan.id);

/** Denies a client on all Wi-Fis and on each of them, and keeps another one offline at night. */
const limitClients = (site: Site) => {
  const { world, network, lan } = site;
  const [denied, limited] = clientsAt(site);
  const macList = [{ mac: denied?.mac, name: 'Till' }];
  const rule = { type: 'cycle', ruleName: 'night', target: 'REJECT', tmngtName: 'SELF_DEFINED', time: NIGHT };
  Object.assign(lan.documents, {
    wirelessMacFilter: { type: 'deny', macList },
    ssidMacFilter: { list: ssidsOf(world, network).map(({ wlanId }) => ({ wlanId, type: 'deny', macList })) },
    accessCtrl: { version: '1.0.0', configId: 0, list: [{ ...rule, mac: limited?.mac.toLowerCase() }] },
  });
};

const installFirmware = ({ world, network, devices, main }: Site) => {
  const now = world.clock.now();
  const outdated = devices.filter(({ recommended, software }) => recommended !== software);
  network.documents.upgradeJobs = [
    {
      ...{ jobUniqueId: 'upgrade-1', beginDate: now, startInterval: new Date(now).toISOString(), createTime: now },
      ...{ starts: now, ends: now + HOUR_MS, finishedTime: now + HOUR_MS },
      devices: [main, ...outdated].map((device) => ({ device, wanted: 'P9' })),
    },
  ];
};

/**
 * Gives a network what only those with a gateway have: limits, address ranges, printers, routes, posters, and a blocked
 * application.
 */
const fillGateway = (site: Site) => {
  const { world, network, lan, main } = site;
  const ipWith = (last: number) => addressAt(site, last);
  const guestSsid = ssidsOf(world, network).find(({ wlanId }) => Number(wlanId) === GUEST_WLAN_ID);
  const sn = main.serialNumber;
  const id = network.groupId * 10;
  const range = {
    id,
    sn,
    vlan: 1,
    netSegment: ipWith(1),
    type: 'DHCP',
    remark: 'Tills',
    startIp: ipWith(2),
    endIp: ipWith(99),
  };
  const rates = { mode: 'share', minAllDownRate: 8000, minAllUpRate: 4000, maxAllDownRate: 8000, maxAllUpRate: 4000 };
  Object.assign(network.documents, {
    vlanAcl: { rejectWanVlanIds: [], rejectLanVlanIds: [Number(guestSsid?.vlanId)] },
    flowPolicies: poolsOf(world, network).map(({ desc, gwDhcpIpStart, gwDhcpIpEnd }) => ({
      comment: desc,
      ipStart: gwDhcpIpStart,
      ipEnd: gwDhcpIpEnd,
      isEnable: true,
      ...rates,
    })),
    ipRanges: [range],
    tunnelTargets: [{ id: id + 1, name: 'Till', ip: ipWith(20), port: 443, agreement: 'https' }],
    printers: [{ id: id + 2, groupId: network.groupId, label: 'Front desk', model: 'PX 2010', manufacture: 'PINEBOX' }],
    policyRoutes: [{ sn, wanAlias: 'WAN', wanIp: '10.1.1.2', lanIp: ipWith(1), lanMask: lan.mask }],
    posters: [{ wlanId: guestSsid?.wlanId, confTemplate: 'simple' }],
    hasPosters: true,
  });
  const games = { policy: 'Games', comment: 'Games', applist: ['Blockfall'], tr_group: '' };
  const lines = [{ ifname: 'wan', downloadBand: '300', uploadBand: '100' }];
  Object.assign(main.documents, {
    appPolicies: [{ ...games, ip_slots: [`${ipWith(2)}-${ipWith(99)}`] }],
    flowctrl: { ...readDocument(world, main, 'flowctrl'), tcSwitch: 'on', list: lines },
  });
};

const fillSwitch = (device: Device) => {
  const state = switchSettingsOf(device);
  state.guard.enable = true;
  state.snooping = { enable: true, option82: false, ports: [0] };
  state.marks = { 3: { deviceType: 'IPC' } };
  if (device.productType === 'LOQ') return;
  const network = { ipaddr: '10.20.0.1', netmask: '255.255.255.0' };
  state.vlans = [1, 20];
  state.groups = { 1: [10, 12] };
  state.interfaces = [{ id: 1, iftype: 'svi', vlanid: 20, proto: 'static', ...network, ignore: '1' }];
  state.routes = [{ id: 2, target: '10.30.0.0', netmask: '255.255.255.0', gateway: '10.20.0.2', effective: '1' }];
};

const startVpn = ({ documents }: Device) => {
  documents.vpn = {
    ...{ vpdnEnalbe: true, forceIpsec: true, ipLocalPool: '192.168.2.2 192.168.2.254' },
    ...{ tunnelIntfAddr: '192.168.2.2 255.255.255.0', ipcpDns: '192.168.30.1', ikePrePassword: 'Clinic-Key' },
    ...{ ikePolicyEncryption: '3des', ikePolicyHash: 'md5', ikePolicyGroup: '1', ipsecIntfAlais: 'WAN0' },
  };
  documents.vpnUsers = [{ username: 'mia', pswPlaintext: 'Mia-2026' }];
};

/** Guards a child's device. */
const guardChild = (site: Site) => {
  const { network, main } = site;
  const child = clientsAt(site).at(-1);
  if (!child || network.documents.guards) return;
  const auditPolicy = { id: 1, urlFbtEnable: true, appFbtList: ['网络游戏'], urlFbtList: ['play.example.com'] };
  const guard = { sn: main.serialNumber, pause: 0, disconnect: 0, auditPolicy };
  network.documents.guards = [{ ...guard, mac: dottedMacOf(child.mac) }];
  network.documents.isQuickStarted = true;
  network.documents.healthy = { enable: true, tmngtName: 'SELF_DEFINED', tmngInfo: NIGHT };
};

const share = ({ world, network }: Site) => {
  const colleague = world.accounts.find(({ email }) => email === 'owner@example.com');
  const { tenantId, shares } = network;
  if (!colleague || shares.length || colleague.defaultTenantId === tenantId) return;
  shares.push({ accountId: colleague.id, privilege: 'READ', shareCode: 'K7M2P8', since: world.clock.now() });
};

/** Gives each network some of everything. Where there is nothing, a page may rightly say so. */
export const fillWorld = (world: World): void => {
  for (const network of world.networks) {
    const devices = world.devices.filter(({ networkId }) => networkId === network.lnid);
    const mainDevice = devices.find(({ productType }) => /^(VUX|GATEWAY|WIM)$/.test(productType));
    const lan = world.lans.find(({ id }) => id === mainDevice?.lanId);
    if (!mainDevice || !lan) continue;
    const site = { world, network, lan, devices, main: mainDevice };
    share(site);
    if (mainDevice.productType === 'WIM') guardChild(site);
    if (mainDevice.productType === 'GATEWAY') startVpn(mainDevice);
    if (mainDevice.productType === 'VUX') {
      limitClients(site);
      installFirmware(site);
      fillGateway(site);
    }
    for (const device of devices.filter(isSwitch)) fillSwitch(device);
  }
};
