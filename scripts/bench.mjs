#!/usr/bin/env node
// npm run bench: measures the application's speed, and compares it with simple pages in the same run.
import { ensurePackages, tool } from './workshop.mjs';

await ensurePackages();
const { measureStart } = await import('./bench/start.mjs');
await measureStart();
const { measureProjects } = await import('./bench/projects.mjs');
await measureProjects();
const { measureSite } = await import('./bench/site.mjs');
await measureSite();
const { code } = await tool('jest', ['--config', 'jest.bench.config.js', '--runInBand'], { show: true });
process.exit(code);
