// Measures how long the page takes to show its first screen, beside an empty application with the same libraries.
import { spawn } from 'node:child_process';
import { join } from 'node:path';
import { chromium } from '@playwright/test';
import { ensureBrowser, ensureWebBuild, root, run } from '../workshop.mjs';
import { beside } from './median.mjs';

const ROUNDS = 30;
const empty = join(root, 'scripts', 'bench', 'empty');

const serve = async (port, folder) => {
  const child = spawn(join(root, 'node_modules', '.bin', 'tsx'), ['simulator/main.ts'], {
    cwd: root,
    env: { ...process.env, PORT: String(port), WEB_FOLDER: folder },
  });
  await new Promise((resolve) => child.stdout.once('data', resolve));
  return { url: `http://localhost:${port}/`, stop: () => child.kill() };
};

const FIRST_SCREEN_TIME = `document.querySelector('[data-testid="first-screen"]') &&
  performance.getEntriesByName('first-contentful-paint')[0]?.startTime`;

/**
 * Returns when a new user sees the first screen, in milliseconds. The page isn't driven as in the browser tests: while
 * a tool is attached, the browser searches the whole script at each exception, even a caught one.
 */
const firstScreen = async (browser, url) => {
  const tool = await browser.newBrowserCDPSession();
  const { browserContextId } = await tool.send('Target.createBrowserContext');
  const { targetId } = await tool.send('Target.createTarget', { url: 'about:blank', browserContextId });
  const { sessionId } = await tool.send('Target.attachToTarget', { targetId });
  const sendCommand = async (method, params) => {
    const answer = new Promise((resolve) => tool.once('Target.receivedMessageFromTarget', resolve));
    await tool.send('Target.sendMessageToTarget', { sessionId, message: JSON.stringify({ id: 1, method, params }) });
    return JSON.parse((await answer).message).result;
  };
  await sendCommand('Page.navigate', { url });
  let time;
  for (const end = Date.now() + 30000; !time && Date.now() < end; ) {
    // Each question disturbs the page, so the first one comes when the screen should be there.
    await new Promise((resolve) => setTimeout(resolve, 1500));
    time = (await sendCommand('Runtime.evaluate', { expression: FIRST_SCREEN_TIME })).result.value;
  }
  await tool.send('Target.disposeBrowserContext', { browserContextId });
  await tool.detach();
  if (!time) throw new Error(`${url} shows no first screen`);
  return time;
};

/**
 * Measures how long the application takes to show its first screen, beside an empty application, and prints the result.
 */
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
        times[i].push(await firstScreen(browser, url));
      }
    }
  } finally {
    await browser.close();
    for (const { stop } of servers) stop();
  }
  const [ours, bare] = times;
  console.log(`first screen: ${beside(ours, 'empty application', bare)}`);
};
