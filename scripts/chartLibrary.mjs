#!/usr/bin/env node
// Writes the text of the chart library into the module from which the chart page takes it: a page inside the
// application has no other way to the packages. Runs after each installation.
import { readFileSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

const root = join(dirname(fileURLToPath(import.meta.url)), '..');
const library = readFileSync(join(root, 'node_modules/echarts/dist/echarts.common.min.js'), 'utf8');
// It stands between two script tags.
const text = library.trim().replaceAll('</script', '<\\/script').replaceAll('<!--', '<\\!--');
writeFileSync(join(root, 'app/components/chart/chartLibrary.json'), JSON.stringify({ text }));
