import { randomBytes } from 'node:crypto';
import { lanOf } from '../air';
import { decipher } from '../cipher';
import { Answer, devicePages, type SimulatedDeviceRequest } from '../routes';
import type { Device, Doc, Lan, World } from '../world';
import { moveLan } from './config';
import { restart } from './life';
import { trafficNow, wanAddress } from './state';

/** The web pages of command-line routers. They take a method, which may be a command line. */
const page = devicePages((device) => device.productType === 'GATEWAY', 20099);

const ok = (data?: unknown): Doc => ({ code: 0, msg: '', ...(data === undefined ? {} : { data }) });
const no = (code: number, msg: string): Doc => ({ code, msg });

const LAN_PORT = 'GigabitEthernet 0/0';
const WAN_PORT = 'GigabitEthernet 0/4';

/** Returns the interfaces with the fields of the router's own list. */
export const interfacesOf = (lan: Lan, device: Device): { wan: Doc[]; lan: Doc[] } => {
  device.documents.interfaces ??= {
    wan: [
      {
        name: WAN_PORT,
        type: 'dhcp',
        ip: wanAddress(device, lan),
        mask: '255.255.255.0',
        nexthop: '198.51.100.1',
        relate: '',
      },
    ],
    lan: [{ name: LAN_PORT, ip: device.ip, mask: lan.mask, lineStatus: true }],
  };
  return device.documents.interfaces;
};

/** Returns the ports with their place on the panel: the LAN ports from 0, then the WAN port. */
export const panelOf = (device: Device) =>
  device.ports.map((port) => ({
    ...port,
    role: port.name.startsWith('WAN') ? 'WAN' : 'LAN',
    place: port.name.startsWith('WAN') ? device.ports.length - 1 : Number(port.name.replace(/\D/g, '')),
  }));

const poeOf = (device: Device) => {
  const ports = panelOf(device).filter(({ poe }) => poe);
  const used = ports.reduce((sum, { power }) => sum + power, 0);
  return {
    data: [
      {
        port_info: ports.map(({ place, power }) => ({
          port_num: place,
          control: 'auto',
          power: `${power.toFixed(1)}W`,
        })),
        total_power: '54.0W',
        total_consumption_power: `${used.toFixed(1)}W`,
        total_remain_power: `${(54 - used).toFixed(1)}W`,
      },
    ],
  };
};

const ratesOf = (world: World, lan: Lan) => {
  const { up, down } = trafficNow(world, lan);
  const row = (realIntf: string) => ({
    realIntf,
    passInputRate: `${(down / 1e6).toFixed(1)}Mbps`,
    passOutputRate: `${(up / 1e6).toFixed(1)}Mbps`,
  });
  return { data: { table: [row('global'), row(WAN_PORT)] } };
};

const block = (ip: string) => ip.split('.').slice(0, 3).join('.');

type Screen = { world: World; device: Device; lan: Lan };

/** What command lines print. A line must match exactly. */
const prints: [RegExp, (screen: Screen) => unknown][] = [
  [
    /^show eth-info json$/,
    ({ device }) => ({
      data: {
        // The last LAN port can be a second WAN port.
        listUp: panelOf(device).map(({ role, place }, _, { length }) => ({
          name: `GigabitEthernet 0/${place}`,
          des: role === 'WAN' ? 'WAN0' : place === length - 2 ? `LAN${place}/WAN1` : `LAN${place}`,
        })),
      },
    }),
  ],
  [/^show hostname$/, ({ device }) => device.hostName],
  [/^show web quick-set$/, ({ device }) => `quick-set : ${device.networkId === '0' ? 0 : 1}`],
  [/^show hosts \| include static$/, ({ device }) => (device.documents.dns ? `${device.documents.dns} static` : '')],
  [
    /^show cwmp status \| include {2}Last success session time $/,
    ({ lan, world }) =>
      `Last success session time : ${lan.internet ? new Date(world.clock.now() - 60000).toISOString() : ''}`,
  ],
  [/^show cwmp configuration \| include ACS URL$/, () => 'ACS URL : http://cloud.example/rcn/acs'],
  [
    /^show cwmp configuration \| include inform interval $/,
    ({ device }) => `inform interval : ${device.documents.informInterval ?? 180}s`,
  ],
  [
    /^show dhcp client interface-status$/,
    ({ device, lan }) => {
      const { wan, lan: inside } = interfacesOf(lan, device);
      return {
        data: {
          list: wan.map((line) => {
            const hit = inside.find(({ ip }) => block(`${ip}`) === block(`${line.ip}`));
            return {
              'intf-name': line.name,
              'handle-result': hit ? 2 : 0,
              address: line.ip,
              mask: line.mask,
              'conflict-interface': hit?.name ?? '',
            };
          }),
        },
      };
    },
  ],
  [
    /^show {2}Interface \S.* \| include LAN$/,
    ({ device }) =>
      panelOf(device)
        .filter(({ role }) => role === 'LAN')
        .map(({ place, up, speed }) => `LAN${place}: ${up ? `Speed ${speed}M, Full duplex` : 'Down'}`)
        .join('\n'),
  ],
  [/^show poe json_detail$/, ({ device }) => poeOf(device)],
  [/^show web-api flowrate all$/, ({ world, lan }) => ratesOf(world, lan)],
];

/** Returns what a command line prints, or undefined if the router doesn't know it. */
export const routerPrints = (world: World, device: Device, line: string): unknown => {
  const found = prints.find(([pattern]) => pattern.test(line));
  return found?.[1]({ world, device, lan: lanOf(world, device) });
};

