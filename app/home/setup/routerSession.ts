import { Urls } from '#/core/constants/Urls';
import { renewSession } from '#/model/create/steps';
import type { NetworkData } from '#/model/create/types';

/** The session at a new router, a fresh one where the user has thought for longer than it lasts. */
export const routerSession = async (networkData: NetworkData): Promise<string> => {
  await renewSession({ host: Urls.kestro, sid: networkData.kestroUserToken ?? '', networkData });
  return networkData.kestroUserToken ?? '';
};
