/*
 * Runs the router's reading and saving against a simulated network whose requests can be made to
 * fail, and checks the rules for line and port entries. The tests share one simulated router, one
 * network record and one faulty line, which `beforeAll` sets up and `afterEach` mends. The order
 * counts: the first test gives the line the address that the second one collides with, and later
 * ones move the router itself. The tests that build their own lines and ports only call helpers
 * and need no router.
 */
import { formBaseline } from '#/core/changes/formBaseline';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { askDevicePassword } from '#/model/onSite/askDevicePassword';
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { configKovLanNetwork, configKovNetwork } from '#/model/wan/kovLines';
import { readCurrentSsid, wifiFindAndConnect } from '#/services/device/phoneWifi';
import { useSimulator } from '#/testing/simulator';
import type { Device } from '../../../../simulator/world';
import { RECONNECT_MS } from '../gateway/gatewayConfig';
import { changedLans, editCurrentLans, type LanEdits, lanEditFault } from './lanEdits';
import {
  changedLines,
  editCurrentLines,
  entryOf,
  hasEntries,
  linesWith,
  type RouterEntries,
  routerFault,
  switchLine,
  vpnWarning,
} from './lineEdits';
import { changeRouter, type RouterLines, readRouterLines } from './routerLines';

const sim = useSimulator({ speed: 100 });
const line = useFaultyLine(sim, '/');

// Keeps the real time helpers except `commonDelay`, which here ends after 60 ms whatever wait the
// caller asks for.
jest.mock('#/core/helpers/time', () => ({
  ...jest.requireActual('#/core/helpers/time'),
  commonDelay: () => new Promise((resolve) => setTimeout(resolve, 60)),
}));

// The mock answers undefined unless a test queues a password, so no test can wait for a user.
jest.mock('#/model/onSite/askDevicePassword', () => ({ askDevicePassword: jest.fn() }));

/**
 * The simulated device. Its `ip` tells where the router really is, while `localIp` in the app's
 * record tells where the app looks for it.
 */
let router: Device;
let network: NetworkRecord;
/**
 * The cast drops the undefined that comes back when no password is given, so a test must make sure
 * that the password is known or queued.
 */
const read = async () => (await readRouterLines(network)) as RouterLines;

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
  const clinicDevices = sim.world.devices.filter(({ lanId }) => lanId === 'clinic');
  router = clinicDevices.find(({ productType }) => productType === 'GATEWAY') as Device;
  const { serialNumber, ip: localIp, productClass, productType } = router;
  // The router has to be the first entry, as `readRouterLines` takes that one.
  const gwLayerDevices = [{ serialNumber, localIp, productClass, productType }] as NetworkRecord['gwLayerDevices'];
  const mainDeviceSn = clinicDevices.find(({ role }) => role === 'master')?.serialNumber;
  network = { ...networkOf(sim, 'riverside00001'), kestroPassword: 'Network-2026', gwLayerDevices, mainDeviceSn };
  await wifiFindAndConnect('Riverside', 'River-2026');
});
// Mends the line even after a failed test, so that its fault doesn't spoil the next one.
afterEach(() => line.mend());

/**
 * The form as it is just after opening: one entry for each line, under the line's name.
 */
const entriesOf = ({ wan }: RouterLines): RouterEntries =>
  Object.fromEntries(wan.map((wanLine) => [wanLine.name, entryOf(wanLine)]));

test('a line is written as it was entered, also when the answer is lost', async () => {
  const opened = await read();
  const entries = entriesOf(opened);
  const name = opened.wan[0]?.name ?? '';
  // Entries that nobody has edited must not count as changes, or each save would rewrite all
  // lines.
  expect(changedLines(opened, entries)).toEqual({});
  const address = { proto: 'static', ip: '10.9.9.2', mask: '255.255.255.0', gateway: '10.9.9.1', dns: '9.9.9.9' };
  const wanted = changedLines(opened, { ...entries, [name]: { ...entries[name], ...address } });
  // There is no new address for the router here, so `changeRouter` asks `hasEntries` only if no
  // answer comes.
  const save = (wanRouteList = [{ wan: opened.wan, expand: false }]) =>
    changeRouter(
      network,
      opened.router,
      () => configKovNetwork(opened.router, { wanConfigMap: wanted, wanRouteList }),
      (current) => hasEntries(current, wanted),
    );
  line.fault = ({ route }) => (route.includes('setInterface') ? 'cut' : undefined);
  await expect(save()).rejects.toThrow();
  // The router has taken the change although its answer is missing. The save must find that out by
  // reading the router again, and end without an error.
  line.fault = ({ route }) => (route.includes('setInterface') ? 'lost' : undefined);
  await save();
  expect(await read()).toMatchObject({ wan: [{ config: { proto: 'static', ip: '10.9.9.2', dns: '9.9.9.9' } }] });
});

