import { kvStorage } from '#/core/storage/kvStorage';
import { store } from '#/core/store/store';
import type { NetworkRecord, SyncStatus } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { getOwner, isOwnedBy } from '#/model/store/ownership';

// Decides which networks stay on the phone when users sign in or out. Those in the cloud can go, since their owner gets
// them back from there. Those that the cloud has refused or not got yet stay, hidden until their owner returns.

const isInCloud = ({ syncNimboStatus: status, nimboGroupId }: NetworkRecord) =>
  status === 'SYNCOK' || (!!nimboGroupId && status !== 'DELETE');

/** Not before the cloud knows what kind of place it is. */
const mayBeDeleted = (network: NetworkRecord) => isInCloud(network) && !network.placeDue;

/** Deletes networks from the phone, with the passwords of their devices. Nothing else does when the user changes. */
const deleteSynced = (isUnneeded: (network: NetworkRecord) => boolean): Promise<void> =>
  networkStore.batchDeleteNetworks(
    networkStore.queryNetwork({ filter: (network) => mayBeDeleted(network) && isUnneeded(network) }),
  );

/**
 * Deletes the networks that are in the cloud after the user has signed out. After an expired or unread login they stay:
 * the cloud lacks the passwords of their devices.
 */
export const releaseSynced = async (): Promise<void> => {
  await networkStore.loading;
  if (!store.getState().app.nimboAuth && !getOwner()) await deleteSynced(() => true);
};

type Names = Record<string, string>;

/** Returns all names with which this user has signed in on this phone, such as a phone number and a mail address. */
export const namesOf = async (account: string, userFlag = ''): Promise<Set<string>> => {
  const remember = (storedNames?: Names) => ({ ...storedNames, [account]: userFlag });
  const names = await kvStorage.update<Names>('accountNames', remember).catch(() => undefined);
  return new Set([account, ...Object.keys(names ?? {}).filter((name) => userFlag && names?.[name] === userFlag)]);
};

/** Returns the name with which this user last signed in here. */
export const knownName = async (userFlag: string | undefined): Promise<string | undefined> => {
  const names = await kvStorage.readData<Names>('accountNames').catch((): Names => ({}));
  const isUsersName = (name: string) => name && name !== userFlag && names[name] === userFlag;
  return userFlag ? Object.keys(names).findLast(isUsersName) : undefined;
};

/** Gives the user who signs in his networks and those made without a login. Deletes or hides the others. */
export const takeOverNetworks = async (account: string, userFlag?: string): Promise<void> => {
  await networkStore.loading;
  const names = await namesOf(account, userFlag);
  const isOwn = ({ nimboUserId }: NetworkRecord) => !nimboUserId || names.has(nimboUserId);
  void deleteSynced((network) => !isOwn(network));
  void networkStore.showTo(isOwn);
  const takenNetworks = networkStore.queryNetwork({
    filter: (network) => isOwn(network) && network.nimboUserId !== account,
  });
  for (const network of takenNetworks) network.nimboUserId = account;
  if (takenNetworks.length) void networkStore.flushDb();
};

/** The refused networks that this phone has had or taken back. */
const TAKEN_BACK_KEY = 'refusedTakenBack';

const noteTaken = (networks: NetworkRecord[]) =>
  kvStorage.update<string[]>(TAKEN_BACK_KEY, (takenIds) => [
    ...new Set([...(takenIds ?? []), ...networks.map(({ lnid }) => lnid)]),
  ]);

/**
 * Imports the networks that the cloud kept for the account, except those still on the phone, which include passwords.
 * Imports each only once: the cloud keeps its list, and the user may have deleted the network.
 */
export const importMissing = async (account: string, keptNetworks: NetworkRecord[]): Promise<void> => {
  const takenIds = await kvStorage.readData<string[]>(TAKEN_BACK_KEY).catch(() => []);
  const knownIds = new Set([...takenIds, ...networkStore.queryNetwork().map(({ lnid }) => lnid)]);
  const missingNetworks = keptNetworks.filter(({ lnid }) => !knownIds.has(lnid));
  await networkStore.importNetworks(
    missingNetworks.map((network): NetworkRecord => ({ ...network, nimboUserId: account })),
  );
  await noteTaken(keptNetworks);
};

/**
 * Returns networks that aren't in the cloud yet: "NOSYNC" waits for a push, "SYNCERR" was refused, "DELETE" is still
 * there.
 */
export const pendingNetworks = (account: string, status: SyncStatus): NetworkRecord[] => {
  const isOwn = isOwnedBy(account);
  return networkStore.queryNetwork({
    filter: (network) => network.syncNimboStatus === status && !isInCloud(network) && isOwn(network),
  });
};

/**
 * Hides the networks of a user who signs out, or deletes them if they are in the cloud. The cloud has the list of
 * refused ones by now. Returns those that exist only here.
 */
export const leaveNetworks = async (account: string): Promise<NetworkRecord[]> => {
  const refusedNetworks = pendingNetworks(account, 'SYNCERR');
  await noteTaken(refusedNetworks).catch((error) => console.log('refused networks not noted', error));
  const remainingNetworks = [...refusedNetworks, ...pendingNetworks(account, 'NOSYNC')];
  for (const network of [...remainingNetworks, ...pendingNetworks(account, 'DELETE')]) network.nimboUserId = account;
  await deleteSynced(() => true);
  await networkStore.showTo(isOwnedBy(undefined));
  return remainingNetworks;
};
