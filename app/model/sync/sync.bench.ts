/// <reference types="node" />
import { type ChildProcess, spawn } from 'node:child_process';
import axios from 'axios';
import { configure, developmentSettings, settings } from '#/core/settings';
import { store } from '#/core/store/store';
import { signIn } from '#/model/signIn.fixture';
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

const say = (what: string, ms: number) => process.stdout.write(`${what.padEnd(56)}${ms.toFixed(0).padStart(7)} ms\n`);

/** How long the work takes, and how long it keeps the screens waiting at most. */
const timed = async (work: () => Promise<unknown>) => {
  const start = performance.now();
  let last = start;
  let held = 0;
  const watch = setInterval(() => {
    held = Math.max(held, performance.now() - last);
    last = performance.now();
  }, 1);
  await work().finally(() => clearInterval(watch));
  return { time: performance.now() - start, held };
};

/** The same requests, and what they bring written as it comes. */
const plainly = async () => {
  const { key } = store.getState().app.nimboAuth ?? {};
  const post = async (url: string, body: object) => {
    return (await axios.post(url, body)).data;
  };
  const { nimbo, nimbo4 } = settings.endpoints;
  const pages = async (read: (page: number) => Promise<{ groupList?: object[]; list?: object[] }>) => {
    for (let page = 1; ; page++) {
      const { groupList, list = groupList ?? [] } = await read(page);
      if (!list.length) return;
      const lines = list.map((one) => JSON.stringify(one));
      for (let i = 0; i < lines.length; i += 32) {
        await storage.setItem(`plain:${page}:${i}`, lines.slice(i, i + 32).join('\n'));
      }
    }
  };
  const asked = { ovra: true, devTypeDetail: true, perPage: 200 };
  await pages((page) => post(`${nimbo}/networks/list?accessKey=${key}`, { ...asked, page }));
  await pages((page) =>
    post(`${nimbo}/proxy/nimbo/key/${key}`, {
      method: 'POST',
      route: `/service/api/smartscene/networks?page=${page}&per_page=300&access_token=`,
    }),
  );
  await pages((page) => post(`${nimbo4}/ovraapp/networks/quality?accessKey=${key}&page=${page}&per_page=30`, {}));
};

test(`${NETWORKS} networks`, async () => {
  await signIn();
  await networkStore.loading;
  const first = await timed(() => syncNetworks());
  expect(networkStore.getNetworkCount()).toBeGreaterThan(NETWORKS);
  const again = await timed(() => syncNetworks());
  const plain = await timed(plainly);
  say(`synchronising ${NETWORKS} networks for the first time`, first.time);
  say('  longest wait of the screens meanwhile', first.held);
  say('synchronising them again', again.time);
  say('  longest wait of the screens meanwhile', again.held);
  say('the same requests and writes without our code', plain.time);
}, 300000);
