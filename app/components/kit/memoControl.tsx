import { type ComponentType, type JSX, memo, useRef } from 'react';

type Handler = (...values: unknown[]) => unknown;

/** Replaces each function among the props by one that never changes, and that calls the latest function of this name. */
const useSteadyHandlers = <Props extends object>(props: Props): Props => {
  const latestProps = useRef<object>(props);
  latestProps.current = props;
  const handlers = useRef<Record<string, Handler>>({}).current;
  const handlerOf = (name: string) => {
    handlers[name] ??= (...values) => (latestProps.current as Record<string, Handler | undefined>)[name]?.(...values);
    return handlers[name];
  };
  return Object.fromEntries(
    Object.entries(props).map(([name, value]) => [name, typeof value === 'function' ? handlerOf(name) : value]),
  ) as Props;
};

/** Lists of texts or numbers are the same if their entries are. */
const isSame = (before: unknown, after: unknown): boolean =>
  Object.is(before, after) ||
  (Array.isArray(before) &&
    Array.isArray(after) &&
    before.length === after.length &&
    before.every((entry, index) => typeof entry !== 'object' && entry === after[index]));

const haveSameValues = (before: object, after: object): boolean => {
  const names = Object.keys(after) as (keyof object)[];
  return names.length === Object.keys(before).length && names.every((name) => isSame(before[name], after[name]));
};

/**
 * Returns a control that is drawn again only if it has to look different. React's `memo` alone would also draw it again
 * for each new function or list, and forms make these anew at each key. The control may call its functions only after a
 * press or a key, not while it is drawn.
 */
export const memoControl = <Props extends object>(Control: ComponentType<Props>) => {
  const MemoControl = memo(Control, haveSameValues) as unknown as ComponentType<Props>;
  return function SteadyControl(props: Props): JSX.Element {
    return <MemoControl {...useSteadyHandlers(props)} />;
  };
};
