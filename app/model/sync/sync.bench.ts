/// <reference types="node" />
import { type ChildProcess, spawn } from 'node:child_process';
import axios from 'axios';
import { configure, developmentSettings, settings } from '#/core/settings';
import { store } from '#/core/store/store';
import { signIn } from '#/model/signIn.fixture';
import { compare } from '#/model/stopwatch.fixture';
import { networkStore } from '#/model/store/networkStore';
import { storage } from '#/platform/storage';
import { syncNetworks } from './syncNetworks';

const NETWORKS = 5000;
const PORT = 5000 + (process.pid % 1000) + 100;

// A process of its own: the simulated cloud's work must not count as ours.
let cloud: ChildProcess;

beforeAll(async () => {
  const env = { ...process.env, PORT: `${PORT}`, SITE: 'large', NETWORKS: `${NETWORKS}` };
  cloud = spawn(process.execPath, ['--import', 'tsx', 'simulator/main.ts'], { env });
  await new Promise((resolve) => cloud.stdout?.once('data', resolve));
  configure(developmentSettings(`http://localhost:${PORT}`));
  jest.spyOn(console, 'log').mockImplementation(() => {});
}, 60000);
afterAll(() => {
  cloud.kill();
});

type Page = { groupList?: object[]; list?: object[] };

/** Reads a list to its end and stores the answers as they come. */
const readPlainly = async (url: (page: number) => string, body: (page: number) => object) => {
  for (let page = 1; ; page++) {
    const { groupList, list = groupList ?? [] } = (await axios.post<Page>(url(page), body(page))).data;
    if (!list.length) return;
    const lines = list.map((record) => JSON.stringify(record));
    for (let i = 0; i < lines.length; i += 32) {
      await storage.setItem(`plain:${page}:${i}`, lines.slice(i, i + 32).join('\n'));
    }
  }
};

const key = () => store.getState().app.nimboAuth?.key;
const readNetworks = () =>
  readPlainly(
    () => `${settings.endpoints.nimbo}/networks/list/key/${key()}`,
    (page) => ({ ovra: true, devTypeDetail: true, perPage: 200, page }),
  );
const readScenes = () =>
  readPlainly(
    () => `${settings.endpoints.nimbo}/proxy/nimbo/key/${key()}`,
    (page) => ({ method: 'POST', route: `/service/api/smartscene/networks?page=${page}&per_page=300&access_token=` }),
  );
const readQuality = () =>
  readPlainly(
    (page) => `${settings.endpoints.nimbo4}/ovraapp/networks/quality?accessKey=${key()}&page=${page}&per_page=30`,
    () => ({}),
  );

test('synchronising', async () => {
  await signIn();
  await syncNetworks();
  expect(networkStore.getNetworkCount()).toBeGreaterThan(NETWORKS);

  await compare(`synchronising ${NETWORKS} networks`, syncNetworks, async () => {
    await readNetworks();
    await readScenes();
    await readQuality();
  });
  const written = async () => {
    await syncNetworks();
    await networkStore.flushDb();
  };
  const writes = jest.spyOn(storage, 'setItem');
  await written();
  const length = writes.mock.calls.reduce((sum, [key, text]) => sum + key.length + text.length, 0);
  process.stdout.write(`  what it writes, all networks unchanged       ${(length / 1e6).toFixed(2)} MB\n`);
  writes.mockRestore();

  configure({ edition: 'homeIntl' });
  await compare('  without scenes and quality', syncNetworks, readNetworks);
  await compare('  the same until all is written', written, readNetworks);
}, 300000);
