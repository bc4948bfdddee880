import { commonDelay, forEachInTurns } from '#/core/helpers/time';
import type { Vault } from '#/core/storage/secrets';
import { untilDone } from '#/core/storage/untilDone';
import type { TextStorage } from '#/platform/storage/types';
import { createFrequentFields, WITHOUT_FREQUENT_FIELDS } from './frequentFields';
import type { NetworkRecord } from './NetworkRecord';
import { fromText } from './recordLine';
import { createSealedSecrets } from './sealedSecrets';
import { type StoredText, writeText } from './storedText';

// The networks are spread over a fixed number of buckets. Those of a bucket are stored together, as a text with a line
// for each. A network's id decides its bucket, so each change is one write of one text: it succeeds, or nothing
// changes. Many networks share a bucket, so that thousands are quickly read and written. One more text has the fields
// of all networks that change often.
//
// No text is written before it has been read: what is stored in it would be lost. Until then, changes wait in memory.

const BUCKETS = 64;
const BUCKETS_PER_TURN = 8;
const READS_AT_ONCE = 4;

const createBucket = (number: number) => ({
  number,
  storedText: { key: `networks:${number}` } as StoredText,
  /** Its networks with their stored lines. A line is empty until it is first written. */
  lines: new Map<NetworkRecord, string>(),
  isRead: false,
  /** Networks that were removed before the bucket was read. */
  removedLnids: new Set<string>(),
  /** Whether the phone has refused to store the last change. */
  isRefused: false,
});
type Bucket = ReturnType<typeof createBucket>;

const bucketNumberOf = (lnid: string): number => {
  let sum = 0;
  for (let i = 0; i < lnid.length; i++) sum = (31 * sum + lnid.charCodeAt(i)) % 65521;
  return sum % BUCKETS;
};

/**
 * Returns the networks that are kept in memory, and the functions that change and store them. Networks of other users
 * are kept, too, but hidden (`isPutAway`) until their owner signs in again. All are stored in groups ("buckets"), so
 * that a change doesn't write all of them. Calls `announce` when stored networks have been read, and after each try to
 * store what the phone has refused.
 */
