import { appUtil } from '#/core/helpers/appUtil';
import type { CloudRequest } from '#/services/cloud/cloudCall';

/**
 * Returns a request that names the user in query and body, as these services expect. Signed out, the names are empty.
 */
export const asUser = <R = object>(
  path: (key: string, userFlag: string) => string,
  furtherFields: object = {},
): CloudRequest<R> => {
  const { staId, nimboAuth } = appUtil._getStaIdAndNimboAuth();
  const { account: accountId = '', userFlag = '', key = '' } = nimboAuth ?? {};
  return {
    via: 'nimbo4',
    method: 'POST',
    route: path(key, userFlag),
    data: { staId, userFlag, accountId, ...furtherFields },
  };
};
