import { isCloudAddress } from '#/services/cloud/cloudAddress';
import { withFields, withSession } from '#/services/cloud/pageSession';

/** A figure of the user's business, with the page behind it, as the home content names them. */
export type Counter = { key: string; title: string; unit?: string; url: string; role?: string };

const more: Record<string, Record<string, string>> = {
  managerCustomerCount: { onlyYou: 'True' },
  totalSales: { isSelf: 'true' },
};

/** The page learns who is logged in: there is none as soon as its path would lead away from the cloud. */
export const counterPage = (base: string, { key, url }: Counter): string | undefined => {
  const address = base + url;
  if (isCloudAddress(address)) return withFields(withSession(address), more[key] ?? {});
  console.log('the page of a counter lies outside the cloud', key);
};
