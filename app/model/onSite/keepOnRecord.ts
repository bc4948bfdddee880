import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { forgetRefusals } from './knownPasswords';

/** A record that may hold no more than where its main device is, and the session there. */
export type OnSiteNetwork = Partial<NetworkRecord>;

/**
 * Changes the caller's record and, with `store`, the stored one. The caller's may be an older copy, so nothing else of it
 * is stored.
 */
export const keepOnRecord = async (network: OnSiteNetwork, changes: OnSiteNetwork, store: boolean) => {
  Object.assign(network, changes);
  // The devices may have taken what they refused before.
  if ('kestroPassword' in changes) forgetRefusals(network);
  if (store && network.lnid) await networkStore.updateNetwork({ lnid: network.lnid, ...changes });
};
