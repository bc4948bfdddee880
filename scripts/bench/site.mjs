// How soon the page of a site with 500 devices and 2,000 clients shows its state, and then who is there, beside that of
// one with three devices; and whether its list of clients keeps up with scrolling.
import { spawn } from 'node:child_process';
import { join } from 'node:path';
import { chromium } from '@playwright/test';
import { ensureBrowser, ensureWebBuild, root } from '../workshop.mjs';
import { beside } from './median.mjs';
import { scroll } from './scroll.mjs';

const ROUNDS = 16;

/** Longer than the application relies on what it has just read. */
const PAUSE = 5500;

/** Until what the page has read stands on the phone. A network that is known from before has more to draw. */
const KEPT = 2000;

const serve = async (port) => {
  const child = spawn(process.execPath, ['--import', 'tsx', 'simulator/main.ts'], {
    cwd: root,
    env: { ...process.env, PORT: `${port}`, SITE: 'wide', WEB_FOLDER: join(root, 'dist') },
  });
  await new Promise((resolve) => child.stdout.once('data', resolve));
  return { url: `http://localhost:${port}/?edition=intl&lang=en`, stop: () => child.kill() };
};

const signIn = async (page, url) => {
  await page.goto(url);
  await page.getByRole('button', { name: 'Sign in' }).click();
  await page.getByPlaceholder('Email').fill('installer@example.com');
  await page.getByPlaceholder('Password').fill('Network-2026');
  await page.getByRole('button', { name: 'Sign in' }).last().click();
  await page.getByRole('button', { name: 'Corner Shop, ' }).waitFor();
};

/**
 * How long after opening a network its page shows what is online, and that together with who is there; and how long the
 * simulated cloud took for its slowest answer, which is in those times.
 */
const open = async (page, name) => {
  await page.waitForTimeout(KEPT);
  await page.reload();
  await page.waitForTimeout(PAUSE);
  await page.getByRole('button', { name: `${name}, ` }).click();
  const way = page.getByRole('button', { name: 'Manage through the cloud' });
  await way.waitFor();
  // Timed in the page itself: the driver's own waits are coarse.
  return way.evaluate(async (button) => {
    const isShown = (label) => [...document.querySelectorAll('[role="button"]')].some((b) => label.test(b.textContent));
    performance.clearResourceTimings();
    const start = performance.now();
    button.click();
    const shows = async (label) => {
      while (!isShown(label)) await new Promise(requestAnimationFrame);
      return performance.now() - start;
    };
    const times = { state: await shows(/^Devices online\d/), all: await shows(/^Clients now\d/) };
    const answers = performance.getEntriesByType('resource').map((one) => one.responseStart - one.requestStart);
    return { ...times, cloud: Math.max(...answers) };
  });
};

export const measureSite = async () => {
  const { code, output } = await ensureWebBuild({ show: false });
  if (code) throw new Error(output);
  const server = await serve(5075);
  const browser = await chromium.launch({ executablePath: await ensureBrowser() });
  try {
    const page = await browser.newPage({ viewport: { width: 390, height: 844 } });
    await signIn(page, server.url);
    const names = ['Grand Resort', 'Corner Shop'];
    const times = names.map(() => []);
    for (let round = 0; round < ROUNDS; round++) {
      for (const [i, name] of names.entries()) {
        const time = await open(page, name);
        // The first time the page's own code is still fetched.
        if (round) times[i].push(time);
      }
    }
    const figures = { state: 'its state', all: 'state and clients', cloud: "of that the cloud's slowest answer" };
    for (const [what, label] of Object.entries(figures)) {
      const [large, small] = times.map((list) => list.map((time) => time[what]));
      console.log(`page of a site with 500 devices, ${label}: ${beside(large, 'with 3', small)}`);
    }
    await open(page, 'Grand Resort');
    await page.getByRole('button', { name: /^Clients now/ }).click();
    await page.getByPlaceholder(/^Search clients/).waitFor();
    await page.waitForTimeout(500);
    const { blank, slow } = await scroll(page, 3);
    console.log(
      `its list of clients, slower frames of a scroll: ${slow.toFixed(0)} ms; blank: ${(blank * 100).toFixed(0)} %`,
    );
  } finally {
    await browser.close();
    server.stop();
  }
};