const asText = (printed: unknown) =>
  printed === undefined ? '' : typeof printed === 'string' ? printed : JSON.stringify(printed);

const logIn = ({ world, device, body }: SimulatedDeviceRequest) => {
  const password = body.encry ? decipher(`${body.password}`, world.deviceKey) : body.password;
  if (body.admin !== 'admin' || password !== device.password) return no(3, 'wrong password');
  const sid = randomBytes(12).toString('hex');
  const now = world.clock.now();
  device.sessions.set(sid, { sid, since: now, lastUsed: now });
  return ok({ auth: sid });
};

const setInterfaces = ({ world, device, body }: SimulatedDeviceRequest, lan: Lan) => {
  const { wan, lan: inside } = interfacesOf(lan, device);
  for (const item of (body.intfArr ?? []) as Doc[]) {
    if (item.type === 'lan') {
      const line = inside.find(({ name }) => name === item.name);
      if (!line) return no(1, `no interface ${item.name}`);
      if (line.ip === device.ip) moveLan(world, lan, device, item.ip, item.mask);
      Object.assign(line, { ip: item.ip, mask: item.mask });
      continue;
    }
    const line = wan.find(({ name }) => name === (item.old_name ?? item.name));
    if (!line) return no(1, `no interface ${item.old_name ?? item.name}`);
    const { proto, ip, mask, gateway, dns, account = '', password = '' } = item;
    // A dialer gives the port its name. Without the dialer the port has its own name again.
    const [name, relate] = proto === 'pppoe' ? [item.name, item.relate ?? ''] : [line.relate || line.name, ''];
    const address =
      proto === 'static' ? { ip, mask, nexthop: gateway } : item.isClear ? { ip: '', mask: '', nexthop: '' } : {};
    Object.assign(line, { name, type: proto, relate, username: account, password, ...address });
    if (dns) device.documents.dns = dns;
  }
  return ok();
};

/** Runs configuration lines. */
const configure = ({ device, body }: SimulatedDeviceRequest) => {
  const lines = `${body.cmd ?? ''}`.split('\r\n').filter(Boolean);
  for (const line of lines) {
    const [, name] = /^hostname (\S+)$/.exec(line) ?? [];
    const [, seconds] = /^cpe inform interval (\d+)$/.exec(line) ?? [];
    if (name) device.hostName = name;
    else if (seconds) device.documents.informInterval = Number(seconds);
    else if (!/^(ip dhcp pool [\w/]+|lease \d+ \d+ \d+|dns-server [\d.]+|cwmp|acs url \S+)$/.test(line)) {
      console.warn(`${device.productClass} refuses the line: ${line}`);
      return no(1, `% Unrecognized command: ${line}`);
    }
  }
  return ok();
};

const giveNetwork = ({ world, device, body }: SimulatedDeviceRequest) => {
  const { networkid, networkname, parentid } = body;
  Object.assign(device, { networkId: `${networkid}`, networkName: networkname });
  lanOf(world, device).documents.parentGroupId = parentid;
  return ok();
};

const changes: Record<string, (request: SimulatedDeviceRequest, lan: Lan) => Doc> = {
  changPassword: ({ device, body }) => {
    device.password = `${body.password}`;
    device.sessions.clear();
    return ok();
  },
  setInterface: setInterfaces,
  cliConfig: configure,
  setTime: () => ok(),
  setNetworkId: giveNetwork,
  reboot: ({ world, device }) => {
    restart(world, device);
    return ok();
  },
};

const reads: Record<string, (request: SimulatedDeviceRequest, lan: Lan) => Doc> = {
  getInterface: ({ device }, lan) => ok(structuredClone(interfacesOf(lan, device))),
  getNetworkId: ({ device }, lan) =>
    ok({ networkId: device.networkId, networkName: device.networkName, parentId: lan.documents.parentGroupId ?? '' }),
  cliShow: ({ world, device, body }) =>
    ok([body.cmd ?? []].flat().map((cmd: string) => ({ cmd, rsp: asText(routerPrints(world, device, cmd)) }))),
  shellShow: ({ device, body }, lan) => {
    if (body.cmd !== '/sbin/web_api.elf -S -i --intf-stat all') return no(6, 'command not allowed');
    const line = (port: ReturnType<typeof panelOf>[number]) => ({
      name: port.role === 'WAN' ? WAN_PORT : LAN_PORT,
      sName: port.role === 'WAN' ? 'Gi0/4' : 'Gi0/0',
      plName: port.role === 'WAN' ? 'WAN0' : `LAN${port.place}`,
      orderNum: port.place + 1,
      lineStatus: port.up,
      operSpeed: port.up ? `${port.speed}` : '',
      ip: port.role === 'WAN' ? wanAddress(device, lan) : device.ip,
    });
    const panel = panelOf(device);
    return ok({
      wan: panel.filter(({ role }) => role === 'WAN').map(line),
      lan: panel.filter(({ role, place }) => role === 'LAN' && place === 0).map(line),
    });
  },
};

const answering = (table: typeof reads) => (request: SimulatedDeviceRequest) => {
  const { a = '' } = request.query;
  if (a === 'login') return logIn(request);
  if (!request.device.sessions.has(`${request.body.auth}`)) return new Answer({ code: 2, msg: 'session expired' }, 403);
  const handler = table[a];
  if (!handler) return no(1, `unknown method ${a}`);
  return handler(request, lanOf(request.world, request.device));
};
page('POST', '/devConfig.php', answering(changes));
page('POST', '/getStatus.php', answering(reads));
