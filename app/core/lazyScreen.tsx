import { type ComponentType, useEffect, useState } from 'react';

type Source<P> = { Screen?: ComponentType<P>; preload: () => Promise<void> };

function Late<P extends object>({ source, props }: { source: Source<P>; props: P }) {
  const [failure, setFailure] = useState<unknown>();
  const [, setLoaded] = useState(false);
  const { Screen } = source;
  useEffect(() => {
    // What counts is what was drawn: the code may have come since.
    if (!Screen) source.preload().then(() => setLoaded(true), setFailure);
  }, [source, Screen]);
  if (failure) throw failure;
  return Screen ? <Screen {...props} /> : null;
}

/** In a browser the code comes over the network; without a connection it stays away, and says so. */
const unloaded = (error: Error): never => {
  throw /AsyncRequireError|Failed to fetch/.test(`${error}`) ? Object.assign(error, { kind: 'offline' }) : error;
};

/**
 * A screen whose code is fetched when it is first shown, or ahead of that with `preload`. Unlike React's own `lazy` it
 * shows at once when it is here: React holds back whatever replaces a loading face for 300 milliseconds.
 */
export const lazyScreen = <P extends object>(load: () => Promise<{ default: ComponentType<P> }>) => {
  const source: Source<P> = {
    preload: async () => {
      source.Screen ??= (await load().catch(unloaded)).default;
    },
  };
  return Object.assign((props: P) => <Late source={source} props={props} />, { preload: source.preload });
};
