import { useSyncExternalStore } from 'react';
import { back } from '#/core/navigation';
import { HeaderBar, type HeaderOptions } from './HeaderBar';

type Source = { get: () => HeaderOptions; subscribe: (listener: () => void) => () => void };

/** Draws a screen's header with the latest options of its `source`. */
export function ScreenHeader({ source, canGoBack }: { source: Source; canGoBack: boolean }) {
  const options = useSyncExternalStore(source.subscribe, source.get, source.get);
  return <HeaderBar {...options} onBack={options.onBack ?? (canGoBack ? () => back() : undefined)} />;
}
