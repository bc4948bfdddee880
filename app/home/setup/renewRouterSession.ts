import { Urls } from '#/core/constants/Urls';
import { renewSession } from '#/model/create/steps';
import type { NetworkData } from '#/model/create/types';

/** Returns the session at a new router, renewed if it has expired. */
export const renewRouterSession = async (networkData: NetworkData): Promise<string> => {
  await renewSession({ host: Urls.kestro, sid: networkData.kestroUserToken ?? '', networkData });
  return networkData.kestroUserToken ?? '';
};
