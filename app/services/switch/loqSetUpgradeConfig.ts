import { loqPath } from '#/core/constants/paths/loqPath';
import { loqKestroPostUrl } from './transport';

/** Has a smart switch expect a firmware file at "/httpupg.cgi". `code` 0: it does. */
export const loqSetUpgradeConfig = (host: string, token: string) =>
  loqKestroPostUrl(host, loqPath.upgradeConfig, token, { mode: 'http' }, { retryTimes: 1 });
