import type { Reducer, Store } from 'redux';
import { phoneStorage } from './phoneStorage';
import { openVault } from './secrets';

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

/** The action that puts the stored slices into the store. */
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
 * a JSON text for each field.
 */
const keepSlice = (name: string, { neverStored = [], secret = [], complete }: Rule, getSlice: () => Slice) => {
  const key = `root:${name}`;
  /** Fields whose stored value may be outdated. */
  const dueFields = new Set<string>();
  let lastSlice = getSlice();

  /**
   * Stores the present values of `dueFields`, secret ones encrypted. The other stored fields stay as they are. Returns
   * false if the phone refuses: they are then stored with the next change, or when the application leaves the front.
   */
  const save = async (): Promise<boolean> => {
    let writtenFields: string[] = [];
    try {
      await phoneStorage.changeItem(key, async (readText) => {
        if (!dueFields.size) return undefined;
        const texts: Record<string, string> = parse(await readText()) ?? {};
        const vault = secret.length ? await findVault() : undefined;
        const slice = getSlice();
        writtenFields = [...dueFields];
        dueFields.clear();
        for (const field of writtenFields) {
          const isSecret = !!slice[field] && secret.includes(field);
          const text = toText(slice[field]);
          // The old value is deleted even without the key: it may be another user's.
          delete texts[field];
          if (isSecret && !vault) dueFields.add(field);
          else if (text) texts[field] = isSecret && vault ? JSON.stringify(vault.seal(text)) : text;
        }
        return JSON.stringify(texts);
      });
      return true;
    } catch (error) {
      console.error(`${key} cannot be written:`, error);
      for (const field of writtenFields) dueFields.add(field);
      return false;
    }
  };

  return {
    save,

    /** Returns the stored fields, except those that can't be read or decrypted now. These stay as they are stored. */
    read: async (): Promise<Slice> => {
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
        return fields;
      } catch (error) {
        console.error(`${key} cannot be read:`, error);
        return {};
      }
    },

    /** Returns the slice with the stored fields. `complete` adds fields that earlier versions didn't store. */
    join: (storedFields: Slice): Slice => {
      lastSlice = { ...lastSlice, ...storedFields };
      const slice = { ...getSlice(), ...storedFields };
      return { ...slice, ...complete?.(slice) };
    },

    noteChanges: () => {
      const slice = getSlice();
      if (slice === lastSlice) return;
      for (const field of Object.keys(slice)) {
        if (slice[field] !== lastSlice[field] && !neverStored.includes(field)) dueFields.add(field);
      }
      lastSlice = slice;
      if (dueFields.size) void save();
    },
  };
};

/**
 * Reads parts of the application's state ("slices") from the phone into the store, and from then on stores each change.
 * Each slice has its own key: a damaged one doesn't affect the others. Reading has no time limit, or a slow phone would
 * start signed out.
 */
export const keepSlices = (store: Store, rules: Record<string, Rule>) => {
  const getState = (): State => store.getState();
  const slices = Object.entries(rules).map(([name, rule]) => ({
    name,
    ...keepSlice(name, rule, () => getState()[name] as Slice),
  }));
  const noteChanges = () => {
    for (const slice of slices) slice.noteChanges();
  };
  const restore = async () => {
    const storedSlices = await Promise.all(slices.map(({ read }) => read()));
    const joinedSlices = slices.map(({ name, join }, index) => [name, join(storedSlices[index] ?? {})]);
    store.dispatch({ type: RESTORE, slices: Object.fromEntries(joinedSlices) });
    store.subscribe(noteChanges);
    noteChanges();
  };
  const restored = restore();

  return {
    /** Resolves once the stored slices are in the store. */
    restored,

    /** Writes all changes made so far to the phone. Returns false if it refuses some, because it is full. */
    flush: async (): Promise<boolean> => {
      await restored;
      const results = await Promise.all(slices.map(({ save }) => save()));
      return results.every(Boolean);
    },
  };
};
