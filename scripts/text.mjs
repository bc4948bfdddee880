#!/usr/bin/env node
// Adds or replaces texts of the catalogue in the given languages, and names the languages that are still missing:
//   npm run -s text -- common.ok en="OK" zh="确定" ru="ОК" … [KEY en=… …]
// With --home they go into the set of the home editions. --remove deletes texts: npm run -s text -- --remove KEY …
import { existsSync, mkdirSync, readdirSync, readFileSync, rmdirSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

const root = join(dirname(fileURLToPath(import.meta.url)), '..', 'app', 'core', 'text');
// Outside the sources: the bundler watches those, and crashes if a folder disappears before it has read it.
const lock = join(tmpdir(), 'network-app-texts.lock');
const languages = readdirSync(join(root, 'installer')).sort();
const args = process.argv.slice(2);
const set = args.includes('--home') ? 'home' : 'installer';
const removing = args.includes('--remove');

/** The keys, with their texts by language. */
const entries = [];
for (const arg of args.filter((otherArg) => !otherArg.startsWith('--'))) {
  const [, language, text] = /^([a-z]{2})=(.*)$/s.exec(arg) ?? [];
  if (!language) entries.push({ key: arg, texts: {} });
  else if (languages.includes(language) && entries.length) entries.at(-1).texts[language] = text;
  else throw new Error(`${arg}: the languages are ${languages.join(', ')}, and a key comes first`);
}
if (!entries.length || entries.some(({ texts }) => !removing && !Object.keys(texts).length)) {
  console.error(
    'usage: npm run -s text -- [--home] KEY en="English" zh="中文" … [KEY …]\n       npm run -s text -- [--home] --remove KEY …',
  );
  process.exit(2);
}

// `common` and `Common` are two namespaces, but one file name on many disks.
const fileOf = (namespace) => `${/^[A-Z]/.test(namespace) ? '_' : ''}${namespace}.json`;

/** Writes a text of a language into its file, or removes the key if `text` is undefined. An empty file is deleted. */
const put = (language, key, text) => {
  const [namespace, ...path] = key.split('.');
  const file = join(root, set, language, fileOf(namespace));
  const tree = existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : {};
  const last = path.pop();
  if (!namespace || !last) throw new Error(`${key}: a key is a namespace, a dot and a name`);
  let group = tree;
  for (const name of path) {
    group[name] ??= {};
    group = group[name];
  }
  if (text === undefined) delete group[last];
  else group[last] = text;
  if (Object.keys(tree).length) writeFileSync(file, `${JSON.stringify(sorted(tree), null, 2)}\n`);
  else rmSync(file, { force: true });
};

const sorted = (tree) =>
  Object.fromEntries(
    Object.keys(tree)
      .sort((a, b) => (a < b ? -1 : 1))
      .map((key) => [key, typeof tree[key] === 'object' ? sorted(tree[key]) : tree[key]]),
  );

/** Writes the `index.ts` of each language, which exports its namespaces. */
const writeIndexes = () => {
  for (const each of ['installer', 'home']) {
    for (const language of readdirSync(join(root, each))) {
      const names = readdirSync(join(root, each, language))
        .filter((name) => name.endsWith('.json'))
        .sort((a, b) => (a.toLowerCase() < b.toLowerCase() ? -1 : 1))
        .map((name) => name.replace(/^_|\.json$/g, ''));
      const lines = names.map((name) => `export { default as ${name} } from './${fileOf(name)}';`);
      const file = join(root, each, language, 'index.ts');
      const text = `${lines.join('\n') || 'export {};'}\n`;
      if (!existsSync(file) || readFileSync(file, 'utf8') !== text) writeFileSync(file, text);
    }
  }
};

const wait = new Int32Array(new SharedArrayBuffer(4));
for (let tries = 0; ; tries++) {
  try {
    mkdirSync(lock);
    break;
  } catch (error) {
    if (tries > 200) throw new Error(`${lock} is held; remove it when nothing else runs`, { cause: error });
    Atomics.wait(wait, 0, 0, 50);
  }
}
try {
  for (const { key, texts } of entries) {
    for (const language of removing ? languages : Object.keys(texts)) put(language, key, texts[language]);
    const silent = removing ? [] : languages.filter((language) => !(language in texts));
    if (silent.length) console.log(`${key}: nothing new in ${silent.join(', ')}`);
  }
  writeIndexes();
} finally {
  rmdirSync(lock);
}
