import { QueryClientProvider } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { Provider } from 'react-redux';
import { PersistGate } from 'redux-persist/integration/react';
import { OverlayHost } from '#/components/overlay/OverlayHost';
import { missingSettings } from '#/core/settings';
import { persistor, store } from '#/core/store/store';
import { queryClient } from '#/core/useRead';
import { BlankScreen } from './BlankScreen';
import { ErrorBoundary } from './ErrorBoundary';
import { beforeLift, onMount } from './lifecycle';
import { MissingSettings } from './MissingSettings';
import { AppContainer } from './navigator';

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
            <PersistGate persistor={persistor} loading={<BlankScreen />}>
              <Application />
            </PersistGate>
          </OverlayHost>
        </SafeAreaProvider>
      </QueryClientProvider>
    </Provider>
  );
}
