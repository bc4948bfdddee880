import { store } from '#/core/store/store';
import { getWebPages } from '#/services/cloud/webPages';

/** Returns the address for downloading the application. It contains the account that recommends it. */
export const appAddress = (): string => {
  const account = store.getState().app.nimboAuth?.account || 'unknownagain';
  const address = `${getWebPages().download}/korimo/`;
  return `${address}?source=package&utm_source=app&utm_campaign=${encodeURIComponent(account)}`;
};
