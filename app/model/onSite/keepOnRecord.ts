import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { forgetRefusals } from './knownPasswords';

/** A network's record, or only the address of its main device with a session there. */
export type OnSiteNetwork = Partial<NetworkRecord>;

/**
 * Changes the caller's record and, with `savesRecord`, the stored one. The caller's may be an older copy, so nothing
 * else of it is stored.
 */
export const keepOnRecord = async (network: OnSiteNetwork, changes: OnSiteNetwork, savesRecord: boolean) => {
  Object.assign(network, changes);
  // The devices may now accept a password that they refused before. A login says so only of the device itself.
  if ('kestroPassword' in changes && !changes.kestroUserToken) forgetRefusals(network);
  if (savesRecord && network.lnid) await networkStore.updateNetwork({ lnid: network.lnid, ...changes });
};
