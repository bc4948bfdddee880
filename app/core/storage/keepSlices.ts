import type { Reducer, Store } from 'redux';
import { phoneStorage } from './phoneStorage';
import { openVault } from './secrets';
import { untilDone } from './untilDone';

type Slice = Record<string, unknown>;
type State = Record<string, Slice>;
type Rule = {
  /** Fields that are never written. */
  passing?: string[];
  /** Fields that rest enciphered. */
  secret?: string[];
  /** What earlier versions did not store, from what they did. */
  complete?: (slice: Slice) => Slice;
};

/** The action with which stored slices come into the store: at the start, and later what could not be read then. */
export const RESTORE = 'restoreSlices';

/** Lets the stored slices take their places in the state. */
export const restorable =
  <S, A extends { type: string }>(reducer: Reducer<S, A>): Reducer<S, A> =>
  (state, action) =>
    action.type === RESTORE && 'slices' in action
      ? { ...(state as S), ...(action.slices as Partial<S>) }
      : reducer(state, action);

/** Undefined where nothing is stored, or nothing that can be read. */
const parse = (text: string | null | undefined) => {
  if (typeof text !== 'string') return undefined;
  try {
    return JSON.parse(text);
  } catch (error) {
    console.error('a stored value is damaged:', error);
  }
};

/** Undefined for what has no text; it must not keep the rest from being written. */
const toText = (value: unknown): string | undefined => {
  try {
    return JSON.stringify(value);
  } catch (error) {
    console.error('a value cannot be stored:', error);
  }
};

const openedVault = () => openVault().catch((error) => void console.log('secrets stay closed:', error));

/** A slice rests as a record of its fields, each of them a text. `onLeft`: some could not be written. */
const keepSlice = (
  name: string,
  { passing = [], secret = [], complete }: Rule,
  getSlice: () => Slice,
  onLeft: () => void,
) => {
  const key = `root:${name}`;
  /** Fields that may lie in storage otherwise than here. */
  const due = new Set<string>();
  /** Fields that have been changed here. */
  const changed = new Set<string>();
  /** Not all of the stored fields could be read or opened yet. */
  let isLeft = true;
  let seen = getSlice();
  let next: Promise<void> | undefined;

  /** Changes only the fields that are due: what could not be read or opened at the start stays as it lies there. */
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
        // It waits for the key; until then nobody else's may lie in its place.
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
        if (due.size && !next) onLeft();
      })
      .catch((error) => console.error(`${key} is not tried again:`, error));
    return next;
  };

  return {
    save,

    isRead: () => !isLeft,
    isSettled: () => !isLeft && !due.size,

    /** Gives the stored fields; what can't be read or opened now is left for the next call. */
    read: async (): Promise<Slice> => {
      if (!isLeft) return {};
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
        isLeft = isSealed && !vault;
        return fields;
      } catch (error) {
        console.error(`${key} cannot be read:`, error);
        return {};
      }
    },

    /** The slice with the stored fields. What has been changed here since the start holds. */
    join: (fields: Slice): Slice => {
      const found = Object.fromEntries(Object.entries(fields).filter(([field]) => !changed.has(field)));
      seen = { ...seen, ...found };
      const slice = { ...getSlice(), ...found };
      return { ...slice, ...complete?.(slice) };
    },

    look: () => {
      const slice = getSlice();
      if (slice === seen) return;
      for (const field of Object.keys(slice)) {
        if (slice[field] === seen[field] || passing.includes(field)) continue;
        due.add(field);
        changed.add(field);
      }
      seen = slice;
      if (due.size) void save();
    },
  };
};

/**
 * Keeps slices of the store on the phone, each under a key of its own: a damaged one costs no other. There is no time
 * limit on reading: a slow phone would start logged out.
 */
export const keepSlices = (store: Store, rules: Record<string, Rule>) => {
  const getState = (): State => store.getState();
  const slices = Object.entries(rules).map(([name, rule]) => ({
    name,
    ...keepSlice(
      name,
      rule,
      () => getState()[name] as Slice,
      () => settle(),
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
  const settle = untilDone(async () => {
    await restore();
    await Promise.all(slices.map(({ save }) => save()));
  }, isSettled);

  const look = () => {
    for (const slice of slices) slice.look();
  };
  const restored = restore().then(() => {
    store.subscribe(look);
    look();
    // What could not be written asks for it by itself.
    if (!slices.every(({ isRead }) => isRead())) settle();
  });

  return {
    /** Settled once the stored slices are in the store. */
    restored,

    /** Everything that has changed so far is on the phone afterwards. Never fails. */
    flush: async (): Promise<void> => {
      await restored;
      await Promise.all(slices.map(({ save }) => save()));
    },
  };
};
