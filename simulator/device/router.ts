/*
 * Answers the web pages of a router: one page for changes, one for reads, both with a login.
 * `answerFrom` checks the session, picks the handler by the query's `a` and passes it the router's
 * LAN. Interfaces are made on first use and kept in `device.documents.interfaces`, where the
 * setters change them in place; the panel, power and rates are worked out anew when asked for.
 * Reads can also run command lines, which `printers` matches against patterns, while configuration
 * lines go through `configure`.
 */
import { randomBytes } from 'node:crypto';
import { lanOf } from '../air';
import { decipher } from '../cipher';
import { Answer, devicePages, type SimulatedDeviceRequest } from '../routes';
import type { Device, Doc, Lan, World } from '../world';
import { moveLan } from './config';
import { restart } from './life';
import { trafficAt, wanAddressOf } from './state';

/** The web pages of command-line routers. They take a method, which may be a command line. */
const page = devicePages((device) => device.productType === 'GATEWAY', 20099);

/**
 * Leaves `data` out altogether if there is none, so a plain success is just a code and an empty
 * message.
 */
const success = (data?: unknown): Doc => ({ code: 0, msg: '', ...(data === undefined ? {} : { data }) });
/**
 * The code must not be 0: `setInterfaces` takes a reply with code 0 for a success and goes on.
 */
const failure = (code: number, msg: string): Doc => ({ code, msg });

/**
 * The LAN ports share this one interface; the panel tells them apart by their place.
 */
const LAN_PORT = 'GigabitEthernet 0/0';
const WAN_PORT = 'GigabitEthernet 0/4';
/** What all ports together can supply. */
const POE_POWER_W = 54;

/**
 * Returns the router's interfaces to the Internet (`wan`) and to the LAN, in the fields that the router itself uses.
 */
