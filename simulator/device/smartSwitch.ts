/*
 * Serves the web pages of devices whose product type is `LOQ`. `switchPage` wraps each handler: it
 * checks the login in the `Authorization` header, runs the handler and packs its result or its
 * `Refusal` into one JSON shape. No session is kept, so each request has to carry the login
 * itself. The handlers work on the device and on the settings behind `../site/switches`, so a
 * later read shows what an earlier form has set.
 */
import { createHash } from 'node:crypto';
import { rateOf } from '../cables';
import { Answer, devicePages, NO_ANSWER, Refusal, type SimulatedDeviceRequest } from '../routes';
import {
  addVlan,
  cableStatusOf,
  cyclePower,
  enablePort,
  isLooped,
  isUplink,
  macsBehind,
  portAt,
  powerOf,
  removeVlan,
  setVlans,
  switchSettingsOf,
  testCables,
  trafficOf,
  vlansOf,
} from '../site/switches';
import type { Device, Doc, Port, World } from '../world';
import { restart } from './life';

/** The web pages of smart switches: forms in, JSON out, and a login with each request. */
const page = devicePages(({ productType }) => productType === 'LOQ');

const hashOf = (...parts: string[]) => createHash('md5').update(parts.join(':')).digest('hex');

/**
 * The generation is the number between `X` and `P` in the software version: "X3P" gives 3. A
 * version without such a part gives 0 and so takes the plain password.
 */
const generationOf = ({ software }: Device) => Number(/X(\d+)P/.exec(software)?.[1] ?? 0);

/**
 * Splits a login header into its fields, quoted or not: `username="admin", nc=00000001` gives
 * `username` and `nc` without quotes. A value ends at a quote or comma, and an empty one yields no
 * field.
 */