test('lines and ports can’t have the same addresses', async () => {
  const opened = await read();
  const [wan] = opened.wan;
  const entries = entriesOf(opened);
  const name = wan?.name ?? '';
  // This is the router's only line, so switching it off has to be refused.
  expect(routerFault(opened, { [name]: switchLine(wan as never, false) })).toBeTruthy();
  const inside = { ...entries[name], ip: '192.168.30.9', gateway: '192.168.30.8' };
  expect(routerFault(opened, { [name]: inside })).toContain('192.168.30.1');
  const edit = (ip: string, mask = '255.255.255.0'): LanEdits => ({ LAN0: { name: 'x', ip, mask } });
  expect(lanEditFault(opened, edit('10.9.9.77'))).toContain(name);
  expect(lanEditFault(opened, edit('10.9.9.0'))).toContain('LAN0');
  expect(lanEditFault(opened, edit('192.168.31.1'))).toBeUndefined();
  expect(lanEditFault(opened, edit('192.168.31.1'), '192.168.31.2 255.255.255.0')).toContain('VPN');
  const vlans = [{ vlanid: '31', ipaddr: '192.168.31.1', netmask: '255.255.255.0' }];
  expect(lanEditFault(opened, edit('192.168.31.9'), undefined, vlans)).toContain('VLAN 31');
});

test('a VPN loses its line only when that one gets another interface', () => {
  // The line has the long interface name and the VPN the short one, `Gi0/4`. Both must count as
  // the same interface.
  const wan = [
    { name: 'WAN0', index: 0, intfName: 'GigabitEthernet 0/4' },
    { name: 'WAN1', index: 1, intfName: 'Di2' },
  ];
  const before = { WAN0: { proto: 'dhcp' }, WAN1: { proto: 'pppoe' } };
  const warn = (changes: RouterEntries, vpnInterface?: string) => vpnWarning(wan, before, changes, vpnInterface);
  // `pppoe` and `none` take the VPN's interface away from the line. `static` keeps the interface
  // and changes only the address, so that warning speaks of a new server instead.
  expect(warn({ WAN0: { proto: 'pppoe' } }, 'Gi0/4')).toMatch('stays on the old line');
  expect(warn({ WAN0: { proto: 'none' } }, 'Gi0/4')).toMatch('stays on the old line');
  expect(warn({ WAN0: { proto: 'static' } }, 'Gi0/4')).toMatch('new server');
  expect(warn({ WAN0: { proto: 'static' } }, 'Gi0/4')).not.toMatch('old line');
  expect(warn({ WAN1: { proto: 'pppoe', user: 'b' } }, 'Di2')).not.toMatch('old line');
  // This change is to a line that the VPN doesn't use, so there is nothing to warn about.
  expect(warn({ WAN1: { proto: 'dhcp' } }, 'Gi0/4')).toBeUndefined();
  expect(warn({ WAN0: { proto: 'pppoe' } })).toBeUndefined();
});

test('a router that gets another address is found again, and its password is typed only once', async () => {
  const askedPassword = jest.mocked(askDevicePassword).mockResolvedValueOnce('Router-2026');
  // The router wants a password that the record no longer has, so the first read must ask. Only
  // one answer is queued: a second question would get undefined.
  router.password = 'Router-2026';
  network.kestroPassword = undefined;
  const opened = await read();
  const [lan] = opened.lan;
  const changed = changedLans(opened, { LAN0: { name: `${lan?.name}`, ip: '192.168.88.1', mask: '255.255.255.0' } });
  // The last argument makes `changeRouter` look for the router at the new address first and then
  // at the old one. No remaining difference in the ports means that the change is there.
  const save = () =>
    changeRouter(
      network,
      opened.router,
      () => configKovLanNetwork(opened.router, { lanConfigMap: changed }),
      (current) => !Object.keys(changedLans(current, changed)).length,
      '192.168.88.1',
    );
  // With every request cut the save must fail, and the same save must still work once the line is
  // mended.
  line.fault = () => 'cut';
  await expect(save()).rejects.toThrow();
  line.mend();
  await save();
  // After the move the phone is on its Wi-Fi again, and the record's address has followed the
  // device.
  expect([await readCurrentSsid(), router.ip, opened.router.localIp]).toEqual([
    'Riverside',
    '192.168.88.1',
    '192.168.88.1',
  ]);
  expect(askedPassword).toHaveBeenCalledTimes(1);
});

