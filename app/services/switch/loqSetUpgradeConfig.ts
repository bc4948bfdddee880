import { loqPath } from '#/core/constants/paths/loqPath';
import type { LoqForm } from './loq/loqPages';
import { loqKestroPostUrl } from './transport';

/** Makes a smart switch ready for a firmware file at "/httpupg.cgi". `code` 0: it is ready. */
export const loqSetUpgradeConfig = (host: string, token: string) =>
  loqKestroPostUrl(host, loqPath.upgradeConfig, token, { mode: 'http' } satisfies LoqForm, { retryTimes: 1 });
