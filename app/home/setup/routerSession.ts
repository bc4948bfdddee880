import { Urls } from '#/core/constants/Urls';
import { type NetworkData, renewSession } from '#/features/createNet';

/** The session at a new router, a fresh one where the user has thought for longer than it lasts. */
export const routerSession = async (networkData: NetworkData): Promise<string> => {
  await renewSession({ host: Urls.kestro, sid: networkData.kestroUserToken ?? '', networkData });
  return networkData.kestroUserToken ?? '';
};
