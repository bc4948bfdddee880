import { kvStorage } from '#/core/storage/kvStorage';
import { store } from '#/core/store/store';
import type { NetworkRecord, SyncStatus } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { getOwner, isOwnedBy } from '#/model/store/ownership';

// Whose networks stay on the phone, however somebody signs in or out: what the cloud has can go, since its owner gets it
// back from there. What the cloud has refused or has yet to hear stays, out of sight until its owner is back.

const isInCloud = ({ syncNimboStatus: status, nimboGroupId }: NetworkRecord) =>
  status === 'SYNCOK' || (!!nimboGroupId && status !== 'DELETE');

/** Not before the cloud has heard what kind of place it is. */
const mayLeave = (network: NetworkRecord) => isInCloud(network) && !network.placeDue;

/** The one place where a change of the user takes networks off the phone, and with them the passwords of their devices. */
const release = (mayGo: (network: NetworkRecord) => boolean): Promise<void> =>
  networkStore.batchDeleteNetworks(
    networkStore.queryNetwork({ filter: (network) => mayLeave(network) && mayGo(network) }),
  );

/**
 * After somebody has signed out, what the cloud has is nobody's business here. Whose login has run out, or can't be read
 * yet, keeps his networks: the cloud doesn't have the passwords of their devices.
 */
export const releaseSynced = async (): Promise<void> => {
  await networkStore.loading;
  if (!store.getState().app.nimboAuth && !getOwner()) await release(() => true);
};

type Names = Record<string, string>;

/** The names under which this user has signed in on this phone, such as a phone number and a mail address. */
export const namesOf = async (account: string, userFlag = ''): Promise<Set<string>> => {
  const remember = (known?: Names) => ({ ...known, [account]: userFlag });
  const names = await kvStorage.update<Names>('accountNames', remember).catch(() => undefined);
  return new Set([account, ...Object.keys(names ?? {}).filter((name) => userFlag && names?.[name] === userFlag)]);
};

/** The name under which this user signed in here before. */
export const knownName = async (userFlag: string | undefined): Promise<string | undefined> => {
  const names = await kvStorage.readData<Names>('accountNames').catch((): Names => ({}));
  const isHis = (name: string) => name && name !== userFlag && names[name] === userFlag;
  return userFlag ? Object.keys(names).findLast(isHis) : undefined;
};

/** Somebody signs in: his networks and those made while nobody was signed in are his, the others go or stay hidden. */
export const takeOverNetworks = async (account: string, userFlag?: string): Promise<void> => {
  await networkStore.loading;
  const names = await namesOf(account, userFlag);
  const isHis = ({ nimboUserId }: NetworkRecord) => !nimboUserId || names.has(nimboUserId);
  void release((network) => !isHis(network));
  void networkStore.showTo(isHis);
  const taken = networkStore.queryNetwork({ filter: (network) => isHis(network) && network.nimboUserId !== account });
  for (const network of taken) network.nimboUserId = account;
  if (taken.length) void networkStore.flushDb();
};

/** The networks on the cloud's list of refused ones that this phone has had. */
const TAKEN_BACK_KEY = 'refusedTakenBack';

const noteTaken = (networks: NetworkRecord[]) =>
  kvStorage.update<string[]>(TAKEN_BACK_KEY, (taken) => [
    ...new Set([...(taken ?? []), ...networks.map(({ lnid }) => lnid)]),
  ]);

/**
 * Takes what the cloud kept for the account. What the phone still has is left alone: it also holds the passwords. The
 * cloud keeps its list until it gets another, so each network is taken once: it may have been deleted since.
 */
export const importMissing = async (account: string, kept: NetworkRecord[]): Promise<void> => {
  const taken = await kvStorage.readData<string[]>(TAKEN_BACK_KEY).catch(() => []);
  const known = new Set([...taken, ...networkStore.queryNetwork().map(({ lnid }) => lnid)]);
  const missing = kept.filter(({ lnid }) => !known.has(lnid));
  await networkStore.importNetworks(missing.map((network) => ({ ...network, nimboUserId: account })));
  await noteTaken(kept);
};

/** What the cloud has yet to hear: "NOSYNC" waits for a push, "SYNCERR" was refused, "DELETE" is still there. */
export const pendingNetworks = (account: string, status: SyncStatus): NetworkRecord[] => {
  const isOwn = isOwnedBy(account);
  return networkStore.queryNetwork({
    filter: (network) => network.syncNimboStatus === status && !isInCloud(network) && isOwn(network),
  });
};

/**
 * Somebody signs out, whose refused networks the cloud has taken note of by now. Gives those of his networks that stay here
 * and nowhere else.
 */
export const leaveNetworks = async (account: string): Promise<NetworkRecord[]> => {
  const refused = pendingNetworks(account, 'SYNCERR');
  await noteTaken(refused).catch((error) => console.log('refused networks not noted', error));
  const left = [...refused, ...pendingNetworks(account, 'NOSYNC')];
  for (const network of [...left, ...pendingNetworks(account, 'DELETE')]) network.nimboUserId = account;
  await release(() => true);
  await networkStore.showTo(isOwnedBy(undefined));
  return left;
};
