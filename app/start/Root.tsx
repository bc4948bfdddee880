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
import { readAhead } from '#/features/projectHome';
import { BlankScreen } from './BlankScreen';
import { firstScreen } from './firstScreen';
import { beginWork, findLanguage, onMount } from './lifecycle';
import { MissingSettings } from './MissingSettings';
import { AppContainer } from './navigator';

let preparation: Promise<void> | undefined;
let firstScreenName: RouteName | undefined;

/** Finds the first screen, once the stored state has been read. */
export const prepare = () => {
  preparation ??= start();
  return preparation;
};

const findFirstScreen = async () => {
  firstScreenName = await firstScreen();
};

const start = async () => {
  // Read what the first screen needs at the same time. Wait for the language, too, so that the screen never shows in
  // another.
  void readAhead();
  const language = findLanguage();
  await persistor.restored;
  await Promise.all([findFirstScreen(), language]);
};

/** `beginWork` has run. It runs once, but Android may make several windows for the same application. */
let isAtWork = false;

/**
 * Draws all screens, beginning with `firstScreen`. Once that is visible, starts the work in the background: `beginWork`
 * once for the application, `onMount` for each window, until it closes.
 */
function Screens({ firstScreen }: { firstScreen: RouteName }) {
  useEffect(() => {
    let endWindowWork: (() => void) | undefined;
    const endWaiting = afterDrawing(() => {
      if (!isAtWork) beginWork();
      isAtWork = true;
      endWindowWork = onMount();
    });
    return () => {
      endWaiting();
      endWindowWork?.();
    };
  }, []);
  return (
    <ErrorBoundary>
      <AppContainer firstScreen={firstScreen} />
    </ErrorBoundary>
  );
}

/** Shows a blank screen until it is known which screen comes first, then the application. */
function Application() {
  const [screenName, setScreenName] = useState(firstScreenName);
  useEffect(() => {
    const begin = async () => {
      await prepare();
      // Android may make a new window for the same application, and its user may have signed in since.
      const name = firstScreenName ?? (await firstScreen());
      firstScreenName = undefined;
      setScreenName(name);
    };
    void begin();
  }, []);
  if (!screenName) return <BlankScreen />;
  return (
    <Provider store={store}>
      <QueryClientProvider client={queryClient}>
        <SafeAreaProvider>
          <OverlayHost>
            <Screens firstScreen={screenName} />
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
