/// <reference types="node" />
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { createContext, Script } from 'node:vm';
import type { PhoneClock } from './clock';
import type { Platform } from './offered';

const BUNDLES = process.env.PHONE_BUNDLES ?? join(__dirname, '..', '..', 'dist', 'phone');

/** Returns the path of the bundle that `npm test` has built for this platform. */
export const bundlePath = (platform: Platform): string => {
  const folder = join(BUNDLES, '_expo', 'static', 'js', platform);
  return join(folder, readdirSync(folder).find((name) => name.endsWith('.js')) ?? '');
};

/** Removes what a phone's engine doesn't have, and lets dates follow the phone's clock. */
const LIMIT_TO_PHONE_FEATURES = `
  delete Array.prototype.toSorted;
  delete Array.fromAsync;
  delete Object.groupBy;
  delete Map.groupBy;
  delete Promise.withResolvers;
  delete globalThis.Iterator;
  for (const name of Object.getOwnPropertyNames(Intl)) {
    if (!['Collator', 'DateTimeFormat', 'NumberFormat', 'getCanonicalLocales'].includes(name)) delete Intl[name];
  }
  const { exec } = RegExp.prototype;
  RegExp.prototype.exec = function (text) {
    if (this.unicodeSets) throw new TypeError('The phone knows no regular expressions such as ' + this);
    return exec.call(this, text);
  };
  /** Phones read no dates such as "2026/12/25". */
  const readable = (given) => (typeof given === 'string' && given.includes('/') ? Number.NaN : given);
  globalThis.Date = class extends Date {
    constructor(...given) {
      super(...(given.length ? given.map(readable) : [Date.now()]));
    }
    static parse(text) {
      return super.parse(readable(text));
    }
    static now() {
      return phoneTime();
    }
  };
`;

/**
 * Runs the application's bundle in a context like a phone's, which lacks the globals of a browser or of Node.
 * `extraGlobals` are added to it.
 */
export const runBundle = (platform: Platform, clock: PhoneClock, extraGlobals: object) => {
  const context = createContext({
    phoneTime: () => Math.round(clock.now),
    HermesInternal: {
      hasPromise: () => true,
      enablePromiseRejectionTracker: () => {},
      getRuntimeProperties: () => ({}),
    },
    TextEncoder,
    atob,
    btoa,
    setTimeout: (work: (...given: unknown[]) => void, ms?: number, ...rest: unknown[]) =>
      clock.after(() => work(...rest), ms),
    setInterval: (work: () => void, ms = 0) => clock.after(work, ms, Math.max(1, ms)),
    clearTimeout: clock.drop,
    clearInterval: clock.drop,
    requestAnimationFrame: (work: (now: number) => void) => clock.after(() => work(clock.now), 16),
    cancelAnimationFrame: clock.drop,
    nativePerformanceNow: () => clock.now,
    ...extraGlobals,
  });
  new Script(LIMIT_TO_PHONE_FEATURES).runInContext(context);
  new Script(readFileSync(bundlePath(platform), 'utf8'), { filename: `${platform}.js` }).runInContext(context);
};
