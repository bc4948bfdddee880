import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { configure, settings } from '#/core/settings';
import { type AppPolicy, kestroSetAppBlockRule } from './appBlocking';
import { upgradeDevice } from './firmware';
import { kovSetWebPassword } from './kov/access';
import { kovConfigCall } from './kov/kovCall';
import { kovReboot } from './kov/system';
import { setMeshDevice } from './mesh';
import { kestroGetPortStatus } from './ports';
import { type RepeaterConfig, setWimWirelessRepeater } from './repeater';
import { kestroSetDevPassword, rebootDevice } from './spare/system';
import { kestroAddAccess_ctrl } from './spare/traffic';
import { addOrUpKestroStaLoadBalance } from './staLoadBalance';
import { pppoeLearn } from './wanLines';

/** How many requests the device has received. It never answers. */
let heard = 0;
/** The callbacks of time limits. They run as soon as the device has received a request. */
let limits: (() => void)[] = [];
const server = createServer(() => {
  heard += 1;
  const over = limits;
  limits = [];
  for (const end of over) end();
});
const setTimer = setTimeout;

beforeAll(async () => {
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const url = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  configure({ endpoints: { ...settings.endpoints, kestro: url, room: url } });
});
beforeEach(() => {
  heard = 0;
  limits = [];
  jest.spyOn(console, 'log').mockImplementation(() => {});
  const soon = (work: () => void, ms = 0) => (ms > 1500 ? limits.push(work) : setTimer(work, Math.min(ms, 50)));
  jest.spyOn(globalThis, 'setTimeout').mockImplementation(soon as typeof setTimeout);
});
afterAll(() => {
  server.closeAllConnections();
  server.close();
});

const deviceUrl = () => settings.endpoints.kestro;

test.each<[string, number, () => Promise<unknown>]>([
  ['a read', 2, () => kestroGetPortStatus('s1')],
  ['a restart', 1, () => rebootDevice('s1')],
  ['an install', 1, () => upgradeDevice(deviceUrl(), 's1')],
  ['a new password', 1, () => kestroSetDevPassword('s1', false, false, { newPassword: 'x' })],
  ['a new rule', 1, () => kestroAddAccess_ctrl('s1', {})],
  ['a new group', 1, () => addOrUpKestroStaLoadBalance('s1', {} as never)],
  ['a new policy', 1, () => kestroSetAppBlockRule(deviceUrl(), 's1', { policy: '' } as AppPolicy)],
  ['a pairing', 1, () => setMeshDevice(deviceUrl(), 's1', [])],
  ['a new home network', 1, () => setWimWirelessRepeater(deviceUrl(), 's1', {} as RepeaterConfig)],
  ['the search for an account', 1, () => pppoeLearn(deviceUrl(), 's1')],
  ["a router's lines", 1, () => kovConfigCall('192.168.30.1', 'setInterface')],
  ["a router's restart", 1, () => kovReboot('192.168.30.1', 's1')],
  ["a router's new password", 1, () => kovSetWebPassword('192.168.30.1', 's1', 'x')],
])('when no answer comes in time, %s is sent %i times', async (_, times, send) => {
  await send().catch(() => {});
  expect(heard).toBe(times);
});
