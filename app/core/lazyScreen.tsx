import { type ComponentType, createContext, type ReactNode, useContext, useEffect, useState } from 'react';
import { completeTexts } from './text/I18n';

type Source<P> = { Screen?: ComponentType<P>; preload: () => Promise<void>; loading?: ReactNode };

/** What a navigator's screens show while their code comes. It is for whole screens, and not for a piece within one. */
export const LoadingFace = createContext<ReactNode>(null);

function Late<P extends object>({ source, props }: { source: Source<P>; props: P }) {
  const [failure, setFailure] = useState<unknown>();
  const [, setLoaded] = useState(false);
  const { Screen } = source;
  const face = useContext(LoadingFace);
  useEffect(() => {
    // What counts is what was drawn: the code may have come since.
    if (!Screen) source.preload().then(() => setLoaded(true), setFailure);
  }, [source, Screen]);
  if (failure) throw failure;
  if (!Screen) return source.loading ?? face;
  return (
    <LoadingFace value={null}>
      <Screen {...props} />
    </LoadingFace>
  );
}

/** In a browser the code comes over the network; without a connection it stays away, and says so. */
const unloaded = (error: Error): never => {
  throw /AsyncRequireError|Failed to fetch/.test(`${error}`) ? Object.assign(error, { kind: 'offline' }) : error;
};

/**
 * A screen whose code is fetched when it is first shown, or ahead of that with `preload`. Unlike React's own `lazy` it
 * shows at once when it is here: React holds back whatever replaces a loading face for 300 milliseconds. `loading` stands
 * there until then, or else the `LoadingFace`.
 */
export const lazyScreen = <P extends object>(
  load: () => Promise<{ default: ComponentType<P> }>,
  loading?: ReactNode,
) => {
  const source: Source<P> = {
    loading,
    preload: async () => {
      const [{ default: Screen }] = await Promise.all([load(), completeTexts()]).catch(unloaded);
      source.Screen ??= Screen;
    },
  };
  return Object.assign((props: P) => <Late source={source} props={props} />, { preload: source.preload });
};
