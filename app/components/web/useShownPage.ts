import { NavigationContext } from '@react-navigation/native';
import { useCallback, useContext, useEffect, useRef } from 'react';
import { type WebViewRecord, WebViewStorage } from './WebViewStorage';

/**
 * Keeps `WebViewStorage` on the web page that the user sees: writes the page's entries when it appears, when the user
 * comes back to it, and whenever the returned function is called. Pages under another screen or tab write nothing.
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
