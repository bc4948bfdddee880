import { type ComponentType, createContext, type ReactNode, useContext, useEffect, useState } from 'react';
import { completeTexts } from './text/I18n';

type Source<P> = { Screen?: ComponentType<P>; preload: () => Promise<void>; loading?: ReactNode };

/** What the screens of a navigator show while their code loads. Only whole screens show it, not the parts of one. */
export const LoadingFace = createContext<ReactNode>(null);

/**
 * Shows a screen whose code is loaded only when it is first opened, and something in its place meanwhile. Throws if the
 * code can't be loaded.
 */
function LoadedScreen<P extends object>({ source, props }: { source: Source<P>; props: P }) {
  const [failure, setFailure] = useState<unknown>();
  const [, setLoaded] = useState(false);
  const { Screen } = source;
  const usualFace = useContext(LoadingFace);
  useEffect(() => {
    // Check the `Screen` that was drawn: the code may have arrived since.
    if (!Screen) source.preload().then(() => setLoaded(true), setFailure);
  }, [source, Screen]);
  if (failure) throw failure;
  if (!Screen) return source.loading ?? usualFace;
  // Parts of this screen whose code comes later show nothing meanwhile.
  return (
    <LoadingFace value={null}>
      <Screen {...props} />
    </LoadingFace>
  );
}

/** In a browser the code comes over the network. Marks a failure to load it as `offline`. */
const throwAsOffline = (error: Error): never => {
  throw /AsyncRequireError|Failed to fetch/.test(`${error}`) ? Object.assign(error, { kind: 'offline' }) : error;
};

/**
 * Returns a screen whose code is loaded when it is first shown, or earlier with `preload`. Until then it shows
 * `loading`, or else the `LoadingFace`. Unlike with React's own `lazy`, the screen appears as soon as its code is
 * there: React keeps a loading face for at least 300 milliseconds.
 */
export const lazyScreen = <P extends object>(
  load: () => Promise<{ default: ComponentType<P> }>,
  loading?: ReactNode,
) => {
  const source: Source<P> = {
    loading,
    preload: async () => {
      const [{ default: Screen }] = await Promise.all([load(), completeTexts()]).catch(throwAsOffline);
      source.Screen ??= Screen;
    },
  };
  return Object.assign((props: P) => <LoadedScreen source={source} props={props} />, { preload: source.preload });
};
