import { type SetStateAction, useMemo, useReducer, useState } from 'react';

/** Only in memory: there may be passwords among the values. */
const keptValues = new WeakMap<object, Map<string, unknown>>();

const valuesOf = (owner: object) => {
  const values = keptValues.get(owner) ?? new Map<string, unknown>();
  keptValues.set(owner, values);
  return values;
};

/**
 * Like `useState`, but what was set outlives the screen: opened again with the same `owner` and `name`, it shows that
 * value. Until something is set, the value is what `getFirst` returns. `owner` is an object that exists as long as the
 * value is needed, such as what a wizard has found. Without it, the value ends with the screen.
 */
export const useKeptState = <Value>(owner: object | undefined, name: string, getFirst: () => Value) => {
  const [screenOnly] = useState(() => ({}));
  const values = valuesOf(owner ?? screenOnly);
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each value
  const firstValue = useMemo(getFirst, [values, name]);
  const read = () => (values.has(name) ? (values.get(name) as Value) : firstValue);
  const setValue = (change: SetStateAction<Value>) => {
    values.set(name, change instanceof Function ? change(read()) : change);
    redraw();
  };
  return [read(), setValue] as const;
};
