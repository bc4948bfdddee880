/// <reference types="node" />
import { type ChildProcess, spawn } from 'node:child_process';
import { commonDelay } from '#/core/helpers/time';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { getWireless } from '#/model/settings/getWireless';
import { signIn } from '#/model/signIn.fixture';
import { timed } from '#/model/stopwatch.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { withTenant } from '#/services/cloud/tenants';
import type { Simulator } from '../../../simulator/start';
import { syncNetworks, syncShareNetworks } from './syncNetworks';
import { clearSyncingFlag, isSyncing } from './syncRun';

const PORT = 5000 + (process.pid % 1000) + 2100;
const REQUEST_DELAY_MS = 200;

// A process of its own: the simulated cloud's work must not count as ours.
let cloud: ChildProcess;
const line = useFaultyLine({ url: `http://localhost:${PORT}` } as Simulator);
beforeAll(async () => {
  const env = { ...process.env, PORT: `${PORT}`, SITE: 'large', NETWORKS: '5000' };
  cloud = spawn(process.execPath, ['--import', 'tsx', 'simulator/main.ts'], { env });
  await new Promise((resolve) => cloud.stdout?.once('data', resolve));
  jest.spyOn(console, 'log').mockImplementation(() => {});
}, 60000);
afterAll(() => {
  cloud.kill();
});

test('the Wi-Fi of a shared network, read while 5,000 networks are synchronised', async () => {
  await signIn();
  await syncNetworks();
  await syncShareNetworks();
  const [shared] = networkStore.queryNetwork({ filter: ({ isShared }) => isShared });
  const time = async () => {
    const times: number[] = [];
    while (times.length < 7) {
      await commonDelay(2 * REQUEST_DELAY_MS);
      await withTenant({}, async () => {});
      times.push((await timed(() => getWireless(shared as NetworkRecord))).time);
    }
    return times.sort((a, b) => a - b)[3] ?? 0;
  };
  line.fault = () => commonDelay(REQUEST_DELAY_MS).then(() => undefined);
  const quiet = await time();
  const running = syncNetworks();
  const during = await time();
  expect(isSyncing()).toBe(true);
  clearSyncingFlag();
  await running;
  process.stdout.write(
    `the Wi-Fi of a shared network ${quiet.toFixed(0)} ms, during a synchronisation ${during.toFixed(0)} ms\n`,
  );
  expect(during).toBeLessThan(2 * quiet);
}, 120000);
