// How long from opening the page to the first screen, beside an application with the same libraries and an empty one.
import { spawn } from 'node:child_process';
import { join } from 'node:path';
import { chromium } from '@playwright/test';
import { ensureBrowser, ensureWebBuild, root, run } from '../workshop.mjs';

const ROUNDS = 15;
const empty = join(root, 'scripts', 'bench', 'empty');

const serve = async (port, folder) => {
  const child = spawn(join(root, 'node_modules', '.bin', 'tsx'), ['simulator/main.ts'], {
    cwd: root,
    env: { ...process.env, PORT: String(port), WEB_FOLDER: folder },
  });
  await new Promise((resolve) => child.stdout.once('data', resolve));
  return { url: `http://localhost:${port}/`, stop: () => child.kill() };
};

const median = (numbers) => numbers.sort((a, b) => a - b)[Math.floor(numbers.length / 2)];

export const measureStart = async () => {
  const built = await Promise.all([
    ensureWebBuild({ show: false }),
    run(join(root, 'node_modules', '.bin', 'expo'), ['export', '--platform', 'web', '--output-dir', 'dist'], {
      cwd: empty,
    }),
  ]);
  for (const { code, output } of built) if (code) throw new Error(output);
  const servers = await Promise.all([serve(5071, join(root, 'dist')), serve(5072, join(empty, 'dist'))]);
  const browser = await chromium.launch({ executablePath: await ensureBrowser() });
  const times = servers.map(() => []);
  try {
    for (let round = 0; round < ROUNDS; round++) {
      for (const [i, { url }] of servers.entries()) {
        const page = await browser.newPage();
        await page.goto(url, { waitUntil: 'commit' });
        await page.getByTestId('first-screen').waitFor({ state: 'visible' });
        times[i].push(await page.evaluate(() => performance.now()));
        await page.close();
      }
    }
  } finally {
    await browser.close();
    for (const { stop } of servers) stop();
  }
  const [ours, bare] = times.map(median);
  console.log(
    `first screen: ${ours.toFixed(0)} ms; empty application: ${bare.toFixed(0)} ms; ratio ${(ours / bare).toFixed(2)}`,
  );
};
