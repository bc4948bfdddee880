#!/usr/bin/env node
// Copies what the application needs of packages: the code of the libraries for charts and documents, because web pages
// inside the application can't import packages; the outlines of the icons and logos that `outlineNames.json` and
// `makers.json` name; and the licences, which have to come along with the libraries. Runs after each installation and
// before each start and test.
import { existsSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import icons from '@mdi/js';

const root = join(dirname(fileURLToPath(import.meta.url)), '..');
const read = (path) => readFileSync(join(root, path), 'utf8');

/** Leaves a file alone if it stays the same: a newer file would cause a new build. */
const write = (path, content) => {
  const text = JSON.stringify(content);
  if (!existsSync(join(root, path)) || read(path) !== text) writeFileSync(join(root, path), text);
};

const outline = (name) => {
  const path = icons[`mdi-${name}`.replace(/-(.)/g, (_, letter) => letter.toUpperCase())];
  if (!path) throw new Error(`outlineNames.json: "${name}" is no icon of https://pictogrammers.com/library/mdi/`);
  return [name, path];
};
const names = JSON.parse(read('app/components/icon/outlineNames.json'));
write('app/components/icon/packageOutlines.json', Object.fromEntries(names.map(outline)));

const clients = 'app/features/clients/terminals';
const logo = ([maker, name]) => [maker, / d="([^"]+)"/.exec(read(`node_modules/simple-icons/icons/${name}.svg`))[1]];
write(
  `${clients}/makerLogos.json`,
  Object.fromEntries(Object.entries(JSON.parse(read(`${clients}/makers.json`))).map(logo)),
);

/** Returns a library's code, escaped to stand between two script tags. */
const library = (path) =>
  read(`node_modules/${path}`).trim().replaceAll('</script', '<\\/script').replaceAll('<!--', '<\\!--');
write('app/components/chart/chartLibrary.json', { text: library('echarts/dist/echarts.common.min.js') });

const documents = ['pdf.worker', 'pdf'].map((part) => library(`pdfjs-dist/legacy/build/${part}.min.mjs`));
write('app/features/schemes/delivery/pdf/pdfLibrary.json', {
  text: documents.map((part) => `<script type="module">${part}</script>`).join('\n'),
});

/** Joins the lines of each paragraph: phones have narrower ones. */
const unwrapped = (text) =>
  text
    .trim()
    .split(/\n\s*\n/)
    .map((paragraph) => paragraph.trim().replace(/\s+/g, ' '))
    .join('\n\n');

const licenceOf = (name) => {
  const folder = `node_modules/${name}`;
  const files = readdirSync(join(root, folder)).filter((file) => /^(licen[cs]e|notice)(\.|$)/i.test(file));
  return files.map((file) => unwrapped(read(`${folder}/${file}`))).join('\n\n');
};
const copied = ['@mdi/js', 'pdfjs-dist', 'simple-icons'];
const libraries = [...Object.keys(JSON.parse(read('package.json')).dependencies), ...copied].sort();
write(
  'app/features/appPages/licences.json',
  libraries.map((name) => ({ name, text: licenceOf(name) })),
);
