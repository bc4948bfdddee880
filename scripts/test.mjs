#!/usr/bin/env node
// npm test: types, lint, texts, phone projects, unit tests, the web and Android bundles, then the roads in a real browser.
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
};

const android = ['export', '--platform', 'android', '--no-bytecode', '--no-minify', '--output-dir', 'dist/android'];

await Promise.all([
  step('types', () => tool('tsc', ['--noEmit', '-p', '.'])),
  step('lint', () => tool('biome', ['check', '--error-on-warnings'])),
  step('texts', () => tool('tsx', ['scripts/checkTexts.ts'])),
  step('native projects', () => run('node', ['scripts/checkNativeProjects.mjs'])),
  step('web build', () => ensureWebBuild({ show: false })),
]);
await step('unit tests', () => tool('jest', ['--silent'], { env: { CI: 'true' } }));
await step('Android bundle', () => tool('expo', android));
await step('browser roads', () => tool('playwright', ['test'], { env: { CHROMIUM } }));

const passed = results.filter(Boolean).length;
console.log(`${passed} passed, ${results.length - passed} failed`);
process.exit(passed === results.length ? 0 : 1);
