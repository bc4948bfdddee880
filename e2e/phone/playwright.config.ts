/// <reference types="node" />
import { defineConfig } from '@playwright/test';

/** `npx playwright test -c e2e/phone` tests the phones' bundles that `npm test` built last. It needs no browser. */
export default defineConfig({
  testMatch: 'roads.ts',
  fullyParallel: true,
  outputDir: '../../test-results/phone',
  reporter: 'list',
  timeout: 120000,
});
