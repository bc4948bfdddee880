import { QueryClientProvider } from '@tanstack/react-query';
import { type ReactNode, useEffect, useState } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { Provider } from 'react-redux';
import { OverlayHost } from '#/components/overlay/OverlayHost';
import { ErrorBoundary } from '#/components/screen/ErrorBoundary';
import { missingSettings } from '#/core/settings';
import { persistor, store } from '#/core/store/store';
import { queryClient } from '#/core/useRead';
import { BlankScreen } from './BlankScreen';
import { beforeLift, onMount } from './lifecycle';
import { MissingSettings } from './MissingSettings';
import { AppContainer } from './navigator';

/** Waits for what the phone has kept of the store. */
function Restored({ children }: { children: ReactNode }) {
  const [ready, setReady] = useState(false);
  useEffect(() => void persistor.restored.then(() => setReady(true)), []);
  return ready ? children : <BlankScreen />;
}

function Application() {
  // The navigator waits for the language, so that no screen shows in another one first.
  const [ready, setReady] = useState(false);
  useEffect(() => {
    void beforeLift().finally(() => setReady(true));
    return onMount();
  }, []);
  if (!ready) return <BlankScreen />;
  return (
    <ErrorBoundary>
      <AppContainer />
    </ErrorBoundary>
  );
}

export function Root() {
  const missing = missingSettings();
  if (missing.length) return <MissingSettings names={missing} />;
  return (
    <Provider store={store}>
      <QueryClientProvider client={queryClient}>
        <SafeAreaProvider>
          <OverlayHost>
            <Restored>
              <Application />
            </Restored>
          </OverlayHost>
        </SafeAreaProvider>
      </QueryClientProvider>
    </Provider>
  );
}
