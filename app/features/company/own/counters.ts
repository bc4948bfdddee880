import { isCloudAddress } from '#/services/cloud/cloudAddress';
import { withFields, withSession } from '#/services/cloud/pageSession';

/** A figure of the user's business and the page behind it, from the content of the home page. */
export type Counter = { key: string; title: string; unit?: string; url: string; role?: string };

const extraFields: Record<string, Record<string, string>> = {
  managerCustomerCount: { onlyYou: 'True' },
  totalSales: { isSelf: 'true' },
};

/** Returns undefined for a page outside the cloud: it must not get the login, which the address contains. */
export const counterPage = (base: string, { key, url }: Counter): string | undefined => {
  const address = base + url;
  if (isCloudAddress(address)) return withFields(withSession(address), extraFields[key] ?? {});
  console.log('the page of a counter lies outside the cloud', key);
};
