import { forEachInTurns } from '#/core/helpers/time';
import type { TextStorage } from '#/platform/storage/types';
import type { NetworkRecord } from './NetworkRecord';
import { type StoredText, writeText } from './storedText';

/** Fields that every synchronisation changes. They are stored apart, so that the records needn't be written again. */
const FIELDS = ['syncNimboTime', 'lastAccessTime', 'staCount', 'upRate', 'downRate'] as const;

const KEY = 'networks:frequent';

export const WITHOUT_FREQUENT_FIELDS: Partial<NetworkRecord> = Object.fromEntries(
  FIELDS.map((field) => [field, undefined]),
);

/** Returns the values of these fields, each after the id of its network. */
const toLine = (networks: NetworkRecord[]): string =>
  JSON.stringify(networks.map((network) => [network.lnid, ...FIELDS.map((field) => network[field])]));

/** Sets the fields of networks to their values in a line. Those that a network has already are newer. */
const addFields = (networks: NetworkRecord[], line = '') => {
  try {
    const entries: [id: string, ...values: unknown[]][] = JSON.parse(line || '[]');
    const entriesById = new Map(entries.map((entry) => [entry[0], entry]));
    for (const network of networks) {
      const entry = entriesById.get(network.lnid);
      FIELDS.forEach((field, index) => {
        const value = entry?.[index + 1];
        if (typeof value === 'number') network[field] ??= value;
      });
    }
  } catch (error) {
    console.error('the times of the last synchronisation are damaged:', error);
  }
};

/** Returns the functions that store these fields of all networks in one text, with a line for each bucket. */
export const createFrequentFields = (storage: TextStorage) => {
  const storedText: StoredText = { key: KEY };
  let lines: string[] = [];
  /** The text isn't written before it has been read. */
  let isRead = false;
  let isRefused = false;
  /** Networks that were read before the text, by the number of their bucket. */
  const incompleteNetworks = new Map<number, NetworkRecord[]>();

  return {
    isRead: (): boolean => isRead,

    /** Returns false while the phone refuses to read or write them. */
    isStored: (): boolean => isRead && !isRefused,

    read: async (): Promise<void> => {
      if (isRead) return;
      try {
        storedText.text = await storage.getItem(KEY);
        lines = (storedText.text ?? '').split('\n');
        isRead = true;
        for (const [bucketNumber, networks] of incompleteNetworks) addFields(networks, lines[bucketNumber]);
        incompleteNetworks.clear();
      } catch (error) {
        console.error('the times of the last synchronisation cannot be read:', error);
      }
    },

    /** Gives the networks of a bucket their fields, as soon as these have been read. */
    addTo: (networks: NetworkRecord[], bucketNumber: number): void => {
      if (isRead) addFields(networks, lines[bucketNumber]);
      else incompleteNetworks.set(bucketNumber, networks);
    },

    /** Stores the fields of all networks in the given buckets. */
    write: async (buckets: { number: number; lines: Map<NetworkRecord, string> }[]): Promise<void> => {
      if (!isRead) return;
      await forEachInTurns(buckets, (bucket) => {
        lines[bucket.number] = toLine([...bucket.lines.keys()]);
      });
      try {
        await writeText(storage, storedText, lines.join('\n'));
        isRefused = false;
      } catch (error) {
        isRefused = true;
        console.error('the times of the last synchronisation cannot be written:', error);
      }
    },
  };
};