test('a router that has moved without an answer is found by the next try', async () => {
  const opened = await read();
  const [lan] = opened.lan;
  const moveTo = (ip: string) => {
    const edits = { LAN0: { name: `${lan?.name}`, ip, mask: '255.255.255.0' } };
    return changeRouter(
      network,
      opened.router,
      () => configKovLanNetwork(opened.router, { lanConfigMap: edits }),
      (current) => !Object.keys(changedLans(current, edits)).length,
      ip,
    );
  };
  // The search for the router is meant to fail here, so it gets only 100 ms. The object is shared,
  // so the former time is put back below.
  const { time } = RECONNECT_MS;
  RECONNECT_MS.time = 100;
  const formerIp = `${lan?.ip}`;
  // Nothing fails until the router has its new address. From then on its `/lan` requests are cut,
  // so the change gets through but nobody can confirm it.
  line.fault = ({ route }) => (router.ip !== formerIp && route.startsWith('/lan') ? 'cut' : undefined);
  await expect(moveTo('192.168.99.1')).rejects.toThrow('192.168.99.1');
  // When no address answers, `findRouter` puts the former one back, so the record now differs from
  // the device.
  expect([router.ip, opened.router.localIp]).toEqual(['192.168.99.1', formerIp]);
  line.mend();
  RECONNECT_MS.time = time;
  await wifiFindAndConnect('Riverside', 'River-2026');
  // Reading the network's page replaces the record.
  network.gwLayerDevices = structuredClone(network.gwLayerDevices);
  await moveTo('192.168.99.1');
  expect([router.ip, opened.router.localIp]).toEqual(['192.168.99.1', '192.168.99.1']);
});

test('taking back a line that was sent gives the router the former one', () => {
  const wan = [{ name: 'WAN0', index: 0, config: { proto: 'dhcp' } }];
  const before = { WAN0: entryOf(wan[0] as never) };
  const sentEntries = { WAN0: { ...before.WAN0, proto: 'static', ip: '10.9.9.2' } };
  // The form equals what was first opened, so a comparison with that alone would send nothing.
  // With the sent entry in the baseline, going back from `static` to `dhcp` counts as a change.
  const seenLines = linesWith(wan, formBaseline<RouterEntries>(before, before, [sentEntries]));
  const changed = changedLines({ wan: seenLines }, before);
  expect(editCurrentLines(linesWith(wan, sentEntries), seenLines, changed)).toMatchObject({
    WAN0: { proto: 'dhcp', ip: '' },
  });
});

test('what another user changes meanwhile in the same line or port stays', () => {
  const lineOf = (config: object) => [{ name: 'WAN0', index: 0, config: { proto: 'pppoe', ...config } }];
  const opened = lineOf({ username: 'ann', password: 'old' });
  const entries = { WAN0: { ...entryOf(opened[0] as never), password: 'new' } };
  const current = lineOf({ username: 'bob', password: 'old' });
  // The user edited only the password, from `old` to `new`. The account name that became `bob` in
  // the meantime isn't his edit, so it stays.
  expect(editCurrentLines(current, opened, entries)).toMatchObject({ WAN0: { user: 'bob', password: 'new' } });
  // An account that was edited needs a line that dials in.
  const otherLines = lineOf({ proto: 'dhcp' });
  // The line no longer uses `pppoe`, so the new password alone would have no account to belong to.
  // The protocol and the user name as the form had them go along.
  expect(editCurrentLines(otherLines, opened, entries)).toMatchObject({
    WAN0: { proto: 'pppoe', user: 'ann', password: 'new' },
  });

  const port = { name: 'Gi0/1', lanName: 'LAN1', ip: '10.1.0.1', mask: '255.255.255.0', isSelected: false };
  const edit = { LAN1: { name: 'Gi0/1', ip: port.ip, mask: '255.255.0.0' } };
  const newEdits = editCurrentLans([{ ...port, ip: '10.2.0.1' }], [port], edit);
  expect(newEdits).toEqual({ LAN1: { name: 'Gi0/1', ip: '10.2.0.1', mask: '255.255.0.0' } });
});
