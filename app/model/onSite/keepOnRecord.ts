import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { forgetRefusals } from './knownPasswords';

/** A network's record, or only the address of its main device with a session there. */
export type OnSiteNetwork = Partial<NetworkRecord>;

let moment = 0;

/** By network: the moment when each field of its record was last changed or asked for. */
const changedAt = new Map<string, Record<string, number>>();

/** To be called before a question, so that its answer doesn't replace what has changed meanwhile. */
export const beforeAsking = () => ++moment;

/** Leaves out the fields that have changed since the question, and notes the moment for the others. */
const withoutOutdated = ({ lnid }: OnSiteNetwork, reportedFields: OnSiteNetwork, askedAt: number): OnSiteNetwork => {
  if (!lnid) return reportedFields;
  const changeTimes = changedAt.get(lnid) ?? {};
  const entries = Object.entries(reportedFields).filter(([field]) => (changeTimes[field] ?? 0) <= askedAt);
  changedAt.set(lnid, { ...changeTimes, ...Object.fromEntries(entries.map(([field]) => [field, askedAt])) });
  return Object.fromEntries(entries);
};

/**
 * Changes the caller's record and, with `savesRecord`, the stored one. The caller's may be an older copy, so nothing
 * else of it is stored. `askedAt`: for values that were read, what `beforeAsking` returned.
 */
export const keepOnRecord = async (
  network: OnSiteNetwork,
  reportedFields: OnSiteNetwork,
  savesRecord: boolean,
  askedAt = beforeAsking(),
) => {
  const changes = withoutOutdated(network, reportedFields, askedAt);
  Object.assign(network, changes);
  // The devices may now accept a password that they refused before. A login says so only of the device itself.
  if ('kestroPassword' in changes && !changes.kestroUserToken) forgetRefusals(network);
  if (savesRecord && network.lnid) await networkStore.updateNetwork({ lnid: network.lnid, ...changes });
};
