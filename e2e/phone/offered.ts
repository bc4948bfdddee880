/// <reference types="node" />
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';

export type Platform = 'android' | 'ios';

/** The names of methods, by native module. */
export type Offered = Map<string, Set<string>>;

const PACKAGES = join(__dirname, '..', '..', 'node_modules');

/** How sources in each language name a native module and its methods. */
const LANGUAGES = [
  {
    file: /\.(kt|swift)$/,
    module: /\b(?:Name\(|moduleName = )"(\w+)"/,
    method: /\b(?:(?:Async)?Function|Class)(?:<[^(]*>)?\(\s*"?(\w+)/g,
  },
  {
    file: /\.java$/,
    module: /(?:return|public static final String TAG =) "(\w+)";/,
    method: /@ReactMethod.*\s+public \w+ (\w+)\(/g,
  },
  { file: /\.mm?$/, module: /@implementation (\w+)/, method: /RCT_(?:EXPORT|REMAP)_METHOD\(\s*(\w+)/g },
  {
    file: /Native\w+\.(js|ts)$/,
    module: /TurboModuleRegistry\.get(?:Enforcing)?<.*>\(\s*'(\w+)'/,
    method: /^ +(?:\+|readonly )?(\w+)\??(?:: )?\(/gm,
  },
];

const filesBelow = (folder: string): string[] =>
  existsSync(folder) ? readdirSync(folder, { recursive: true }).map((name) => join(folder, `${name}`)) : [];

/** Returns the methods that each native module has on this platform, from the sources of the packages. */
export const offeredMethods = (platform: Platform): Offered => {
  const packages = readdirSync(PACKAGES).filter((name) => /^(expo|react-native-|native-)/.test(name));
  const folders = [...packages, '@react-native-community/netinfo'].flatMap((name) => [
    join(PACKAGES, name, platform === 'android' ? 'android/src/main' : 'ios'),
    ...(name.startsWith('expo') ? [] : [join(PACKAGES, name, 'src')]),
  ]);
  folders.push(join(PACKAGES, 'react-native', 'src', 'private'));

  const offered: Offered = new Map();
  for (const path of folders.flatMap(filesBelow)) {
    const language = LANGUAGES.find(({ file }) => file.test(path));
    if (!language) continue;
    const source = readFileSync(path, 'utf8');
    const name = language.module.exec(source)?.[1];
    const methods = [...source.matchAll(language.method)].map(([, method]) => `${method}`);
    if (name) offered.set(name, new Set([...(offered.get(name) ?? []), ...methods]));
  }
  return offered;
};

/**
 * Returns a stand-in for a native module. The real module's other methods can be called and do nothing; methods that it
 * doesn't have are missing here, too.
 */
export const withOffered = <Module extends object>(
  module: Module,
  offered: Set<string> | undefined,
  idle: (name: string) => unknown,
): Module =>
  new Proxy(module, {
    get: (target, key) => {
      const name = String(key);
      return name in target || !offered?.has(name) ? Reflect.get(target, key) : idle(name);
    },
  });
