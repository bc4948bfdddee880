/// <reference types="node" />
import { type ChildProcess, spawn } from 'node:child_process';
import { performance } from 'node:perf_hooks';
import axios from 'axios';
import { configure, developmentSettings, settings } from '#/core/settings';
import { store } from '#/core/store/store';
import { signIn } from '#/model/signIn.fixture';
import { networkStore } from '#/model/store/networkStore';
import { storage } from '#/platform/storage';
import { syncNetworks } from './syncNetworks';
import { withTenant } from '#/services/cloud/tenants';
import * as http from '#/platform/http';

const PORT = 5000 + (process.pid % 1000) + 100;
let cloud: ChildProcess;
beforeAll(async () => {
  const env = { ...process.env, PORT: `${PORT}`, SITE: 'large', NETWORKS: `5000` };
  cloud = spawn(process.execPath, ['--import', 'tsx', 'simulator/main.ts'], { env });
  await new Promise((resolve) => cloud.stdout?.once('data', resolve));
  configure(developmentSettings(`http://localhost:${PORT}`));
  jest.spyOn(console, 'log').mockImplementation(() => {});
}, 60000);
afterAll(() => { cloud.kill(); });

test('phases', async () => {
  await signIn();
  await networkStore.loading;
  const { key } = store.getState().app.nimboAuth ?? {};
  const { nimbo, nimbo4 } = settings.endpoints;
  const out = (s: string) => process.stdout.write(s + '\n');
  const marks: [string, number][] = [];
  const real = http.send;
  for (let round = 0; round < 6; round++) {
    // ours: time in phases by the url of the requests
    marks.length = 0;
    const spy = jest.spyOn(http, 'send').mockImplementation(async (r: any) => {
      const name = /networks.list/.test(r.url) ? 'list' : /quality/.test(r.url) ? 'quality' : /smartscene/.test(`${r.data}`) ? 'scene' : 'other';
      marks.push([name, performance.now()]);
      return real(r);
    });
    const s = performance.now();
    await syncNetworks();
    const e = performance.now();
    spy.mockRestore();
    const sums: Record<string, number> = {};
    marks.forEach(([name, at], i) => { sums[name] = (sums[name] ?? 0) + ((marks[i + 1]?.[1] ?? e) - at); });
    const plain: Record<string, number> = {};
    for (const [name, read] of [
      ['list', (page: number) => axios.post(`${nimbo}/networks/list?accessKey=${key}`, { ovra: true, devTypeDetail: true, perPage: 200, page })],
      ['scene', (page: number) => axios.post(`${nimbo}/proxy/nimbo/key/${key}`, { method: 'POST', route: `/service/api/smartscene/networks?page=${page}&per_page=300&access_token=` })],
      ['quality', (page: number) => axios.post(`${nimbo4}/ovraapp/networks/quality?accessKey=${key}&page=${page}&per_page=30`, {})],
    ] as const) {
      const t = performance.now();
      for (let page = 1; ; page++) {
        const { data } = await read(page);
        const list = data.groupList ?? data.list;
        if (!list.length) break;
        const lines = list.map((one: object) => JSON.stringify(one));
        for (let i = 0; i < lines.length; i += 32) await storage.setItem(`plain:${page}:${i}`, lines.slice(i, i + 32).join('\n'));
      }
      plain[name] = performance.now() - t;
    }
    out(`round ${round} total ${(e - s).toFixed(0)} ` + Object.entries(sums).map(([n, v]) => `${n} ${v.toFixed(0)}/${plain[n]?.toFixed(0)}`).join('  '));
  }
}, 300000);
