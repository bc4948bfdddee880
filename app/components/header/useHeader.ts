import { useNavigation } from '@react-navigation/native';
import { createElement, useLayoutEffect, useState } from 'react';
import { Platform } from 'react-native';
import { getAppName } from '#/platform/phone';
import type { HeaderOptions } from './HeaderBar';
import { ScreenHeader } from './ScreenHeader';

/** Holds a screen's header options. The header subscribes to them, so that a change does not redraw the navigator. */
const createSource = () => {
  let current: HeaderOptions = { title: '' };
  const listeners = new Set<() => void>();
  return {
    get: () => current,
    set: (options: HeaderOptions) => {
      current = options;
      for (const listener of listeners) listener();
    },
    subscribe: (listener: () => void) => {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
  };
};

/** Sets a screen's header. Call it first, also while the screen is loading or has failed. */
export const useHeader = (options: HeaderOptions & { hidden?: boolean }) => {
  const navigation = useNavigation();
  const [source] = useState(createSource);
  const { title, hidden = false, noBack = false, onBack } = options;
  // An iPhone's swipe goes back without calling `onBack`. Elsewhere the first change in a form, which sets `onBack`,
  // mustn't draw the navigator again.
  const gestureEnabled = Platform.OS !== 'ios' || (!noBack && !onBack);
  // Through `source`, the header gets every change without a new drawing of the navigator.
  useLayoutEffect(() => source.set(options));
  useLayoutEffect(() => {
    navigation.setOptions({
      // A browser shows it on the tab.
      title: title || getAppName(),
      // For the message if a change fails after the user has left. As a function, it never draws the navigator again.
      getSubtitle: () => source.get().subtitle,
      headerShown: !hidden,
      gestureEnabled,
      header: ({ back: canGoBack }: { back?: unknown }) =>
        createElement(ScreenHeader, { source, canGoBack: !!canGoBack }),
    });
  }, [navigation, source, title, hidden, gestureEnabled]);
};
