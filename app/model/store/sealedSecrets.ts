import type { Vault } from '#/core/storage/secrets';
import type { NetworkRecord } from './NetworkRecord';
import { type Kept, toKept, toLine } from './recordLine';
import { emptyPlaces, isWifiMissing, joinSecrets, splitSecrets, wifiPlaces } from './recordSecrets';

/**
 * Keeps the stored secrets of each record. Their key may be out of reach for a while, or for good: `retry` is called
 * with each record that has to wait for it.
 */
export const createSealedSecrets = (retry: (record: NetworkRecord) => void) => {
  const sealed = new WeakMap<NetworkRecord, Kept>();

  const isWifiLost = (record: NetworkRecord): boolean => {
    const { secrets, places = [] } = sealed.get(record) ?? {};
    return secrets !== undefined && isWifiMissing(record, places);
  };

  return {
    get: (record: NetworkRecord): Kept => sealed.get(record) ?? toKept('', [], []),
    set: (record: NetworkRecord, kept: Kept): void => void sealed.set(record, kept),
    remove: (record: NetworkRecord): void => void sealed.delete(record),

    /** Opens the stored secrets and puts them into their record. Fields that have been set since stay. */
    unlock: (record: NetworkRecord, vault: Vault | undefined): void => {
      const kept = sealed.get(record);
      if (!kept || kept.secrets !== undefined) return;
      if (!vault) {
        retry(record);
        return;
      }
      const opened = kept.text.split(' ').map(vault.unseal);
      for (const secrets of opened) joinSecrets(record, secrets ?? '', kept.outdated);
      // Their key may be gone for good.
      kept.secrets = (opened.length === 1 && opened[0]) || '';
    },

    /** Returns the record as the line to be stored, with other values for some of its fields. */
    toLine: (record: NetworkRecord, otherNetwork: Partial<NetworkRecord>, vault: Vault | undefined): string => {
      const { open, secrets, found } = splitSecrets({ ...record, ...otherNetwork });
      const before = sealed.get(record) ?? toKept('', [], []);
      const set = wifiPlaces(found);
      // A record whose secrets are still closed gives the same line again.
      const isClosed = before.secrets === undefined;
      const places = isClosed ? [...before.places, ...set] : [...set, ...emptyPlaces(record, before.places)];
      const kept = { ...before, places: [...new Set(places)] };
      // Keep the sealed text until there are new secrets and the key to seal them.
      if (secrets !== (kept.secrets ?? '')) {
        if (vault) Object.assign(kept, { text: secrets && vault.seal(secrets), secrets, outdated: [] });
        else {
          kept.outdated = [...new Set([...kept.outdated, ...set])];
          retry(record);
        }
      }
      sealed.set(record, kept);
      return toLine(open, kept);
    },

    isWifiLost,
    isOpen: (record: NetworkRecord): boolean => !sealed.has(record) || sealed.get(record)?.secrets !== undefined,
  };
};
