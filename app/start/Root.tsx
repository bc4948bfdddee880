import { QueryClientProvider } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { Provider } from 'react-redux';
import { OverlayHost } from '#/components/overlay/OverlayHost';
import { ErrorBoundary } from '#/components/screen/ErrorBoundary';
import { afterDrawing } from '#/core/helpers/time';
import type { RouteName } from '#/core/navigation';
import { missingSettings } from '#/core/settings';
import { persistor, store } from '#/core/store/store';
import { queryClient } from '#/core/useRead';
import { networkStore } from '#/model/store/networkStore';
import { BlankScreen } from './BlankScreen';
import { firstScreen } from './firstScreen';
import { beginWork, findLanguage, onMount } from './lifecycle';
import { MissingSettings } from './MissingSettings';
import { AppContainer } from './navigator';

let preparing: Promise<void> | undefined;
let first: RouteName | undefined;

/** Finds the first screen, once the stored state has been read. */
export const prepare = () => {
  preparing ??= start();
  return preparing;
};

const findFirst = async () => {
  first = await firstScreen();
};

const start = async () => {
  // Read what the first screen needs at the same time. Wait for the language, too, so that the screen never shows in another.
  void networkStore.loading;
  const language = findLanguage();
  await persistor.restored;
  await Promise.all([findFirst(), language]);
};

/** `beginWork` runs once, but Android may make several windows. */
let isAtWork = false;

function Screens({ first }: { first: RouteName }) {
  useEffect(() => {
    let end: (() => void) | undefined;
    const endWaiting = afterDrawing(() => {
      if (!isAtWork) beginWork();
      isAtWork = true;
      end = onMount();
    });
    return () => {
      endWaiting();
      end?.();
    };
  }, []);
  return (
    <ErrorBoundary>
      <AppContainer first={first} />
    </ErrorBoundary>
  );
}

function Application() {
  const [begins, setBegins] = useState(first);
  useEffect(() => {
    const begin = async () => {
      await prepare();
      // Android may make a new window for the same application, and its user may have signed in since.
      const found = first ?? (await firstScreen());
      first = undefined;
      setBegins(found);
    };
    void begin();
  }, []);
  if (!begins) return <BlankScreen />;
  return (
    <Provider store={store}>
      <QueryClientProvider client={queryClient}>
        <SafeAreaProvider>
          <OverlayHost>
            <Screens first={begins} />
          </OverlayHost>
        </SafeAreaProvider>
      </QueryClientProvider>
    </Provider>
  );
}

export function Root() {
  const missing = missingSettings();
  return missing.length ? <MissingSettings names={missing} /> : <Application />;
}
