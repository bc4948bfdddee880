import { cloneElement, type ReactElement, useEffect, useRef, useState } from 'react';

type FetchState<T> = { data?: T; loading?: boolean };
type Props<T> = { url: string; doFetch: (url: string) => Promise<T>; children: ReactElement<FetchState<T>> };

/**
 * Calls `doFetch` at first and whenever `url` changes, and passes what it returns to the child as `data`, with
 * `loading` until then.
 */
export function Fetch<T>({ url, doFetch, children }: Props<T>) {
  const [state, setState] = useState<FetchState<T>>({ loading: true });
  const latestFetch = useRef(doFetch);
  latestFetch.current = doFetch;
  useEffect(() => {
    let isCurrent = true;
    const update = (newState: FetchState<T>) => {
      if (isCurrent) setState(newState);
    };
    setState(({ data }) => ({ data, loading: true }));
    latestFetch.current(url).then(
      (data) => update({ data, loading: false }),
      () => update({ loading: false }),
    );
    return () => {
      isCurrent = false;
    };
  }, [url]);
  return cloneElement(children, state);
}
