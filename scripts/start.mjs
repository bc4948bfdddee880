#!/usr/bin/env node
// npm start: builds what has changed, starts the simulator and serves the application from it.
// npm run dev: the same with a bundler behind it that reloads the page on each change.
import { spawn } from 'node:child_process';
import { join } from 'node:path';
import { ensurePackages, ensureWebBuild, root } from './workshop.mjs';

const dev = process.argv.includes('--dev');
const port = process.env.PORT ?? '5066';
const bundlerPort = process.env.BUNDLER_PORT ?? '8081';

await ensurePackages();
if (!dev) {
  const { code } = await ensureWebBuild();
  if (code) process.exit(code);
}

const start = (name, args, env = {}) => {
  const child = spawn(join(root, 'node_modules', '.bin', name), args, {
    cwd: root,
    stdio: 'inherit',
    env: { ...process.env, EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1', ...env },
  });
  child.on('exit', (code) => process.exit(code ?? 0));
  process.on('exit', () => child.kill());
  return child;
};

if (dev) start('expo', ['start', '--port', bundlerPort], { CI: '0', BROWSER: 'none' });
start(
  'tsx',
  [...(dev ? ['watch', '--clear-screen=false', '--include', 'simulator/**/*.ts'] : []), 'simulator/main.ts'],
  {
    PORT: port,
    ...(dev ? { DEV_SERVER: `http://localhost:${bundlerPort}` } : {}),
  },
);
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => process.exit(0));
