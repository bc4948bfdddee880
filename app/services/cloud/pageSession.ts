import { store } from '#/core/store/store';
import { isCloudAddress } from './cloudAddress';

export type Fields = Record<string, string | number | boolean | null | undefined>;

/** The address with the fields that it does not carry yet. The cloud's pages read them behind their "#", too. */
export const withFields = (address: string, fields: Fields): string =>
  Object.entries(fields).reduce((url, [name, value]) => {
    if (url.includes(`?${name}=`) || url.includes(`&${name}=`)) return url;
    return `${url}${url.includes('?') ? '&' : '?'}${name}=${encodeURIComponent(value ?? '')}`;
  }, address);

/** Who is logged in; empty texts when nobody is. */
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
