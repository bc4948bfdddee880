import { Urls } from '#/core/constants/Urls';
import type { ProxyRequest } from '#/services/cloud/cloudCall';
import { nimboPost } from '#/services/cloud/transport';
import type { Reply } from './refusals';

export const NO_ACCOUNT = 24;
export const REGISTERED = 1045;
/** The account still has to be activated by the link in the mail. It works without that for some days. */
export const ACTIVATION_DUE = 1074;
/** The account wasn't activated in time. */
export const ACTIVATION_EXPIRED = 1070;

/** Registered, but not activated by the link in the mail yet. */
export const isUnactivated = (code?: number): boolean => code === ACTIVATION_DUE || code === ACTIVATION_EXPIRED;

/** Reads the state of a mail address. `area`: the region that sends its activation link. */
export const getMailState = (account: string): Promise<Reply & { area?: string }> => {
  const path = '/service/api/internationalRegister/check/activation/state?account=';
  const body: ProxyRequest = { method: 'GET', route: path + encodeURIComponent(account), timeout: 12000 };
  return nimboPost(Urls.nimboPath.proxyNoKey, body, {}, 12000);
};
