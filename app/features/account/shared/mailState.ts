import { Urls } from '#/core/constants/Urls';
import { nimboPost } from '#/services/cloud/transport';
import type { Reply } from './refusals';

export const NO_ACCOUNT = 24;
export const REGISTERED = 1045;
/** Registered, and still to be activated by the link in the mail. */
export const isUnactivated = (code?: number): boolean => code === 1074 || code === 1070;

/** What the cloud knows of a mail address; `area` is where its activation link is sent from. */
export const getMailState = (account: string): Promise<Reply & { area?: string }> => {
  const path = '/service/api/internationalRegister/check/activation/state?account=';
  const body = { method: 'GET', route: path + encodeURIComponent(account), timeout: 12000 };
  return nimboPost(Urls.nimboPath.proxyNoKey, body, {}, 12000);
};
