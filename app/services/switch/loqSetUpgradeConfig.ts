import { loqKestroPostUrl } from './transport';

/** Has a smart switch expect a firmware file at "/httpupg.cgi". `code` 0: it does. */
export const loqSetUpgradeConfig = (host: string, token: string) =>
  loqKestroPostUrl(host, '/upgrade_config.cgi', token, { mode: 'http' }, { retryTimes: 1 });
