import { cloneElement, type ReactElement, useEffect, useRef, useState } from 'react';

type Given<T> = { data?: T; loading?: boolean };
type Props<T> = { url: string; doFetch: (url: string) => Promise<T>; children: ReactElement<Given<T>> };

/** Reads at first and whenever `url` changes, and passes the result to its child. */
export function Fetch<T>({ url, doFetch, children }: Props<T>) {
  const [read, setRead] = useState<Given<T>>({ loading: true });
  const latest = useRef(doFetch);
  latest.current = doFetch;
  useEffect(() => {
    let current = true;
    const put = (next: Given<T>) => {
      if (current) setRead(next);
    };
    setRead(({ data }) => ({ data, loading: true }));
    latest.current(url).then(
      (data) => put({ data, loading: false }),
      () => put({ loading: false }),
    );
    return () => {
      current = false;
    };
  }, [url]);
  return cloneElement(children, read);
}
