// Functions that the scripts share. They use only Node's own modules, because they run before anything is installed.
import { execFileSync, spawn } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

export const root = join(dirname(fileURLToPath(import.meta.url)), '..');
const bin = (name) => join(root, 'node_modules', '.bin', name);
const quiet = { EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1' };

/** Runs a command to its end; resolves to its exit code and, unless shown, its output. */
export const run = (command, args, { show = false, env = {}, cwd = root } = {}) =>
  new Promise((resolve) => {
    const child = spawn(command, args, {
      cwd,
      env: { ...process.env, ...quiet, ...env },
      stdio: show ? 'inherit' : ['ignore', 'pipe', 'pipe'],
    });
    let output = '';
    child.stdout?.on('data', (text) => (output += text));
    child.stderr?.on('data', (text) => (output += text));
    child.on('error', (error) => resolve({ code: 1, output: String(error) }));
    child.on('close', (code) => resolve({ code: code ?? 1, output }));
  });

export const tool = (name, args, options) => run(bin(name), args, options);

const hashOf = (...files) => {
  const hash = createHash('sha256');
  for (const file of files) hash.update(readFileSync(join(root, file)));
  return hash.digest('hex');
};

/** Installs the packages if they are missing, or the lock file or a patch has changed. Then runs `fromPackages.mjs`. */
export const ensurePackages = async () => {
  const stamp = join(root, 'node_modules', '.installed');
  const patches = readdirSync(join(root, 'patches'))
    .filter((name) => name.endsWith('.patch'))
    .map((name) => join('patches', name));
  const wanted = hashOf('package-lock.json', ...patches);
  if (!existsSync(stamp) || readFileSync(stamp, 'utf8') !== wanted) {
    console.log('Installing packages…');
    const { code } = await run('npm', ['ci', '--no-audit', '--no-fund'], { show: true });
    if (code) process.exit(code);
    writeFileSync(stamp, wanted);
  }
  // An earlier installation may lack a file, or an icon that was added since.
  await import('./fromPackages.mjs');
};

const newest = (path) => {
  if (!existsSync(path)) return 0;
  const info = statSync(path);
  if (!info.isDirectory()) return info.mtimeMs;
  return Math.max(info.mtimeMs, ...readdirSync(path).map((name) => newest(join(path, name))));
};

const SOURCES = ['app', 'src', 'public', 'index.ts', 'app.json', 'metro.config.js', 'package-lock.json'];

/** Keeps the shared code from running at once: `app/start/sharedCode.web.ts` loads it after the first screen. */
const holdBackSharedCode = (page) => {
  const tag = /<script src="([^"]*__common[^"]*)" defer><\/script>/;
  return page.replace(tag, '<link id="shared-code" href="$1" />');
};

const FIRST_SCRIPT_PARTS = 3;

/** Splits the first script into parts, because a browser reads several scripts at the same time. */
const spreadFirstCode = (page) =>
  page.replace(/<script src="([^"]*\/)(index-[^"]*)" defer><\/script>/, (_, folder, name) => {
    const whole = join(root, 'dist', folder, name);
    let rest = readFileSync(whole, 'utf8');
    const size = rest.length / FIRST_SCRIPT_PARTS;
    rmSync(whole);
    return Array.from({ length: FIRST_SCRIPT_PARTS }, (_, part) => {
      // Each module begins on a new line.
      const end = part < FIRST_SCRIPT_PARTS - 1 ? rest.indexOf('\n__d(', size) : -1;
      writeFileSync(join(root, 'dist', folder, `${part}-${name}`), end < 0 ? rest : rest.slice(0, end));
      rest = end < 0 ? '' : rest.slice(end);
      return `<script src="${folder}${part}-${name}" defer></script>`;
    }).join('');
  });

/** Builds the application for the browser into `dist/` when its sources are newer. */
export const ensureWebBuild = async ({ show = true } = {}) => {
  const stamp = join(root, 'dist', '.built');
  if (newest(stamp) > Math.max(...SOURCES.map((name) => newest(join(root, name))))) return { code: 0, output: '' };
  if (show) console.log('Building…');
  const started = new Date();
  rmSync(join(root, 'dist'), { recursive: true, force: true });
  const result = await tool('expo', ['export', '--platform', 'web', '--output-dir', 'dist'], { show });
  if (!result.code) {
    const page = join(root, 'dist', 'index.html');
    writeFileSync(page, spreadFirstCode(holdBackSharedCode(readFileSync(page, 'utf8'))));
    writeFileSync(stamp, started.toISOString());
  }
  return result;
};

const found = (command) => {
  try {
    return execFileSync('which', [command], { encoding: 'utf8', stdio: ['ignore', 'pipe', 'ignore'] }).trim();
  } catch {
    return '';
  }
};

/** The first one has no windows. The tests need a third less time with it. */
const BROWSERS = ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];
const MAC_BROWSERS = [
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
];

const findBrowser = () =>
  process.env.CHROMIUM || BROWSERS.map(found).find(Boolean) || MAC_BROWSERS.find((path) => existsSync(path));

/** Its letters are as wide as those on phones. With wider ones, lines would break that fit there. */
const FONT_PACKAGE = 'fonts-liberation';
const hasFonts = () => existsSync('/usr/share/fonts/truetype/liberation');

/** Returns the path of a Chromium for the tests. Installs one if there is none, or if only the slower one is there. */
export const ensureBrowser = async () => {
  const hasBest = process.env.CHROMIUM || found(BROWSERS[0]);
  const missing = [...(hasBest ? [] : [BROWSERS[0]]), ...(hasFonts() ? [] : [FONT_PACKAGE])];
  if (missing.length && found('apt-get') && process.getuid?.() === 0) {
    console.log('Installing what the browser tests need…');
    await run('apt-get', ['update', '-qq']);
    // One by one: not every distribution has both.
    for (const name of missing) await run('apt-get', ['install', '-y', '-qq', '--no-install-recommends', name]);
  }
  if (findBrowser()) return findBrowser();
  console.log('Installing Chromium for the browser tests…');
  const { code } = await tool('playwright', ['install', 'chromium'], { show: true });
  if (code) throw new Error('No Chromium found: install one, or name it in the variable CHROMIUM.');
  const { chromium } = await import('@playwright/test');
  return chromium.executablePath();
};
