#!/usr/bin/env node
// Adds or replaces texts of the catalogue: npm run -s text -- common.ok "OK" "确定" [key "English" "中文" …]
// With --home they go into the set of the home editions. --remove takes texts away: npm run -s text -- --remove KEY …
import { existsSync, mkdirSync, readdirSync, readFileSync, rmdirSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

const root = join(dirname(fileURLToPath(import.meta.url)), '..', 'app', 'core', 'text');
// Outside the sources: the bundler watches these, and ends when a folder is gone before it could look.
const lock = join(tmpdir(), 'network-app-texts.lock');
const args = process.argv.slice(2);
const set = args.includes('--home') ? 'home' : 'installer';
const removing = args.includes('--remove');
const entries = args.filter((a) => !a.startsWith('--'));
if (!entries.length || (!removing && entries.length % 3)) {
  console.error(
    'usage: npm run -s text -- [--home] KEY "English" "中文" …\n       npm run -s text -- [--home] --remove KEY …',
  );
  process.exit(2);
}

// `common` and `Common` are two namespaces, but one file name on many disks.
const fileOf = (namespace) => `${/^[A-Z]/.test(namespace) ? '_' : ''}${namespace}.json`;

/** Without a text the key is removed. */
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

/** Each language of a set has a module that names its namespaces. */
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
  for (let i = 0; i < entries.length; i += removing ? 1 : 3) {
    put('en', entries[i], removing ? undefined : entries[i + 1]);
    put('zh', entries[i], removing ? undefined : entries[i + 2]);
  }
  writeIndexes();
} finally {
  rmdirSync(lock);
}
