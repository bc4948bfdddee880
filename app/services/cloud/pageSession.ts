import { store } from '#/core/store/store';
import { isCloudAddress } from './cloudAddress';

export type Fields = Record<string, string | number | boolean | null | undefined>;

/** Adds missing query fields to an address. The cloud's pages also read fields after their "#". */
export const withFields = (address: string, fields: Fields): string =>
  Object.entries(fields).reduce((url, [name, value]) => {
    if (url.includes(`?${name}=`) || url.includes(`&${name}=`)) return url;
    return `${url}${url.includes('?') ? '&' : '?'}${name}=${encodeURIComponent(value ?? '')}`;
  }, address);

/** Returns the current login, with empty texts if nobody is signed in. */
export const getSession = () => {
  const { account = '', userFlag = '', key = '' } = store.getState().app.nimboAuth ?? {};
  return { account, userFlag, key };
};

/** Adds the login to the address of a page of the cloud, and leaves every other address as it is. */
export const withSession = (address: string): string => {
  if (!isCloudAddress(address)) return address;
  const { account, userFlag, key } = getSession();
  return withFields(address, { userFlag, accountId: account, accessKey: key });
};
