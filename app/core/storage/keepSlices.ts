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

const openedVault = () => openVault().catch((error) => void console.log('secrets stay closed:', error));

/** Stores a slice as a record with a JSON text for each field. Calls `onFailure` if some could not be written. */
const keepSlice = (
  name: string,
  { neverStored = [], secret = [], complete }: Rule,
  getSlice: () => Slice,
  onFailure: () => void,
) => {
  const key = `root:${name}`;
  /** Fields whose stored value may be outdated. */
  const due = new Set<string>();
  /** Fields that have changed since the start: stored values don't replace them. */
  const changed = new Set<string>();
  /** Some stored fields could not be read or decrypted yet. */
  let isIncomplete = true;
  let seen = getSlice();
  let next: Promise<void> | undefined;

  /** Writes only the fields in `due`. Those that could not be read or decrypted at the start stay as they are stored. */
  const write = async () => {
    const written = new Map<string, unknown>();
    await phoneStorage.changeItem(key, async (stored) => {
      next = undefined;
      if (!due.size) return undefined;
      const texts: Record<string, string> = parse(await stored()) ?? {};
      const vault = secret.some((field) => due.has(field)) ? await openedVault() : undefined;
      const slice = getSlice();
      for (const field of due) {
        const value = slice[field];
        const isSecret = !!value && secret.includes(field);
        delete texts[field];
        // The new value waits for the key. The old one is deleted now: it may be another user's.
        if (isSecret && !vault) continue;
        written.set(field, value);
        const text = toText(value);
        if (text) texts[field] = isSecret && vault ? JSON.stringify(vault.seal(text)) : text;
      }
      return JSON.stringify(texts);
    });
    const slice = getSlice();
    for (const [field, value] of written) if (slice[field] === value) due.delete(field);
  };

  const save = (): Promise<void> => {
    next ??= write()
      .catch((error) => console.error(`${key} cannot be written:`, error))
      .then(() => {
        if (due.size && !next) onFailure();
      })
      .catch((error) => console.error(`${key} is not tried again:`, error));
    return next;
  };

  return {
    save,

    isRead: () => !isIncomplete,
    isSettled: () => !isIncomplete && !due.size,

    /** Returns the stored fields. Those that can't be read or decrypted now are left for the next call. */
    read: async (): Promise<Slice> => {
      if (!isIncomplete) return {};
      try {
        const { _persist, ...texts } = parse(await phoneStorage.getItem(key)) ?? {};
        const isSealed = secret.some((field) => parse(texts[field]));
        const vault = isSealed ? await openedVault() : undefined;
        const fields: Slice = {};
        for (const [field, text] of Object.entries<string>(texts)) {
          const value = parse(text);
          const opened = value && secret.includes(field) ? parse(vault?.unseal(value)) : value;
          if (opened !== undefined) fields[field] = opened;
        }
        isIncomplete = isSealed && !vault;
        return fields;
      } catch (error) {
        console.error(`${key} cannot be read:`, error);
        return {};
      }
    },

    /** Returns the slice with the stored fields, except those that have changed since the start. */
    join: (fields: Slice): Slice => {
      const found = Object.fromEntries(Object.entries(fields).filter(([field]) => !changed.has(field)));
      seen = { ...seen, ...found };
      const slice = { ...getSlice(), ...found };
      return { ...slice, ...complete?.(slice) };
    },

    noteChanges: () => {
      const slice = getSlice();
      if (slice === seen) return;
      for (const field of Object.keys(slice)) {
        if (slice[field] === seen[field] || neverStored.includes(field)) continue;
        due.add(field);
        changed.add(field);
      }
      seen = slice;
      if (due.size) void save();
    },
  };
};

/**
 * Stores slices of the store on the phone, each under its own key: a damaged one doesn't affect the others. Reading has no time
 * limit, or a slow phone would start signed out.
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
    const stored = await Promise.all(slices.map(async (slice) => [slice, await slice.read()] as const));
    const found = stored.filter(([, fields]) => Object.keys(fields).length);
    if (!found.length) return;
    store.dispatch({
      type: RESTORE,
      slices: Object.fromEntries(found.map(([{ name, join }, fields]) => [name, join(fields)])),
    });
  };

  const isSettled = () => slices.every((slice) => slice.isSettled());
  const retry = untilDone(async () => {
    await restore();
    await Promise.all(slices.map(({ save }) => save()));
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
      await Promise.all(slices.map(({ save }) => save()));
    },
  };
};
