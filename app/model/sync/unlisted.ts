import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { failed } from '#/services/cloud/cloudCall';
import { fetchNetworkKvFromNimbo } from '#/services/cloud/networkSettings';
import { withTenant } from '#/services/cloud/tenants';
import { readOwnList } from './readOwnList';
import { readSharedList } from './readSharedList';
import type { SyncRun } from './syncRun';
import { type CloudGroup, lnidOf } from './takeGroups';

/** Networks that no list of the cloud has named yet, with the time when each was last heard of. */
export type Unlisted = Map<string, number | undefined>;

export const asUnlisted = (records: Iterable<NetworkRecord>): Unlisted =>
  new Map([...records].map(({ lnid, syncNimboTime }) => [lnid, syncNimboTime]));

export const strikeListed = (unlisted: Unlisted, groups: CloudGroup[]): void => {
  for (const group of groups) unlisted.delete(lnidOf(group));
};

/** There is no such network, or none that this user may see. */
export const GONE = [19, 2047, 31017];
const UNAVAILABLE_CODES = [429, 500, 5001];

/** Which lists still name other networks. One that is empty may come from a cloud that is ailing. */
type Named = { own: boolean; shared: boolean };

/** While the lists name others, any refusal says that a network is gone, unless the cloud is ailing. */
const isGone = ({ isShared }: NetworkRecord, named: Named, code = 0): boolean => {
  const isSound = named.own || (isShared && named.shared);
  return isSound ? code > 0 && !UNAVAILABLE_CODES.includes(code) : GONE.includes(code);
};

const PARALLEL_REQUESTS = 20;

/** Those of which the cloud says, when it is asked for each, that they are gone. */
const missing = async (run: SyncRun, networks: NetworkRecord[], named: Named): Promise<NetworkRecord[]> => {
  const gone: NetworkRecord[] = [];
  for (const tenantId of new Set(networks.map((one) => one.tenantId))) {
    const there = networks.filter((one) => one.tenantId === tenantId);
    for (let i = 0; i < there.length && !run.over; i += PARALLEL_REQUESTS) {
      const batch = there.slice(i, i + PARALLEL_REQUESTS);
      const ask = () => Promise.all(batch.map((one) => fetchNetworkKvFromNimbo(one)));
      // Where nothing is shared any more, the user may not even enter.
      const answers = await withTenant({ tenantId }, ask, { anew: true }).catch((error) =>
        batch.map(() => failed(error)),
      );
      gone.push(...batch.filter((one, at) => isGone(one, named, answers[at]?.code)));
    }
  }
  return gone;
};

/**
 * The one place where a synchronisation takes networks off the phone, and with them the passwords of their devices. A
 * list misses what moves up a page while it is read, what changes hands, and everything when somebody with the same login
 * works in another tenant or the cloud is ailing. So both lists are read whole twice more, what was heard of since stays,
 * and the cloud is asked for each network by itself.
 */
export const dropUnlisted = async (run: SyncRun, unlisted: Unlisted): Promise<void> => {
  const named: Named = { own: false, shared: false };
  for (let look = 1; look <= 2; look++) {
    if (!unlisted.size || run.over) return;
    named.own = false;
    const strikeOwn = (groups: CloudGroup[]) => {
      named.own ||= groups.length > 0;
      strikeListed(unlisted, groups);
    };
    if (!(await readOwnList(run, false, strikeOwn))) return;
    const shared = await readSharedList(run);
    if (!shared) return;
    named.shared = shared.length > 0;
    strikeListed(unlisted, shared);
  }
  // What the cloud has refused or not yet taken is nowhere else.
  const isUnheardOf = ({ lnid, syncNimboStatus, syncNimboTime }: NetworkRecord) =>
    (syncNimboStatus === 'SYNCOK' || syncNimboStatus === 'DELETE') &&
    unlisted.has(lnid) &&
    unlisted.get(lnid) === syncNimboTime;
  const left = networkStore.queryNetwork({ filter: isUnheardOf });
  const unknown = left.filter(({ nimboGroupId }) => !nimboGroupId);
  const known = left.filter(({ nimboGroupId }) => nimboGroupId);
  const gone = [...unknown, ...(await missing(run, known, named))].filter(isUnheardOf);
  if (run.over) return;
  // One that no list has ever named went into another tenant: it is pushed again.
  const isAstray = ({ isSent, syncNimboStatus }: NetworkRecord) => !!isSent && syncNimboStatus === 'SYNCOK';
  const astray = gone.filter(isAstray);
  const dropped = gone.filter((one) => !isAstray(one));
  for (const { lnid } of astray) {
    await networkStore.updateNetwork({ lnid, nimboGroupId: undefined, syncNimboStatus: 'NOSYNC' });
  }
  if (dropped.length) await networkStore.batchDeleteNetworks(dropped);
};