export const createStoredRecords = (storage: TextStorage, openVault: () => Promise<Vault>, announce: () => void) => {
  /** All networks by `lnid`, also hidden ones. */
  const records = new Map<string, NetworkRecord>();
  const buckets = Array.from({ length: BUCKETS }, (_, number) => createBucket(number));
  const bucketOf = ({ lnid }: { lnid: string }) => buckets[bucketNumberOf(lnid)] as Bucket;
  const secrets = createSealedSecrets();
  /** Networks that can't be written as a line. */
  const unwritableRecords = new WeakSet<NetworkRecord>();
  const frequentFields = createFrequentFields(storage);

  const findVault = () => openVault().catch((error) => void console.log('secrets of networks stay closed:', error));

  /** Whether everything is read and stored. */
  const isSettled = () =>
    buckets.every(({ isRead, isRefused }) => isRead && !isRefused) &&
    frequentFields.isStored() &&
    !secrets.waiting.size;

  const drop = (record: NetworkRecord) => {
    records.delete(record.lnid);
    bucketOf(record).lines.delete(record);
    secrets.remove(record);
  };

  /** Adds a network in place of the one with the same `lnid`, if there is any. */
  const add = (record: NetworkRecord, line = '') => {
    const oldRecord = records.get(record.lnid);
    if (oldRecord) drop(oldRecord);
    records.set(record.lnid, record);
    bucketOf(record).lines.set(record, line);
  };

  /** Removes the network with that `lnid`, even if it has not been read yet. */
  const remove = ({ lnid }: { lnid: string }) => {
    const record = records.get(lnid);
    if (record) drop(record);
    const { isRead, removedLnids } = bucketOf({ lnid });
    if (!isRead) removedLnids.add(lnid);
  };

  /**
   * Adds the stored networks of a bucket to those in memory. `text`: what was read from the storage. A network that is
   * in memory already is newer than the stored one, and only gets the fields that it lacks.
   */
  const addStoredNetworks = (bucket: Bucket, text: string, vault: Vault | undefined) => {
    /** Networks whose stored lines lack the fields that change often. */
    const incompleteNetworks: NetworkRecord[] = [];
    for (const { record, line, sealedSecrets } of fromText(text)) {
      const newerRecord = records.get(record.lnid);
      // Another user's passwords must not get into the newer record.
      const isOthers = !!newerRecord && newerRecord.nimboUserId !== record.nimboUserId;
      if (isOthers || bucket.removedLnids.has(record.lnid)) continue;
      incompleteNetworks.push(newerRecord ?? record);
      if (newerRecord) Object.assign(newerRecord, { ...record, ...newerRecord });
      else add(record, line);
      if (sealedSecrets) secrets.add(newerRecord ?? record, sealedSecrets, vault);
    }
    frequentFields.addTo(incompleteNetworks, bucket.number);
    bucket.isRead = true;
  };

  const readBucket = async (bucket: Bucket, storedKeys: string[], vault: Vault | undefined) => {
    const { key } = bucket.storedText;
    try {
      // On most phones, many buckets are empty.
      const text = (storedKeys.includes(key) ? await storage.getItem(key) : null) ?? '';
      if (bucket.isRead) return;
      bucket.storedText.text = text;
      addStoredNetworks(bucket, text, vault);
    } catch (error) {
      console.error('some networks cannot be read:', error);
    }
  };

  const readBuckets = async () => {
    const unreadBuckets = buckets.filter(({ isRead }) => !isRead);
    if (!unreadBuckets.length && frequentFields.isRead()) return;
    const [vault, storedKeys] = await Promise.all([findVault(), storage.getAllKeys()]);
    // One after the other, they would mostly wait; all at once, they would hold up the screens. So some calls share the
    // list.
    const nextBuckets = unreadBuckets.values();
    const readNextBuckets = async () => {
      for (const bucket of nextBuckets) await readBucket(bucket, storedKeys, vault);
    };
    await Promise.all([frequentFields.read(), ...Array.from({ length: READS_AT_ONCE }, readNextBuckets)]);
    announce();
  };

  let currentLoad: Promise<void> | undefined;
  /** Reads the buckets that could not be read before. */
  const load = (): Promise<void> => {
    currentLoad ??= readBuckets()
      .catch((error) => console.error('the stored networks cannot be read:', error))
      .finally(() => {
        currentLoad = undefined;
      });
    return currentLoad;
  };

  /** Brings the lines of due networks up to date, and returns all lines of the bucket. */
  const renewLines = ({ lines }: Bucket, isDue: (record: NetworkRecord) => boolean, vault: Vault | undefined) => {
    // A network's line also has the fields that change often while they can't be stored apart.
    const otherValues = frequentFields.isStored() ? WITHOUT_FREQUENT_FIELDS : {};
    for (const [record, line] of lines) {
      if (line && !isDue(record)) continue;
      try {
        secrets.unlock(record, vault);
        lines.set(record, secrets.toLine(record, otherValues, vault));
        unwritableRecords.delete(record);
      } catch (error) {
        // It keeps its older line, and the others are stored all the same.
        unwritableRecords.add(record);
        console.error(`network ${record.lnid} cannot be stored:`, error);
      }
    }
    return [...lines.values()].filter(Boolean);
  };

  const writeBucket = async (bucket: Bucket, isDue: (record: NetworkRecord) => boolean, vault: Vault | undefined) => {
    try {
      if (!bucket.isRead) throw new Error('the stored ones have not been read yet');
      await writeText(storage, bucket.storedText, renewLines(bucket, isDue, vault).join('\n'));
      bucket.isRefused = false;
    } catch (error) {
      bucket.isRefused = true;
      console.error('networks cannot be written:', error);
    }
  };

  /**
   * Stores the given networks, and those that the phone has refused to store before. Without a list, stores all that
   * have changed.
   */
  const write = async (networks?: { lnid: string }[]): Promise<void> => {
    const wasSettled = isSettled();
    const lnids = new Set(networks?.map(({ lnid }) => lnid));
    const isDue = ({ lnid }: NetworkRecord) => !networks || lnids.has(lnid);
    const refusedBuckets = buckets.filter(({ isRead, isRefused }) => isRead && isRefused);
    const usedBuckets = buckets.filter(({ lines, storedText }) => lines.size || storedText.text !== '');
    const dueBuckets = networks ? [...new Set([...networks.map(bucketOf), ...refusedBuckets])] : usedBuckets;
    if (!networks || dueBuckets.some(({ isRead }) => !isRead)) await load();
    const vault = await findVault();
    // Thousands of networks have just been changed: let the screens in first.
    if (dueBuckets.length > BUCKETS_PER_TURN) await commonDelay(0);
    await frequentFields.write(dueBuckets.filter(({ isRead }) => isRead));
    while (dueBuckets.length) {
      const startedAt = performance.now();
      const writes: Promise<void>[] = [];
      const nextBuckets = dueBuckets.splice(0, BUCKETS_PER_TURN);
      await forEachInTurns(nextBuckets, (bucket) => void writes.push(writeBucket(bucket, isDue, vault)));
      await Promise.all(writes);
      // Give other work as much time as this took. Otherwise a synchronisation would wait, and hold up the screens.
      if (dueBuckets.length) await commonDelay(performance.now() - startedAt);
    }
    if (!isSettled()) retry();
    if (!isSettled() || !wasSettled) announce();
  };

  const retry = untilDone(() => write(), isSettled);

  let firstLoad: Promise<void> | undefined;

  return {
    records,
    /** Resolves once the stored records have been read. The first call begins to read them. */
    whenLoaded: (): Promise<void> => {
      firstLoad ??= load().then(() => void (isSettled() || retry()));
      return firstLoad;
    },
    write,
    add,
    remove,

    /** Replaces everything that is known of the network. */
    replace: (record: NetworkRecord): void => {
      remove(record);
      add(record);
    },

    /** Also removes hidden networks, and those that have not been read yet. */
    removeAll: (): void => {
      for (const record of [...records.values()]) drop(record);
      // What is stored there doesn't count any more.
      for (const bucket of buckets) bucket.isRead = true;
    },

    /**
     * Whether the phone has refused to store the network, or some of its secrets. They are lost if the application ends
     * now. Not yet so for a new network that is about to be written.
     */
    isRefused: (record: NetworkRecord): boolean =>
      bucketOf(record).isRefused || secrets.waiting.has(record) || unwritableRecords.has(record),

    /**
     * Whether the phone has refused to store the last change of the network, even its removal. It is undone if the
     * application ends now.
     */
    isOutdated: (network: { lnid: string }): boolean => bucketOf(network).isRefused,

    isSecretsOpen: secrets.isOpen,
    isWifiLost: secrets.isWifiLost,
  };
};
