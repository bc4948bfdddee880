import { I18n } from '#/core/text/I18n';
import { type CloudRequest, failText } from '#/services/cloud/cloudCall';
import { getSession } from '#/services/cloud/pageSession';

export type Id = string | number;

/** Returns the user and his login key for a path. Throws if he has signed out, so that nothing is sent. */
export const getLogin = (): [userFlag: string, key: string] => {
  const { userFlag, key } = getSession();
  if (!key) throw new Error(I18n.t('cloudCommon.sessionNotValid'));
  return [userFlag, key];
};

const row = <R>(method: 'GET' | 'POST', route: string, failure: string, data?: object): CloudRequest<R> => ({
  via: 'nimbo4',
  method,
  route,
  data,
  wait: 15000,
  failure: failText(failure) as CloudRequest<R>['failure'],
});

/** For requests about companies and their people. `failure`: the key of the text for a request without an answer. */
export const readMarket = <R = object>(route: string, failure: string): CloudRequest<R> => ({
  ...row<R>('GET', route, failure),
  mayLack: ['data'],
});
export const askMarket = <R = object>(route: string, failure: string, data: object = {}): CloudRequest<R> =>
  row('POST', route, failure, data);