export const interfacesOf = (lan: Lan, device: Device): { wan: Doc[]; lan: Doc[] } => {
  // Made once, from the addresses of that moment, and then kept. Callers get the stored record and
  // not a copy, which is how the setters below make their changes last.
  device.documents.interfaces ??= {
    wan: [
      {
        name: WAN_PORT,
        type: 'dhcp',
        ip: wanAddressOf(device, lan),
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

/** Returns the power that each port of the router supplies, and how much is left. */
const poeOf = (device: Device) => {
  // Ports that can't supply power are left out of the rows. If the others supply 12.5 W together,
  // the reply says 12.5W used and 41.5W left of 54.0W.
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
        total_power: `${POE_POWER_W.toFixed(1)}W`,
        total_consumption_power: `${used.toFixed(1)}W`,
        total_remain_power: `${(POE_POWER_W - used).toFixed(1)}W`,
      },
    ],
  };
};

const ratesOf = (world: World, lan: Lan) => {
  // Traffic down to the LAN enters the router, so it is the input rate. A rate of 25000000 is
  // written as 25.0Mbps. The total and the WAN port show the same numbers, because there is one
  // Internet line.
  const { up, down } = trafficAt(world, lan);
  const row = (realIntf: string) => ({
    realIntf,
    passInputRate: `${(down / 1e6).toFixed(1)}Mbps`,
    passOutputRate: `${(up / 1e6).toFixed(1)}Mbps`,
  });
  return { data: { table: [row('global'), row(WAN_PORT)] } };
};

const subnetOf = (ip: string) => ip.split('.').slice(0, 3).join('.');

type Screen = { world: World; device: Device; lan: Lan };

/** What command lines print. A line must match exactly. */
const printers: [RegExp, (screen: Screen) => unknown][] = [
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
      const { wan, lan: lanInterfaces } = interfacesOf(lan, device);
      return {
        data: {
          list: wan.map((line) => {
            const conflictingInterface = lanInterfaces.find(({ ip }) => subnetOf(`${ip}`) === subnetOf(`${line.ip}`));
            return {
              'intf-name': line.name,
              'handle-result': conflictingInterface ? 2 : 0,
              address: line.ip,
              mask: line.mask,
              'conflict-interface': conflictingInterface?.name ?? '',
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
export const printLine = (world: World, device: Device, line: string): unknown => {
  // The patterns span the whole line, spaces included, so a line that differs by one space isn't
  // known.
  const printer = printers.find(([pattern]) => pattern.test(line));
  return printer?.[1]({ world, device, lan: lanOf(world, device) });
};

/**
 * A record is written as JSON and text stays as it is. An unknown line gives empty text, which
 * looks to the client just like a command that prints nothing.
 */
const textOf = (printed: unknown) =>
  printed === undefined ? '' : typeof printed === 'string' ? printed : JSON.stringify(printed);

const logIn = ({ world, device, body }: SimulatedDeviceRequest) => {
  // With `encry` the password arrives enciphered with the world's device key, otherwise as plain
  // text.
  const password = body.encry ? decipher(`${body.password}`, world.deviceKey) : body.password;
  if (body.admin !== 'admin' || password !== device.password) return failure(3, 'wrong password');
  const sid = randomBytes(12).toString('hex');
  const now = world.clock.now();
  device.sessions.set(sid, { sid, since: now, lastUsed: now });
  // The client has to send this value back as `auth` in the body of its later requests.
  return success({ auth: sid });
};

/** Changes the router's address in the LAN. That moves all devices of the LAN if it is the router's own one. */
const setLanInterface = ({ world, device }: SimulatedDeviceRequest, lan: Lan, { name, ip, mask }: Doc): Doc => {
  const lanInterface = interfacesOf(lan, device).lan.find((otherInterface) => otherInterface.name === name);
  if (!lanInterface) return failure(1, `no interface ${name}`);
  // Has to come before the assignment below: once the interface holds the new address, it could no
  // longer be recognised as the router's own.
  if (lanInterface.ip === device.ip) moveLan(world, lan, device, ip, mask);
  Object.assign(lanInterface, { ip, mask });
  return success();
};

/** Returns the address fields for an Internet line. A line that gets its address by itself keeps the present one. */
const lineAddressOf = ({ proto, ip, mask, gateway, isClear }: Doc): Doc => {
  // The result is laid over the stored line. An empty record therefore keeps the present address,
  // while `isClear` blanks it; a static line has its gateway stored as `nexthop`.
  if (proto === 'static') return { ip, mask, nexthop: gateway };
  return isClear ? { ip: '', mask: '', nexthop: '' } : {};
};

/** Changes one of the router's Internet lines: how it gets its address, and the account if it dials in. */
const setWanInterface = ({ device }: SimulatedDeviceRequest, lan: Lan, sentInterface: Doc): Doc => {
  const { proto, dns, account = '', password = '' } = sentInterface;
  // A dialer renames the line, so the client gives the former name in `old_name`. Without one, the
  // line is looked up by its present name.
  const oldName = sentInterface.old_name ?? sentInterface.name;
  const line = interfacesOf(lan, device).wan.find(({ name }) => name === oldName);
  if (!line) return failure(1, `no interface ${oldName}`);
  // A dialer gives the port its name. Without the dialer the port has its own name again.
  const names =
    proto === 'pppoe'
      ? { name: sentInterface.name, relate: sentInterface.relate ?? '' }
      : { name: line.relate || line.name, relate: '' };
  // `relate` holds the port's own name while a dialer is in use. A port renamed to 'dialer 1' gets
  // its name back from there when it changes to DHCP. A missing account or password is stored as
  // empty, so nothing of an earlier one remains.
  Object.assign(line, { ...names, type: proto, username: account, password, ...lineAddressOf(sentInterface) });
  if (dns) device.documents.dns = dns;
  return success();
};

/** Answers the request that changes the router's interfaces. Stops at the first one that doesn't exist. */
const setInterfaces = (request: SimulatedDeviceRequest, lan: Lan): Doc => {
  for (const sentInterface of (request.body.intfArr ?? []) as Doc[]) {
    // Types other than 'lan' are treated as Internet lines.
    const setInterface = sentInterface.type === 'lan' ? setLanInterface : setWanInterface;
    const reply = setInterface(request, lan, sentInterface);
    // Interfaces changed before this one stay changed. The client gets the reply of the one that
    // failed.
    if (reply.code) return reply;
  }
  return success();
};

/** Runs configuration lines. */
const configure = ({ device, body }: SimulatedDeviceRequest) => {
  // Lines are separated by a carriage return and a line feed; empty ones are dropped.
  const lines = `${body.cmd ?? ''}`.split('\r\n').filter(Boolean);
  for (const line of lines) {
    // Only the host name and the inform interval change something. The other known lines are
    // accepted without effect, and an unknown one ends the run, with the lines before it already
    // carried out.
    const [, name] = /^hostname (\S+)$/.exec(line) ?? [];
    const [, seconds] = /^cpe inform interval (\d+)$/.exec(line) ?? [];
    if (name) device.hostName = name;
    else if (seconds) device.documents.informInterval = Number(seconds);
    else if (!/^(ip dhcp pool [\w/]+|lease \d+ \d+ \d+|dns-server [\d.]+|cwmp|acs url \S+)$/.test(line)) {
      console.warn(`${device.productClass} refuses the line: ${line}`);
      return failure(1, `% Unrecognized command: ${line}`);
    }
  }
  return success();
};

const setNetwork = ({ world, device, body }: SimulatedDeviceRequest) => {
  const { networkid, networkname, parentid } = body;
  // The id is stored as text because it is compared with '0', the value of a router without a
  // network; the number 0 wouldn't match.
  Object.assign(device, { networkId: `${networkid}`, networkName: networkname });
  // The parent belongs to the LAN and not to the router, so `getNetworkId` reads it from there
  // too.
  lanOf(world, device).documents.parentGroupId = parentid;
  return success();
};

/**
 * Handlers by the name that the client sends in `a`. They run after the session check and return a
 * record whose code is 0 on success.
 */
const changes: Record<string, (request: SimulatedDeviceRequest, lan: Lan) => Doc> = {
  changPassword: ({ device, body }) => {
    device.password = `${body.password}`;
    // Ends the sessions, the one of this request included, so the client has to log in again with
    // the new password.
    device.sessions.clear();
    return success();
  },
  setInterface: setInterfaces,
  cliConfig: configure,
  // Accepted without effect: the time comes from the world's clock.
  setTime: () => success(),
  setNetworkId: setNetwork,
  reboot: ({ world, device }) => {
    restart(world, device);
    return success();
  },
};

const reads: Record<string, (request: SimulatedDeviceRequest, lan: Lan) => Doc> = {
  // Gives out a copy, so that later changes to the stored interfaces don't alter a reply already
  // made, nor the other way round.
  getInterface: ({ device }, lan) => success(structuredClone(interfacesOf(lan, device))),
  getNetworkId: ({ device }, lan) =>
    success({
      networkId: device.networkId,
      networkName: device.networkName,
      parentId: lan.documents.parentGroupId ?? '',
    }),
  // `cmd` is one line or a list. The results keep the order of the lines and repeat them as `cmd`,
  // so the client can match them up.
  cliShow: ({ world, device, body }) =>
    success([body.cmd ?? []].flat().map((cmd: string) => ({ cmd, rsp: textOf(printLine(world, device, cmd)) }))),
  shellShow: ({ device, body }, lan) => {
    // One exact command is known here; others are refused with code 6.
    if (body.cmd !== '/sbin/web_api.elf -S -i --intf-stat all') return failure(6, 'command not allowed');
    const interfaceRowOf = (port: ReturnType<typeof panelOf>[number]) => ({
      name: port.role === 'WAN' ? WAN_PORT : LAN_PORT,
      sName: port.role === 'WAN' ? 'Gi0/4' : 'Gi0/0',
      plName: port.role === 'WAN' ? 'WAN0' : `LAN${port.place}`,
      orderNum: port.place + 1,
      lineStatus: port.up,
      operSpeed: port.up ? `${port.speed}` : '',
      ip: port.role === 'WAN' ? wanAddressOf(device, lan) : device.ip,
    });
    const panel = panelOf(device);
    return success({
      wan: panel.filter(({ role }) => role === 'WAN').map(interfaceRowOf),
      lan: panel.filter(({ role, place }) => role === 'LAN' && place === 0).map(interfaceRowOf),
    });
  },
};

const answerFrom = (table: typeof reads) => (request: SimulatedDeviceRequest) => {
  const { a = '' } = request.query;
  // The login comes before the session check, since a client has no session yet. Both pages offer
  // it.
  if (a === 'login') return logIn(request);
  // Checked before the method is looked up, so a client without a session learns nothing of which
  // methods exist. A missing `auth` becomes the text 'undefined', which matches no session.
  if (!request.device.sessions.has(`${request.body.auth}`)) return new Answer({ code: 2, msg: 'session expired' }, 403);
  const handler = table[a];
  if (!handler) return failure(1, `unknown method ${a}`);
  return handler(request, lanOf(request.world, request.device));
};
// The two pages differ in their table alone: a read sent to the page for changes is answered as an
// unknown method.
page('POST', '/devConfig.php', answerFrom(changes));
page('POST', '/getStatus.php', answerFrom(reads));
