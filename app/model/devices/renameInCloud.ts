import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { changeAtCloud } from '#/model/cloud/atCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { setDevName } from '#/services/cloud/deviceClients';
import { getDeviceInfo } from './getDevicesList';

/** Renames a device of a network through the cloud. */
export const renameInCloud = async (network: NetworkRecord, sn: string, name: string): Promise<void> => {
  const isNamed = async () => (await ensureSuccess(getDeviceInfo(network, true, sn))).data?.aliasName === name;
  await changeAtCloud(network, (groupId) => setDevName(sn, groupId, name), isNamed);
  // Lists that were read before show it under its old name.
  store.dispatch(appActions.clearCloudDeviceList());
};
