// Measures how soon the project list shows its first rows with 5,000 networks, beside one with 20: after signing in,
// and when the application is opened again. Then measures scrolling, beside a plain list, and searching.
import { spawn } from 'node:child_process';
import { join } from 'node:path';
import { chromium } from '@playwright/test';
import { ensureBrowser, ensureWebBuild, root } from '../workshop.mjs';
import { beside, median } from './median.mjs';
import { DOUBLE_PRESS_MS } from './plainPage.mjs';
import { scroll } from './scroll.mjs';

const ROUNDS = 11;
const PROJECT_COUNTS = [5000, 20];

const serve = async (port, networks) => {
  const child = spawn(join(root, 'node_modules', '.bin', 'tsx'), ['simulator/main.ts'], {
    cwd: root,
    env: { ...process.env, PORT: `${port}`, SITE: 'large', NETWORKS: `${networks}`, WEB_FOLDER: join(root, 'dist') },
  });
  await new Promise((resolve) => child.stdout.once('data', resolve));
  return { url: `http://localhost:${port}/?edition=intl&lang=en`, stop: () => child.kill() };
};

const rows = (page) => page.getByRole('button', { name: /^More about / });

const PHONE = { viewport: { width: 390, height: 844 } };

/** Signs in on a new phone. Returns how long it takes until the first rows are shown. */
const signIn = async (page, url) => {
  await page.goto(url);
  await page.getByRole('button', { name: 'Sign in' }).click();
  await page.getByPlaceholder('Email').fill('installer@example.com');
  await page.getByPlaceholder('Password').fill('Network-2026');
  await page.waitForTimeout(DOUBLE_PRESS_MS);
  const start = performance.now();
  await page.getByRole('button', { name: 'Sign in' }).last().click();
  await rows(page).first().waitFor();
  return performance.now() - start;
};

/** Waits until the phone has every network. */
const settle = async (page, networks) => {
  const count = async () =>
    Number(/\d+/.exec((await page.getByRole('tab', { name: /^Mine/ }).textContent()) ?? '')?.[0]);
  while ((await count()) < networks) await page.waitForTimeout(200);
  // The records are written to the phone's storage after they are shown.
  await page.waitForTimeout(networks > 1000 ? 8000 : 1000);
};

/** Opens the application again. Returns how long it takes until the first rows are shown. */
const firstRows = async (page) => {
  await page.reload({ waitUntil: 'commit' });
  await rows(page).first().waitFor();
  return page.evaluate(() => performance.now());
};

/** Types a word into the search. Returns the milliseconds until the list has answered each letter. */
const measureTyping = async (page, word) => {
  const field = page.getByRole('searchbox');
  const times = [];
  for (const end of [...word].keys()) {
    const typed = word.slice(0, end + 1);
    times.push(
      await field.evaluate(async (input, text) => {
        const names = () => [...document.querySelectorAll('[aria-label^="More about "]')].map((e) => e.ariaLabel);
        const start = performance.now();
        Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value').set.call(input, text);
        input.dispatchEvent(new Event('input', { bubbles: true }));
        const isAnswered = () => names().every((name) => name.toLowerCase().includes(text)) && names().length;
        while (!isAnswered() && performance.now() - start < 5000) await new Promise(requestAnimationFrame);
        return performance.now() - start;
      }, typed),
    );
  }
  await field.fill('');
  return times;
};

/** The same number of cards without an application. */
const plainList = `<div style="height: 650px; overflow: auto">${Array.from(
  { length: 5000 },
  (_, i) => `<div role="button" aria-label="More about ${i}" style="height: 100px; margin: 12px; border-radius: 14px;
    background: #eee"><b>Harbor Hotel ${i}</b> Online<hr>1/1 2/2</div>`,
).join('')}</div>`;

/**
 * Measures the list of projects with 5,000 and with 20 of them, and prints the results: the first projects, scrolling,
 * and the search.
 */
export const measureProjects = async () => {
  const { code, output } = await ensureWebBuild({ show: false });
  if (code) throw new Error(output);
  const servers = await Promise.all(PROJECT_COUNTS.map((networks, i) => serve(5073 + i, networks)));
  const browser = await chromium.launch({ executablePath: await ensureBrowser() });
  try {
    const pages = [];
    const signedIn = servers.map(() => []);
    for (let round = 0; round < 5; round++) {
      for (const [i, { url }] of servers.entries()) {
        await pages[i]?.context().close();
        pages[i] = await browser.newPage(PHONE);
        signedIn[i].push(await signIn(pages[i], url));
      }
    }
    console.log(`first projects after signing in, of 5,000: ${beside(signedIn[0], 'of 20', signedIn[1])}`);
    for (const [i, page] of pages.entries()) await settle(page, PROJECT_COUNTS[i]);
    const times = pages.map(() => []);
    for (let round = 0; round < ROUNDS; round++) {
      for (const [i, page] of pages.entries()) {
        // Let the page finish first, as a user would: a page that is reloaded while it works still blocks the storage.
        await page.waitForTimeout(2000);
        times[i].push(await firstRows(page));
      }
    }
    console.log(`first projects of 5,000: ${beside(times[0], 'of 20', times[1])}`);
    const [large] = pages;
    const plain = await browser.newPage(PHONE);
    await plain.setContent(plainList);
    const bare = await scroll(plain, 2);
    await large.bringToFront();
    const { blank, slow } = await scroll(large, 2);
    console.log(
      `slower frames of a scroll: ${slow.toFixed(0)} ms; plain list: ${bare.slow.toFixed(0)} ms; blank: ${(blank * 100).toFixed(0)} %`,
    );
    const answers = await measureTyping(large, 'hotel 42');
    console.log(
      `search among 5,000, per letter: ${median(answers).toFixed(0)} ms, at most ${Math.max(...answers).toFixed(0)} ms`,
    );
  } finally {
    await browser.close();
    for (const { stop } of servers) stop();
  }
};
