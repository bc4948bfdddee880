#!/usr/bin/env node
// npm test: types, lint, texts, phone projects, unit tests, then the browser tests, also with the bundles for phones.
import { ensureBrowser, ensurePackages, ensureWebBuild, run, tool } from './workshop.mjs';

await ensurePackages();
const CHROMIUM = await ensureBrowser();

const results = [];
const step = async (name, work) => {
  const start = Date.now();
  const { code, output } = await work();
  results.push(!code);
  console.log(`${code ? 'FAILED' : 'passed'}  ${name}  (${Math.round((Date.now() - start) / 1000)} s)`);
  if (code) console.log(output);
  return !code;
};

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
await step('unit tests', () => tool('jest', ['--silent'], { env: { CI: 'true' } }));
await Promise.all([walkPhones(), step('browser roads', () => tool('playwright', ['test'], { env: { CHROMIUM } }))]);

const passed = results.filter(Boolean).length;
console.log(`${passed} passed, ${results.length - passed} failed`);
process.exit(passed === results.length ? 0 : 1);