const fieldsOf = (header: string): Doc =>
  Object.fromEntries([...header.matchAll(/(\w+)="?([^",]+)"?/g)].map(([, name, value]) => [name, value]));

export const knowsPassword = ({ password }: Device, header = '') =>
  header === `Basic ${Buffer.from(`admin:${password}`).toString('base64')}`;

/** Tells whether the login is right: a digest of a special kind, before the third generation the plain password. */
export const takesLogin = (device: Device, header = ''): boolean => {
  if (generationOf(device) < 3) return knowsPassword(device, header);
  if (!header.startsWith('Digest ')) return false;
  const { username, realm, nonce, uri, response, opaque, nc, cnonce } = fieldsOf(header);
  // The last part is the hash of `POST` and `/` for each page, whatever its real method and path.
  // A client must therefore compute the digest for `/` even when it gets a list.
  const expected = hashOf(hashOf('admin', 'Vanlo', device.password), nonce, nc, cnonce, 'auth', hashOf('POST', '/'));
  return (
    username === 'admin' && realm === 'Vanlo' && uri === '/' && opaque === device.serialNumber && response === expected
  );
};

/** Adds a page whose handler returns the reply's `data`. Texts of errors are in `result`, not in `msg`. */
const switchPage = (method: 'GET' | 'POST', path: string, handler: (request: SimulatedDeviceRequest) => unknown) =>
  page(method, path, (request) => {
    // The login comes before the handler, so a refused request changes nothing on the switch.
    if (!takesLogin(request.device, request.headers.authorization))
      return new Answer({ code: 401, result: 'wrong user name or password' }, 401);
    try {
      const data = handler(request);
      // `NO_ANSWER` has to pass through unwrapped; inside an `Answer` it would become a normal
      // reply instead of silence.
      return data === NO_ANSWER ? data : new Answer({ code: 0, result: '', data });
    } catch (error) {
      // Only a `Refusal` is an answer of the switch. Other errors are passed on, so mistakes in
      // the simulator don't look like device replies.
      if (error instanceof Refusal) return new Answer({ code: error.code, result: error.message });
      throw error;
    }
  });

/** Returns an unused address in the LAN of a device. */
const freeAddressFor = (world: World, { lanId, ip }: Device) => {
  // The device's own address is among the taken ones, so the result differs from it unless the
  // whole range from 200 to 254 is in use. With 200 and 201 taken, the address ends in 202.
  const takenIps = new Set(world.devices.filter((device) => device.lanId === lanId).map((device) => device.ip));
  const start = ip.replace(/\d+$/, '');
  for (let end = 200; end < 255; end++) if (!takenIps.has(start + end)) return start + end;
  return ip;
};

/**
 * Form fields come as one value or as a list: `'3'` gives [3], `['1', '2']` gives [1, 2], and a
 * missing or empty field gives an empty list.
 */
const numbersIn = (value: unknown): number[] => (value === undefined || value === '' ? [] : [value].flat().map(Number));

/**
 * The position in this list is the code in the `dup`, `dup_c` and `dup_r` fields, so the order
 * must not change.
 */
const speeds = ['auto', '10 half', '10 full', '100 half', '100 full', '1000 full'];
/**
 * `1000` with `full` gives 5. A pair that isn't in the list gives -1 from `indexOf`, which
 * `Math.max` turns into 0, the code for auto.
 */
const speedCodeOf = (speed: string | number, duplex: string) => Math.max(speeds.indexOf(`${speed} ${duplex}`), 0);

/** Returns a function that makes a port's row, in the fields of a smart switch. */
const portRowFor =
  ({ world, device }: SimulatedDeviceRequest) =>
  (port: Port, position: number) => {
    const { rx, tx, rxBytes, txBytes, rxGood, txGood } = trafficOf(world, device, port);
    return {
      port: position,
      enable: Number(port.enabled),
      status: Number(port.up && port.enabled),
      loop: Number(isLooped(device, position)),
      dup_c: port.setSpeed === 'auto' ? 0 : speedCodeOf(port.setSpeed, port.duplex),
      dup_r: port.up ? speedCodeOf(rateOf(port), port.duplex) : 0,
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

switchPage('GET', '/rest_get_sysinfo.cgi', ({ device }) => ({ hostname: device.hostName }));
// `portRowFor` takes the request first and returns the function for `map`, which supplies the port
// and its position from 0.
switchPage('GET', '/rest_get_port_list.cgi', (request) => request.device.ports.map(portRowFor(request)));
switchPage('GET', '/rest_get_port_stat.cgi', (request) => request.device.ports.map(portRowFor(request)));
switchPage('GET', '/rest_get_uplink.cgi', ({ device }) => {
  // `findIndex` gives the first uplink's position, counted from 0. Its -1 for "none" must not
  // reach the client as a port number, hence the refusal.
  const port = device.ports.findIndex((otherPort) => isUplink(device, otherPort));
  if (port < 0) throw new Refusal(1, 'no uplink');
  return { port };
});

switchPage('POST', '/port_conf.cgi', ({ world, device, body }) => {
  // Code 4 gives "100 full", so speed 100 and duplex full. Code 0 and unknown codes give "auto",
  // which has no second word, so the duplex falls back to full.
  const [speed = 'auto', duplex = 'full'] = (speeds[Number(body.dup)] ?? 'auto').split(' ');
  for (const position of numbersIn(body.port)) {
    const port = portAt(device, position);
    Object.assign(port, { setSpeed: speed, duplex });
    enablePort(world, port, `${body.enable}` === '1');
  }
});

switchPage('POST', '/set_password.cgi', ({ device, body }) => {
  // The new password counts from the next request on, since `takesLogin` reads it from the device
  // each time.
  if (!body.password) throw new Refusal(1, 'the password is missing');
  device.password = `${body.password}`;
});
switchPage('POST', '/reboot.cgi', ({ world, device }) => restart(world, device));
switchPage('POST', '/set_hostname.cgi', ({ device, body }) => {
  // Accepts 1 to 32 letters, digits, underscores or hyphens. A missing name is tested as an empty
  // string and so refused as well.
  if (!/^[\w-]{1,32}$/.test(body.hostname ?? '')) throw new Refusal(8014, 'bad host name');
  device.hostName = body.hostname;
});

switchPage('GET', '/rest_get_poe.cgi', ({ device }) => {
  const { most, used } = powerOf(device);
  return { maxp: most, usedp: used };
});
switchPage('POST', '/poe_restart.cgi', ({ world, device, body }) => cyclePower(world, portAt(device, body.port)));

// Ports are text counted from 1 here, while the port list counts from 0: position 0 becomes "1".
// Without `mac` in the query the empty prefix matches each row.
switchPage('GET', '/rest_get_mac_table.cgi', ({ world, device, query }) =>
  macsBehind(world, device)
    .filter(({ mac }) => mac.startsWith(query.mac ?? ''))
    .map(({ mac, port }) => ({ mac, port: `${port + 1}` })),
);

switchPage('GET', '/rest_get_vlan_mode.cgi', ({ device }) => ({
  mode: switchSettingsOf(device).vlanMode === 'MANAGE' ? '1' : '0',
}));
/** In plug-and-play mode the switch gets another address, so its answer is lost. */
switchPage('POST', '/set_vlan_mode.cgi', ({ world, device, body }) => {
  const mode = body.mode === '1' ? 'MANAGE' : 'FOOL';
  // Posting the current mode again does nothing. Without this check, a repeated change to
  // plug-and-play mode would move the switch to yet another address.
  if (switchSettingsOf(device).vlanMode === mode) return;
  switchSettingsOf(device).vlanMode = mode;
  if (mode === 'MANAGE') return;
  device.ip = freeAddressFor(world, device);
  return NO_ANSWER;
});
switchPage('GET', '/rest_get_vlan_list.cgi', ({ device }) => switchSettingsOf(device).vlans.map((vid) => ({ vid })));
switchPage('GET', '/rest_get_port_vlan.cgi', ({ device }) =>
  device.ports.map((port, position) => ({ port: position, vid: vlansOf(port) })),
);
// The command name is in the query, but its values are in the body. Deleting accepts one VLAN or a
// list, adding takes a single one.
switchPage('POST', '/vlan_p.cgi', ({ device, query, body }) => {
  if (query.cmd === 'vlan_entry_add') addVlan(device, Number(body.vlanid), 7507);
  else if (query.cmd === 'vlan_entry_del') for (const vlan of numbersIn(body.vlanid)) removeVlan(device, vlan);
  else if (query.cmd === 'vlan_setting_add')
    setVlans(device, numbersIn(body.port), Number(body.native), numbersIn(body.permit));
  else throw new Refusal(1, `unknown command ${query.cmd}`);
});

switchPage('GET', '/rest_get_loop.cgi', ({ device }) => ({ mode: switchSettingsOf(device).guard.enable ? '1' : '0' }));
switchPage('POST', '/set_loop.cgi', ({ device, body }) => {
  switchSettingsOf(device).guard.enable = `${body.enable}` === '1';
});

switchPage('POST', '/home.cgi', ({ world, device, body }) => {
  if (body.cmd !== 'check_all_cable') throw new Refusal(1, `unknown command ${body.cmd}`);
  // A missing `portid` means all ports. The test is for `undefined` because 0 is a valid position.
  const ports = body.portid === undefined ? device.ports.map((_, position) => position) : [Number(body.portid)];
  testCables(world, device, ports);
});
/**
 * The status is asked for at each request, so a client can read the results repeatedly while a
 * test runs.
 */
const cableResultsOf = ({ device }: SimulatedDeviceRequest) =>
  switchSettingsOf(device).cables.ports.map((port) => ({ port, result: cableStatusOf(device, port) }));
switchPage('GET', '/rest_get_port_cable.cgi', cableResultsOf);
// Without `portid` the number is NaN, which equals no port, so the list is empty.
switchPage('GET', '/rest_get_cable.cgi', (request) =>
  cableResultsOf(request).filter(({ port }) => port === Number(request.query.portid)),
);

switchPage('GET', '/rest_get_dhcpsnoop_enable.cgi', ({ device }) => ({
  enable: Number(switchSettingsOf(device).snooping.enable),
}));
switchPage('GET', '/rest_get_dhcpsnoop_ports.cgi', ({ device }) => switchSettingsOf(device).snooping.ports);
switchPage('POST', '/dhcpsnoop.cgi', ({ device, body }) => {
  const { snooping } = switchSettingsOf(device);
  // The state and the port list are set by separate commands, and neither touches the other.
  // `set_ports` replaces the whole list, so a missing `portid` empties it.
  if (body.cmd === 'set_state') snooping.enable = `${body.enable}` === '1';
  else if (body.cmd === 'set_ports') snooping.ports = numbersIn(body.portid);
  else throw new Refusal(1, `unknown command ${body.cmd}`);
});
