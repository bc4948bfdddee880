type Listener = (data: never) => void;

const listeners = new Map<string, Set<Listener>>();

/** Named application events, for screens that don't import each other. */
export const appEvents = {
  emit: (name: string, data?: unknown) => {
    for (const listener of [...(listeners.get(name) ?? [])]) listener(data as never);
  },
  addListener: <T = unknown>(name: string, listener: (data: T) => void) => {
    const set = listeners.get(name) ?? new Set();
    listeners.set(name, set.add(listener as Listener));
    return { remove: () => void set.delete(listener as Listener) };
  },
};
