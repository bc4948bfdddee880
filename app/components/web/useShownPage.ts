import { NavigationContext } from '@react-navigation/native';
import { useCallback, useContext, useEffect, useRef } from 'react';
import { type WebViewRecord, WebViewStorage } from './WebViewStorage';

/**
 * Writes what is to be known of a page when it appears, when the user comes back to it, and whenever the function that it
 * gives is called. Pages under another screen or behind another tab live on, but leave the record to the one on screen.
 */
export const useShownPage = (entries: () => WebViewRecord) => {
  const screen = useContext(NavigationContext);
  const latest = useRef(entries);
  latest.current = entries;
  const write = useCallback(() => {
    if (screen?.isFocused() !== false) WebViewStorage.setWebViewStorage(latest.current());
  }, [screen]);
  useEffect(() => {
    write();
    return screen?.addListener('focus', write);
  }, [screen, write]);
  return write;
};
