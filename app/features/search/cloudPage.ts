import { Urls } from '#/core/constants/Urls';
import { store } from '#/core/store/store';
import { getNimbo4Url, getS2b2cUrl } from '#/services/cloud/hosts';

export type Fields = Record<string, string | number | boolean | null | undefined>;

const originOf = (address: string) => {
  try {
    return new URL(address).origin;
  } catch {
    return undefined;
  }
};

/** Whether a page lies on one of the cloud's own web hosts. Only these may learn who is logged in. */
export const isCloudPage = (address: string): boolean => {
  const origin = originOf(address);
  return !!origin && [Urls.nimbo4, getNimbo4Url(), getS2b2cUrl()].some((own) => originOf(own) === origin);
};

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
  if (!isCloudPage(address)) return address;
  const { account, userFlag, key } = getSession();
  return withFields(address, { userFlag, accountId: account, accessKey: key });
};
