// Measures how soon the page of a site with 500 devices and 2,000 clients shows its state, and then its clients, beside
// a site with three devices. Then measures scrolling in its list of clients.
import { spawn } from 'node:child_process';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import { ensureBrowser, ensureWebBuild, root } from '../workshop.mjs';
import { beside } from './median.mjs';
import { DOUBLE_PRESS_MS, openPlainPage } from './plainPage.mjs';
import { scroll } from './scroll.mjs';

const ROUNDS = 16;

/** After this, the application reads everything again. */
const PAUSE_MS = 5500;

const account = 'installer@example.com';
const password = 'Network-2026';

const LARGE_SITE_ID = 1850;

/** By then the phone has stored what the page has read. A stored network has more to draw. */
const STORE_DELAY_MS = 2000;

/**
 * The least memory that Node keeps for new objects. Otherwise it would free it in idle seconds, and the next answers of
 * the simulated cloud would wait for it.
 */
const NEW_OBJECTS_MB = 16;

const serve = async (port) => {
  const child = spawn(
    process.execPath,
    [`--min-semi-space-size=${NEW_OBJECTS_MB}`, '--import', 'tsx', 'simulator/main.ts'],
    {
      cwd: root,
      env: { ...process.env, PORT: `${port}`, SITE: 'wide', WEB_FOLDER: join(root, 'dist') },
    },
  );
  await new Promise((resolve) => child.stdout.once('data', resolve));
  return { url: `http://localhost:${port}/?edition=intl&lang=en`, stop: () => child.kill() };
};

/**
 * Waits, and keeps the simulated cloud busy meanwhile: after idle seconds its next answer would take most of the
 * measured time. A real cloud is never idle.
 */
const pauseAwake = async (url, time) => {
  const ask = async (path, body) => {
    const headers = { 'content-type': 'application/json' };
    const answer = await fetch(new URL(path, url), { method: 'POST', headers, body: JSON.stringify(body) });
    return answer.json();
  };
  const { key } = await ask('/cloud/cx/login/password', { account, password });
  const route = `/logbiz/api/network/current/user/detail/all?group_id=${LARGE_SITE_ID}&access_token=`;
  for (const end = Date.now() + time; Date.now() < end; await pause(100)) {
    const { list } = await ask(`/cloud/cx/proxy/nimbo/key/${key}`, { method: 'GET', route, data: {} });
    if (!list?.length) throw new Error('The large site has another number.');
  }
};

const signIn = async (page) => {
  await page.waitForButton('Sign in');
  await pause(PAUSE_MS);
  await page.press('Sign in');
  await page.fill('Email address', account);
  await page.fill('Password', password);
  await pause(DOUBLE_PRESS_MS);
  await page.press('Sign in');
  await page.waitForButton('Corner Shop, ');
};

/**
 * Opens a network. Returns how long its page takes to show what is online (`state`), and the clients as well (`all`).
 * Both contain `cloud`, the slowest answer of the simulated cloud.
 */
const open = async (page, url, name) => {
  await pause(STORE_DELAY_MS);
  await page.reload();
  await pauseAwake(url, PAUSE_MS);
  await page.press(`${name}, `);
  await page.waitForButton('Manage through the cloud');
  await pause(DOUBLE_PRESS_MS);
  return page.evaluate(async () => {
    const isShown = (label) => [...document.querySelectorAll('[role="button"]')].some((b) => label.test(b.textContent));
    performance.clearResourceTimings();
    const start = performance.now();
    buttonOf('Manage through the cloud').click();
    const shows = async (label) => {
      while (!isShown(label)) await new Promise(requestAnimationFrame);
      return performance.now() - start;
    };
    const times = { state: await shows(/^Devices online\d/), all: await shows(/^Clients now\d/) };
    const answers = performance.getEntriesByType('resource').map((one) => one.responseStart - one.requestStart);
    return { ...times, cloud: Math.max(...answers) };
  });
};

/**
 * Measures how long the page of a network with 500 devices takes, beside that of one with 3, and prints the results.
 */
export const measureSite = async () => {
  const { code, output } = await ensureWebBuild({ show: false });
  if (code) throw new Error(output);
  const server = await serve(5075);
  const page = await openPlainPage(await ensureBrowser(), server.url);
  try {
    await signIn(page);
    const names = ['Grand Resort', 'Corner Shop'];
    const times = names.map(() => []);
    for (let round = 0; round < ROUNDS; round++) {
      for (const [i, name] of names.entries()) {
        const time = await open(page, server.url, name);
        // In the first round the page's code is still being fetched.
        if (round) times[i].push(time);
      }
    }
    const figures = { state: 'its state', all: 'state and clients', cloud: "of that the cloud's slowest answer" };
    for (const [what, label] of Object.entries(figures)) {
      const [large, small] = times.map((list) => list.map((time) => time[what]));
      console.log(`page of a site with 500 devices, ${label}: ${beside(large, 'with 3', small)}`);
    }
    await open(page, server.url, 'Grand Resort');
    await pause(DOUBLE_PRESS_MS);
    await page.press('Clients now');
    await pause(2000);
    const { blank, slow } = await scroll(page, 3);
    console.log(
      `its list of clients, slower frames of a scroll: ${slow.toFixed(0)} ms; blank: ${(blank * 100).toFixed(0)} %`,
    );
  } finally {
    await page.close();
    server.stop();
  }
};
