import { appUtil } from '#/core/helpers/appUtil';
import type { CloudRequest } from '#/services/cloud/cloudCall';

/** Posts in the name of the user, whom these services want in the query and in the body. Signed out, it is nobody. */
export const asUser = <R = object>(
  path: (key: string, userFlag: string) => string,
  more: object = {},
): CloudRequest<R> => {
  const { staId, nimboAuth } = appUtil._getStaIdAndNimboAuth();
  const { account: accountId = '', userFlag = '', key = '' } = nimboAuth ?? {};
  return { via: 'nimbo4', method: 'POST', route: path(key, userFlag), data: { staId, userFlag, accountId, ...more } };
};
