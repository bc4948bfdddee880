import { existsSync } from 'node:fs';
import { availableParallelism } from 'node:os';
import { defineConfig } from '@playwright/test';

const browsers = ['/usr/bin/chromium-headless-shell', '/usr/bin/chromium'];
const patience = Number(process.env.SLOW ?? 1) > 1 ? 2 : 1;
const port = process.env.PORT ?? '5067';

export default defineConfig({
  testDir: 'e2e',
  fullyParallel: true,
  // Roads wait for devices half of their time.
  workers: Math.ceil(availableParallelism() * 0.75),
  retries: process.env.CI ? 1 : 0,
  reporter: 'list',
  // Other work on the same machine makes a road slow, not wrong. So do slow phones, which `SLOW=4` sets.
  timeout: 120000 * patience,
  expect: { timeout: 15000 * patience },
  // A simulator of its own, which serves what has been built; or what runs already at BASE_URL.
  webServer: process.env.BASE_URL
    ? undefined
    : {
        command: 'npx tsx simulator/main.ts',
        env: { PORT: port, SPEED: '5' },
        url: `http://localhost:${port}/settings.js`,
        reuseExistingServer: !process.env.CI,
      },
  use: {
    baseURL: process.env.BASE_URL ?? `http://localhost:${port}`,
    // Long before the road's own time, so that a lost press says where.
    actionTimeout: 60000 * patience,
    viewport: { width: 390, height: 844 },
    screenshot: 'only-on-failure',
    launchOptions: {
      executablePath: process.env.CHROMIUM ?? browsers.find((path) => existsSync(path)),
      args: [
        '--disable-background-networking',
        '--no-first-run',
        '--disable-quic',
        '--disable-component-update',
        '--disable-sync',
        // A road is over before the optimising compilers have paid off.
        '--js-flags=--no-opt --no-maglev',
      ],
    },
  },
});
