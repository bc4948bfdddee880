import { kvStorage } from '#/core/storage/kvStorage';
import type { NetworkRecord, SyncStatus } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';

// Whose networks stay on the phone, however somebody signs in or out: what the cloud has can go, since its owner gets it
// back from there. What only this phone has stays until it is pushed, and lists show it to nobody but its owner.

/** The cloud never accepted it: nobody could bring it back. */
const isOnlyHere = ({ syncNimboStatus: status, nimboGroupId }: NetworkRecord) =>
  !nimboGroupId && (status === 'NOSYNC' || status === 'SYNCERR');

const isOf = (account: string) => (network: NetworkRecord) => !network.nimboUserId || network.nimboUserId === account;

type Names = Record<string, string>;

/** The names under which this user has signed in on this phone, such as a phone number and a mail address. */
const namesOf = async (account: string, userFlag = ''): Promise<Set<string>> => {
  const remember = (known?: Names) => ({ ...known, [account]: userFlag });
  const names = await kvStorage.update<Names>('accountNames', remember).catch(() => undefined);
  return new Set([account, ...Object.keys(names ?? {}).filter((name) => userFlag && names?.[name] === userFlag)]);
};

/** Somebody signs in: his networks and those made while nobody was signed in are his, the others go or stay hidden. */
export const takeOverNetworks = async (account: string, userFlag?: string): Promise<void> => {
  await networkStore.loading;
  const names = await namesOf(account, userFlag);
  const gone: NetworkRecord[] = [];
  for (const network of networkStore.queryNetwork()) {
    if (!network.nimboUserId || names.has(network.nimboUserId)) network.nimboUserId = account;
    else if (!isOnlyHere(network)) gone.push(network);
  }
  await networkStore.batchDeleteNetworks(gone);
  await networkStore.flushDb();
};

/** Takes what the cloud kept for the account. What the phone still has is left alone: it also holds the passwords. */
export const importMissing = async (account: string, kept: NetworkRecord[]): Promise<void> => {
  const known = new Set(networkStore.queryNetwork().map(({ lnid }) => lnid));
  const missing = kept.filter(({ lnid }) => !known.has(lnid));
  await networkStore.importNetworks(missing.map((network) => ({ ...network, nimboUserId: account })));
};

/** The account's networks that only this phone has: "NOSYNC" wait for the next push, "SYNCERR" the cloud refused. */
export const unpushedNetworks = (account: string, status: SyncStatus): NetworkRecord[] => {
  const isOwn = isOf(account);
  return networkStore.queryNetwork({
    filter: (network) => network.syncNimboStatus === status && isOnlyHere(network) && isOwn(network),
  });
};

/** Whether the cloud still has a network that the account's user has deleted here. */
export const hasDeletions = (account: string): boolean => {
  const isOwn = isOf(account);
  return networkStore.queryNetwork({ filter: (n) => n.syncNimboStatus === 'DELETE' && isOwn(n) }).length > 0;
};

/** Somebody signs out: nothing stays but what others have only here. */
export const leaveNetworks = (account: string): Promise<void> => {
  const isOwn = isOf(account);
  return networkStore.batchDeleteNetworks(
    networkStore.queryNetwork({ filter: (network) => isOwn(network) || !isOnlyHere(network) }),
  );
};
