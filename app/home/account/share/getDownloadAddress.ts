import { store } from '#/core/store/store';
import { getWebPages } from '#/services/cloud/webPages';

/** Returns the download address, with the account that recommends the application. */
export const getDownloadAddress = (): string => {
  const account = store.getState().app.nimboAuth?.account || 'unknownagain';
  const address = `${getWebPages().download}/korimo/`;
  return `${address}?source=package&utm_source=app&utm_campaign=${encodeURIComponent(account)}`;
};
