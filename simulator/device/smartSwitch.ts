import { createHash } from 'node:crypto';
import { rateOf } from '../cables';
import { Answer, devicePages, NO_ANSWER, Refusal, type SimulatedDeviceRequest } from '../routes';
import {
  addVlan,
  cableOf,
  cyclePower,
  enablePort,
  isLooped,
  isUplink,
  macsBehind,
  portAt,
  powerOf,
  removeVlan,
  setVlans,
  switching,
  testCables,
  trafficOf,
  vlansOf,
} from '../site/switches';
import type { Device, Doc, Port, World } from '../world';
import { restart } from './life';

/** The web pages of smart switches: forms in, JSON out, and a login with each request. */
const page = devicePages(({ productType }) => productType === 'LOQ');

const md5 = (...parts: string[]) => createHash('md5').update(parts.join(':')).digest('hex');

const generation = ({ software }: Device) => Number(/X(\d+)P/.exec(software)?.[1] ?? 0);

const fieldsOf = (header: string): Doc =>
  Object.fromEntries([...header.matchAll(/(\w+)="?([^",]+)"?/g)].map(([, name, value]) => [name, value]));

export const knowsPassword = ({ password }: Device, header = '') =>
  header === `Basic ${Buffer.from(`admin:${password}`).toString('base64')}`;

/** Tells whether the login is right: a digest of a special kind, before the third generation the plain password. */
export const takesLogin = (device: Device, header = ''): boolean => {
  if (generation(device) < 3) return knowsPassword(device, header);
  if (!header.startsWith('Digest ')) return false;
  const { username, realm, nonce, uri, response, opaque, nc, cnonce } = fieldsOf(header);
  const expected = md5(md5('admin', 'Vanlo', device.password), nonce, nc, cnonce, 'auth', md5('POST', '/'));
  return (
    username === 'admin' && realm === 'Vanlo' && uri === '/' && opaque === device.serialNumber && response === expected
  );
};

/** Adds a page whose handler returns the reply's `data`. Texts of errors are in `result`, not in `msg`. */
const smart = (method: 'GET' | 'POST', path: string, handler: (request: SimulatedDeviceRequest) => unknown) =>
  page(method, path, (request) => {
    if (!takesLogin(request.device, request.headers.authorization))
      return new Answer({ code: 401, result: 'wrong user name or password' }, 401);
    try {
      const data = handler(request);
      return data === NO_ANSWER ? data : new Answer({ code: 0, result: '', data });
    } catch (error) {
      if (error instanceof Refusal) return new Answer({ code: error.code, result: error.message });
      throw error;
    }
  });

const freeAddress = (world: World, { lanId, ip }: Device) => {
  const taken = new Set(world.devices.filter((device) => device.lanId === lanId).map((device) => device.ip));
  const start = ip.replace(/\d+$/, '');
  for (let end = 200; end < 255; end++) if (!taken.has(start + end)) return start + end;
  return ip;
};

const list = (value: unknown): number[] => (value === undefined || value === '' ? [] : [value].flat().map(Number));

const speeds = ['auto', '10 half', '10 full', '100 half', '100 full', '1000 full'];
const codeOf = (speed: string | number, duplex: string) => Math.max(speeds.indexOf(`${speed} ${duplex}`), 0);

const portRow =
  ({ world, device }: SimulatedDeviceRequest) =>
  (port: Port, place: number) => {
    const { rx, tx, rxBytes, txBytes, rxGood, txGood } = trafficOf(world, device, port);
    return {
      port: place,
      enable: Number(port.enabled),
      status: Number(port.up && port.enabled),
      loop: Number(isLooped(device, place)),
      dup_c: port.setSpeed === 'auto' ? 0 : codeOf(port.setSpeed, port.duplex),
      dup_r: port.up ? codeOf(rateOf(port), port.duplex) : 0,
      fc_c: 0,
      pFault: 0,
      pStatus: Number(port.power > 0),
      pEnable: Number(port.poeEnabled),
      pPower: port.power,
      txSpeed: tx,
      rxSpeed: rx,
      txBytes,
      rxBytes,
      txGood,
      rxGood,
      vid: vlansOf(port),
      pvid: port.vlan,
    };
  };

smart('GET', '/rest_get_sysinfo.cgi', ({ device }) => ({ hostname: device.hostName }));
smart('GET', '/rest_get_port_list.cgi', (request) => request.device.ports.map(portRow(request)));
smart('GET', '/rest_get_port_stat.cgi', (request) => request.device.ports.map(portRow(request)));
smart('GET', '/rest_get_uplink.cgi', ({ device }) => {
  const port = device.ports.findIndex((otherPort) => isUplink(device, otherPort));
  if (port < 0) throw new Refusal(1, 'no uplink');
  return { port };
});

smart('POST', '/port_conf.cgi', ({ world, device, body }) => {
  const [speed = 'auto', duplex = 'full'] = (speeds[Number(body.dup)] ?? 'auto').split(' ');
  for (const place of list(body.port)) {
    const port = portAt(device, place);
    Object.assign(port, { setSpeed: speed, duplex });
    enablePort(world, port, `${body.enable}` === '1');
  }
});

smart('POST', '/set_password.cgi', ({ device, body }) => {
  if (!body.password) throw new Refusal(1, 'the password is missing');
  device.password = `${body.password}`;
});
smart('POST', '/reboot.cgi', ({ world, device }) => restart(world, device));
smart('POST', '/set_hostname.cgi', ({ device, body }) => {
  if (!/^[\w-]{1,32}$/.test(body.hostname ?? '')) throw new Refusal(8014, 'bad host name');
  device.hostName = body.hostname;
});

smart('GET', '/rest_get_poe.cgi', ({ device }) => {
  const { most, used } = powerOf(device);
  return { maxp: most, usedp: used };
});
smart('POST', '/poe_restart.cgi', ({ world, device, body }) => cyclePower(world, portAt(device, body.port)));

smart('GET', '/rest_get_mac_table.cgi', ({ world, device, query }) =>
  macsBehind(world, device)
    .filter(({ mac }) => mac.startsWith(query.mac ?? ''))
    .map(({ mac, port }) => ({ mac, port: `${port + 1}` })),
);

smart('GET', '/rest_get_vlan_mode.cgi', ({ device }) => ({
  mode: switching(device).vlanMode === 'MANAGE' ? '1' : '0',
}));
/** In plug-and-play mode the switch gets another address, so its answer is lost. */
smart('POST', '/set_vlan_mode.cgi', ({ world, device, body }) => {
  const mode = body.mode === '1' ? 'MANAGE' : 'FOOL';
  if (switching(device).vlanMode === mode) return;
  switching(device).vlanMode = mode;
  if (mode === 'MANAGE') return;
  device.ip = freeAddress(world, device);
  return NO_ANSWER;
});
smart('GET', '/rest_get_vlan_list.cgi', ({ device }) => switching(device).vlans.map((vid) => ({ vid })));
smart('GET', '/rest_get_port_vlan.cgi', ({ device }) =>
  device.ports.map((port, place) => ({ port: place, vid: vlansOf(port) })),
);
smart('POST', '/vlan_p.cgi', ({ device, query, body }) => {
  if (query.cmd === 'vlan_entry_add') addVlan(device, Number(body.vlanid), 7507);
  else if (query.cmd === 'vlan_entry_del') for (const vlan of list(body.vlanid)) removeVlan(device, vlan);
  else if (query.cmd === 'vlan_setting_add') setVlans(device, list(body.port), Number(body.native), list(body.permit));
  else throw new Refusal(1, `unknown command ${query.cmd}`);
});

smart('GET', '/rest_get_loop.cgi', ({ device }) => ({ mode: switching(device).guard.enable ? '1' : '0' }));
smart('POST', '/set_loop.cgi', ({ device, body }) => {
  switching(device).guard.enable = `${body.enable}` === '1';
});

smart('POST', '/home.cgi', ({ world, device, body }) => {
  if (body.cmd !== 'check_all_cable') throw new Refusal(1, `unknown command ${body.cmd}`);
  const ports = body.portid === undefined ? device.ports.map((_, place) => place) : [Number(body.portid)];
  testCables(world, device, ports);
});
const cables = ({ device }: SimulatedDeviceRequest) =>
  switching(device).cables.ports.map((port) => ({ port, result: cableOf(device, port) }));
smart('GET', '/rest_get_port_cable.cgi', cables);
smart('GET', '/rest_get_cable.cgi', (request) =>
  cables(request).filter(({ port }) => port === Number(request.query.portid)),
);

smart('GET', '/rest_get_dhcpsnoop_enable.cgi', ({ device }) => ({ enable: Number(switching(device).snooping.enable) }));
smart('GET', '/rest_get_dhcpsnoop_ports.cgi', ({ device }) => switching(device).snooping.ports);
smart('POST', '/dhcpsnoop.cgi', ({ device, body }) => {
  const { snooping } = switching(device);
  if (body.cmd === 'set_state') snooping.enable = `${body.enable}` === '1';
  else if (body.cmd === 'set_ports') snooping.ports = list(body.portid);
  else throw new Refusal(1, `unknown command ${body.cmd}`);
});
