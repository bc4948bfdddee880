/// <reference types="node" />
import { webcrypto } from 'node:crypto';
import { EventEmitter as Emitter } from 'node:events';
import { type Offered, withOffered } from './offered';

/** What a phone keeps when the application ends. */
export type Kept = { storage: Map<string, string>; secure: Map<string, string> };

class EventEmitter extends Emitter {
  // @ts-expect-error Expo's answers with the subscription.
  addListener(name: string, listener: () => void) {
    // Calls `on` and not `addListener`, which would call itself here. Node's `on` still points to
    // the original method.
    this.on(name, listener);
    // `off` needs the same function that was given to `on`, so the subscription holds on to the
    // listener.
    return { remove: () => void this.off(name, listener) };
  }
}

class NativeModule extends EventEmitter {}
class SharedObject extends EventEmitter {
  release() {}
}
class SharedRef extends SharedObject {}

/**
 * Makes a method that ignores its arguments and resolves to the same value on each call. An object
 * given here is shared by all callers, not copied.
 */
const always = (value: unknown) => async () => value;
const granted = { status: 'granted', granted: true, canAskAgain: true, android: { accuracy: 'fine' } };
const permissions = { getPermissionsAsync: always(granted), requestPermissionsAsync: always(granted) };

/**
 * Returns a stand-in for the phone's database. It has one table of keys and values, and understands only the statements
 * that the application uses.
 */
const makeDatabase = (table: Map<string, string>) => {
  // Answers one statement with rows, each an array of columns. The bound values count by position:
  // the first is the key, the second the value. Statements that fit no pattern throw, and so does
  // a DELETE without WHERE, so a new kind of statement in the application needs a branch here.
  const rowsFor = (sql: string, [key = '', value = '']: string[]): (string | number)[][] => {
    if (/^PRAGMA user_version/.test(sql)) return [[1]];
    // Asks `has` first, to tell a missing key from a stored empty text: the former gives no rows,
    // the latter one row with an empty column.
    if (/^SELECT value/.test(sql)) return table.has(key) ? [[table.get(key) ?? '']] : [];
    if (/^SELECT key/.test(sql)) return [...table.keys()].map((storedKey) => [storedKey]);
    if (/^INSERT/.test(sql)) table.set(key, value);
    else if (/^DELETE .* WHERE/.test(sql)) table.delete(key);
    else throw new Error(`The phone's storage doesn't understand ${sql}`);
    return [];
  };

  // Holds one prepared statement and the rows not yet read. `prepareAsync` sets `sql`, `runAsync`
  // fills `rows`, and the other readers take rows away from the front, so each row is delivered
  // once.
  class NativeStatement extends SharedObject {
    sql = '';
    rows: (string | number)[][] = [];
    async runAsync(_database: unknown, bound: Record<string, string>) {
      this.rows = rowsFor(this.sql, Object.values(bound));
      // The first row travels with the result and leaves the queue. With the keys a and b, `SELECT
      // key` returns a here, and `getAllAsync` then gives only b.
      return { lastInsertRowId: 0, changes: 1, firstRowValues: this.rows.shift() ?? [] };
    }
    async stepAsync() {
      // Null marks the end of the rows.
      return this.rows.shift() ?? null;
    }
    async getAllAsync() {
      // `splice(0)` returns the remaining rows and empties the list in one step.
      return this.rows.splice(0);
    }
    async getColumnNamesAsync() {
      // Takes the first word after the verb: `SELECT value FROM ...` gives `value`. Only one
      // column is ever named, which suits the one-column rows above.
      return [/^(?:SELECT|PRAGMA) (\w+)/.exec(this.sql)?.[1]];
    }
    async resetAsync() {}
    async finalizeAsync() {}
  }

  class NativeDatabase extends SharedObject {
    async initAsync() {}
    async execAsync() {}
    async closeAsync() {}
    async isInTransactionAsync() {
      return false;
    }
    async prepareAsync(statement: NativeStatement, sql: string) {
      statement.sql = sql;
    }
  }
  return {
    NativeDatabase,
    NativeStatement,
    defaultDatabaseDirectory: '/data',
    ensureDatabasePathExistsAsync: always(null),
  };
};

/** Returns stand-ins for Expo's native modules. */
const makeModules = ({ storage, secure }: Kept): Record<string, object> => ({
  ExpoApplication: { applicationName: 'Network Studio', nativeApplicationVersion: '1.0.0', androidId: 'a1' },
  ExpoCamera: { getCameraPermissionsAsync: always(granted), requestCameraPermissionsAsync: always(granted) },
  ExpoCrypto: { getRandomValues: (bytes: Uint8Array<ArrayBuffer>) => void webcrypto.getRandomValues(bytes) },
  ExpoDevice: { osVersion: '15', modelName: 'Phone', isDevice: true },
  ExpoFontLoader: { getLoadedFonts: () => [] },
  ExpoLocalization: {
    getLocales: () => [{ languageTag: 'en-US' }],
    getCalendars: () => [{ timeZone: 'Europe/Berlin' }],
  },
  ExpoLocation: {
    getForegroundPermissionsAsync: always(granted),
    requestForegroundPermissionsAsync: always(granted),
    hasServicesEnabledAsync: always(true),
  },
  ExpoNotificationPermissionsModule: permissions,
  ExpoNotificationsEmitter: { getLastNotificationResponse: () => null },
  ExpoPushTokenManager: { getDevicePushTokenAsync: always('token') },
  ExpoSecureStore: {
    getValueWithKeyAsync: async (key: string) => secure.get(key) ?? null,
    // The value comes before the key here, unlike in `Map.set`.
    setValueWithKeyAsync: async (value: string, key: string) => void secure.set(key, value),
    deleteValueWithKeyAsync: async (key: string) => void secure.delete(key),
  },
  ExpoSQLite: makeDatabase(storage),
  ExponentAccelerometer: { setUpdateInterval: always(null) },
  ExponentConstants: { executionEnvironment: 'bare', manifest: '{"name":"Network Studio","slug":"network-studio"}' },
  ExponentFileSystem: {
    documentDirectory: 'file:///data/files/',
    cacheDirectory: 'file:///data/cache/',
    getInfoAsync: always({ exists: false }),
    readDirectoryAsync: always([]),
  },
});

/**
 * Returns a stand-in for `globalThis.expo`, by which Expo's packages reach the phone. Each module has the methods that
 * its native side offers.
 */
export const makeExpo = (offered: Offered, kept: Kept) => {
  const answers = makeModules(kept);
  // A capital letter marks a class, which the application may construct or extend, so it gets
  // `SharedObject`. Other names become async methods that resolve to null.
  const makeIdleMethod = (name: string) => (/^[A-Z]/.test(name) ? SharedObject : async () => null);
  // Goes through the offered modules, not through the answers: an entry of `makeModules` whose
  // name isn't offered never reaches the application, and an offered module without an entry has
  // only idle methods and those of `NativeModule`.
  const modules = [...offered].map(([name, methods]) => [
    name,
    withOffered(Object.assign(new NativeModule(), answers[name]), methods, makeIdleMethod),
  ]);
  return {
    EventEmitter,
    NativeModule,
    SharedObject,
    SharedRef,
    modules: Object.fromEntries(modules),
    getViewConfig: () => ({ validAttributes: {}, directEventTypes: {} }),
    uuidv4: () => webcrypto.randomUUID(),
  };
};
