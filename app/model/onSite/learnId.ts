import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkIdOf } from '#/services/device/deviceNetwork';
import { keepOnRecord } from './keepOnRecord';

/** Keeps the id that one of a network's devices has told, if the network's `lnid` is a stand-in. */
export const learnId = async (
  network: NetworkRecord,
  reportedIdentity: { networkId?: string | number } = {},
): Promise<void> => {
  const id = `${reportedIdentity.networkId || 0}`;
  // Devices that belong to no network say "0".
  if (id === '0' || [network.lnid, id].includes(networkIdOf(network))) return;
  await keepOnRecord(network, { idAtDevices: id }, true);
};
