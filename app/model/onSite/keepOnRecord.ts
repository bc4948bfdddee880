import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { forgetRefusals } from './knownPasswords';

/** A record that may hold no more than where its main device is, and the session there. */
export type OnSiteNetwork = Partial<NetworkRecord>;

let moment = 0;

/** By networks, when what their records hold was changed or asked for, field by field. */
const since = new Map<string, Record<string, number>>();

/** Taken before a question: what is told or changed until the answer comes isn't replaced by it. */
export const beforeAsking = () => ++moment;

const notToldSince = ({ lnid }: OnSiteNetwork, told: OnSiteNetwork, asked: number): OnSiteNetwork => {
  if (!lnid) return told;
  const times = since.get(lnid) ?? {};
  const entries = Object.entries(told).filter(([field]) => (times[field] ?? 0) <= asked);
  since.set(lnid, { ...times, ...Object.fromEntries(entries.map(([field]) => [field, asked])) });
  return Object.fromEntries(entries);
};

/**
 * Changes the caller's record and, with `store`, the stored one. The caller's may be an older copy, so nothing else of it
 * is stored. `asked`: for what was read, when the question went out.
 */
export const keepOnRecord = async (
  network: OnSiteNetwork,
  told: OnSiteNetwork,
  store: boolean,
  asked = beforeAsking(),
) => {
  const changes = notToldSince(network, told, asked);
  Object.assign(network, changes);
  // The devices may have taken what they refused before.
  if ('kestroPassword' in changes) forgetRefusals(network);
  if (store && network.lnid) await networkStore.updateNetwork({ lnid: network.lnid, ...changes });
};
