import type { Reducer, Store } from 'redux';
import { phoneStorage } from './phoneStorage';
import { openVault } from './secrets';
import { untilDone } from './untilDone';

type Slice = Record<string, unknown>;
type State = Record<string, Slice>;
type Rule = {
  /** Fields that are never stored. */
  neverStored?: string[];
  /** Fields that are stored encrypted. */
  secret?: string[];
  /** Works out fields that earlier versions didn't store. */
  complete?: (slice: Slice) => Slice;
};

/** The action that puts stored slices into the store: at the start, and later those that could not be read then. */
export const RESTORE = 'restoreSlices';

/** Makes a reducer handle `RESTORE`. */
export const restorable =
  <S, A extends { type: string }>(reducer: Reducer<S, A>): Reducer<S, A> =>
  (state, action) =>
    action.type === RESTORE && 'slices' in action
      ? { ...(state as S), ...(action.slices as Partial<S>) }
      : reducer(state, action);

/** Returns undefined if nothing is stored or the text is damaged. */
const parse = (text: string | null | undefined) => {
  if (typeof text !== 'string') return undefined;
  try {
    return JSON.parse(text);
  } catch (error) {
    console.error('a stored value is damaged:', error);
  }
};

/** Returns undefined for a value that JSON can't express. The other fields are stored all the same. */
const toText = (value: unknown): string | undefined => {
  try {
    return JSON.stringify(value);
  } catch (error) {
    console.error('a value cannot be stored:', error);
  }
};

/** Returns undefined while the key to secrets can't be read. */
const findVault = () => openVault().catch((error) => void console.log('secrets stay closed:', error));

/**
 * Returns the functions that read and write one slice, a part of the application's state. It is stored as a record with
 * a JSON text for each field. `onFailure` is called if some fields could not be written: they have to be saved again.
 */
const keepSlice = (
  name: string,
  { neverStored = [], secret = [], complete }: Rule,
  getSlice: () => Slice,
  onFailure: () => void,
) => {
  const key = `root:${name}`;
  /** Fields whose stored value may be outdated. */
  const dueFields = new Set<string>();
  /** Fields that have changed since the start: stored values don't replace them. */
  const changedFields = new Set<string>();
  /** Some stored fields could not be read or decrypted yet. */
  let isIncomplete = true;
  let lastSlice = getSlice();
  let nextWrite: Promise<void> | undefined;

  /**
   * Stores the present values of `dueFields`, secret ones encrypted. The other stored fields stay as they are. If the
   * key to secrets can't be read, it only deletes the old value of a secret field, which then stays in `dueFields`.
   */
  const write = async () => {
    const writtenValues = new Map<string, unknown>();
    await phoneStorage.changeItem(key, async (readText) => {
      nextWrite = undefined;
      if (!dueFields.size) return undefined;
      const texts: Record<string, string> = parse(await readText()) ?? {};
      const vault = secret.some((field) => dueFields.has(field)) ? await findVault() : undefined;
      const slice = getSlice();
      for (const field of dueFields) {
        const value = slice[field];
        const isSecret = !!value && secret.includes(field);
        delete texts[field];
        // The old value is deleted without waiting for the key: it may be another user's.
        if (isSecret && !vault) continue;
        writtenValues.set(field, value);
        const text = toText(value);
        if (text) texts[field] = isSecret && vault ? JSON.stringify(vault.seal(text)) : text;
      }
      return JSON.stringify(texts);
    });
    const slice = getSlice();
    for (const [field, value] of writtenValues) if (slice[field] === value) dueFields.delete(field);
  };

  const save = (): Promise<void> => {
    nextWrite ??= write()
      .catch((error) => console.error(`${key} cannot be written:`, error))
      .then(() => {
        if (dueFields.size && !nextWrite) onFailure();
      })
      .catch((error) => console.error(`${key} is not tried again:`, error));
    return nextWrite;
  };

  return {
    save,

    isRead: () => !isIncomplete,
    isSettled: () => !isIncomplete && !dueFields.size,

    /** Returns the stored fields. Those that can't be read or decrypted now are left for the next call. */
    read: async (): Promise<Slice> => {
      if (!isIncomplete) return {};
      try {
        // Earlier versions stored `_persist` beside the fields.
        const { _persist, ...texts } = parse(await phoneStorage.getItem(key)) ?? {};
        const hasSecrets = secret.some((field) => parse(texts[field]));
        const vault = hasSecrets ? await findVault() : undefined;
        const fields: Slice = {};
        for (const [field, text] of Object.entries<string>(texts)) {
          const storedValue = parse(text);
          const isSecret = storedValue && secret.includes(field);
          const value = isSecret ? parse(vault?.unseal(storedValue)) : storedValue;
          if (value !== undefined) fields[field] = value;
        }
        isIncomplete = hasSecrets && !vault;
        return fields;
      } catch (error) {
        console.error(`${key} cannot be read:`, error);
        return {};
      }
    },

    /**
     * Returns the slice with the stored fields, except those that have changed since the start, and with what `complete`
     * adds: fields that earlier versions didn't store.
     */
    join: (storedFields: Slice): Slice => {
      const fields = Object.fromEntries(Object.entries(storedFields).filter(([field]) => !changedFields.has(field)));
      lastSlice = { ...lastSlice, ...fields };
      const slice = { ...getSlice(), ...fields };
      return { ...slice, ...complete?.(slice) };
    },

    noteChanges: () => {
      const slice = getSlice();
      if (slice === lastSlice) return;
      for (const field of Object.keys(slice)) {
        if (slice[field] === lastSlice[field] || neverStored.includes(field)) continue;
        dueFields.add(field);
        changedFields.add(field);
      }
      lastSlice = slice;
      if (dueFields.size) void save();
    },
  };
};

/**
 * Reads parts of the application's state ("slices") from the phone into the store, and from then on stores each change.
 * What the phone refuses to read or write is tried again. Each slice has its own key: a damaged one doesn't affect the
 * others. Reading has no time limit, or a slow phone would start signed out.
 */
export const keepSlices = (store: Store, rules: Record<string, Rule>) => {
  const getState = (): State => store.getState();
  const slices = Object.entries(rules).map(([name, rule]) => ({
    name,
    ...keepSlice(
      name,
      rule,
      () => getState()[name] as Slice,
      () => retry(),
    ),
  }));

  const restore = async () => {
    const readSlices = await Promise.all(slices.map(async (slice) => ({ slice, fields: await slice.read() })));
    const storedSlices = readSlices.filter(({ fields }) => Object.keys(fields).length);
    if (!storedSlices.length) return;
    store.dispatch({
      type: RESTORE,
      slices: Object.fromEntries(storedSlices.map(({ slice, fields }) => [slice.name, slice.join(fields)])),
    });
  };

  const isSettled = () => slices.every((slice) => slice.isSettled());
  const saveAll = () => Promise.all(slices.map(({ save }) => save()));
  const retry = untilDone(async () => {
    await restore();
    await saveAll();
  }, isSettled);

  const noteChanges = () => {
    for (const slice of slices) slice.noteChanges();
  };
  const restored = restore().then(() => {
    store.subscribe(noteChanges);
    noteChanges();
    // Failed writes call `retry` themselves.
    if (!slices.every(({ isRead }) => isRead())) retry();
  });

  return {
    /** Resolves once the stored slices are in the store. */
    restored,

    /** Writes all changes made so far to the phone. Never fails. */
    flush: async (): Promise<void> => {
      await restored;
      await saveAll();
    },
  };
};
