#!/usr/bin/env node
// npm test: types, lint, texts, phone projects, unit tests, then the browser tests, also with the bundles for phones, and
// some on a slow phone.
import { mkdtempSync, rmSync } from 'node:fs';
import { availableParallelism, tmpdir, totalmem } from 'node:os';
import { join } from 'node:path';
import { secondTriesOfJest, secondTriesOfPlaywright } from './secondTries.mjs';
import { ensureBrowser, ensurePackages, ensureWebBuild, run, tool } from './workshop.mjs';

await ensurePackages();
const CHROMIUM = await ensureBrowser();

const results = [];
/** `secondTries` returns the tests that passed only at their second try. */
const step = async (name, work, secondTries = () => []) => {
  const start = Date.now();
  const { code, output } = await work();
  results.push(!code);
  console.log(`${code ? 'FAILED' : 'passed'}  ${name}  (${Math.round((Date.now() - start) / 1000)} s)`);
  for (const test of secondTries()) console.log(`        only at the second try: ${test}`);
  if (code) console.log(output);
  return !code;
};

const reports = mkdtempSync(join(tmpdir(), 'network-studio-'));
const unitReport = join(reports, 'unit.json');
/** What a process of unit tests needs in the end. */
const UNIT_BYTES = 1.5e9;
/** Unit tests wait for a third of their time, so there are more processes than processors. */
const unitWorkers = Math.max(1, Math.min(Math.ceil(availableParallelism() * 1.4), Math.floor(totalmem() / UNIT_BYTES)));
const phones = ['--platform', 'android', '--platform', 'ios', '--no-bytecode', '--no-minify'];

const walkPhones = async () => {
  const isBuilt = await step('phone bundles', () => tool('expo', ['export', ...phones, '--output-dir', 'dist/phone']));
  if (isBuilt) await step('phone roads', () => tool('playwright', ['test', '-c', 'e2e/phone']));
};

await Promise.all([
  step('types', () => tool('tsc', ['--noEmit', '-p', '.'])),
  step('lint', () => tool('biome', ['check', '--error-on-warnings'])),
  step('texts', () => tool('tsx', ['scripts/checkTexts.ts'])),
  step('native projects', () => run('node', ['scripts/checkNativeProjects.mjs'])),
  step('web build', () => ensureWebBuild({ show: false })),
]);
await step(
  'unit tests',
  () =>
    tool('jest', ['--silent', `--maxWorkers=${unitWorkers}`, '--json', `--outputFile=${unitReport}`], {
      env: { CI: 'true' },
    }),
  () => secondTriesOfJest(unitReport),
);

/** `slow`: with phones four times slower than this machine. */
const walk = (name, slow) => {
  const report = join(reports, `${name}.json`);
  const env = { CHROMIUM, PLAYWRIGHT_JSON_OUTPUT_FILE: report, ...(slow && { SLOW: '4' }) };
  const tests = slow ? ['--grep', '@slowPhone'] : [];
  return step(
    name,
    () => tool('playwright', ['test', '--reporter=list,json', ...tests], { env }),
    () => secondTriesOfPlaywright(report),
  );
};
await Promise.all([walkPhones(), walk('browser roads')]);
await walk('slow phone', true);

rmSync(reports, { recursive: true });
const passed = results.filter(Boolean).length;
console.log(`${passed} passed, ${results.length - passed} failed`);
process.exit(passed === results.length ? 0 : 1);
