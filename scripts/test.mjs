#!/usr/bin/env node
// npm test: types, lint, texts, phone projects, unit tests, then the browser tests, also with the bundles for phones.
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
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
const roadReport = join(reports, 'roads.json');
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
  () => tool('jest', ['--silent', '--json', `--outputFile=${unitReport}`], { env: { CI: 'true' } }),
  () => secondTriesOfJest(unitReport),
);
await Promise.all([
  walkPhones(),
  step(
    'browser roads',
    () =>
      tool('playwright', ['test', '--reporter=list,json'], {
        env: { CHROMIUM, PLAYWRIGHT_JSON_OUTPUT_FILE: roadReport },
      }),
    () => secondTriesOfPlaywright(roadReport),
  ),
]);

rmSync(reports, { recursive: true });
const passed = results.filter(Boolean).length;
console.log(`${passed} passed, ${results.length - passed} failed`);
process.exit(passed === results.length ? 0 : 1);
