import type { Vault } from '#/core/storage/secrets';
import type { NetworkRecord } from './NetworkRecord';
import { type Kept, toKept, toLine } from './recordLine';
import { emptyPlaces, isWifiMissing, joinSecrets, likelyWifiPlaces, splitSecrets, wifiPlaces } from './recordSecrets';

/**
 * What is known of the stored secrets of each record. The key to them may be out of reach for a while, or for good;
 * `retry` hears of the records that have to wait for it.
 */
export const createSealedSecrets = (retry: (lnid: string) => void) => {
  const sealed = new Map<string, Kept>();

  const isWifiLost = (record: NetworkRecord): boolean => {
    const { secrets, places = [] } = sealed.get(record.lnid) ?? {};
    return secrets !== undefined && isWifiMissing(record, places);
  };

  return {
    get: (lnid: string): Kept | undefined => sealed.get(lnid),
    set: (lnid: string, kept: Kept): void => void sealed.set(lnid, kept),
    remove: (lnid: string): void => void sealed.delete(lnid),

    /** Puts the stored secrets into their record. What has been set since holds. */
    unlock: (record: NetworkRecord, vault: Vault | undefined): void => {
      const kept = sealed.get(record.lnid);
      if (!kept || kept.secrets !== undefined) return;
      if (!vault) {
        retry(record.lnid);
        return;
      }
      const opened = kept.text.split(' ').map(vault.unseal);
      for (const secrets of opened) joinSecrets(record, secrets ?? '', kept.outdated);
      // Their key may be gone for good.
      kept.places ??= opened.includes(null) ? likelyWifiPlaces(record) : [];
      kept.secrets = (opened.length === 1 && opened[0]) || '';
    },

    /** The record as the line to be stored. */
    toLine: (record: NetworkRecord, vault: Vault | undefined): string => {
      const { lnid } = record;
      const { open, secrets, found } = splitSecrets(record);
      const before = sealed.get(lnid) ?? toKept('', [], []);
      const set = wifiPlaces(found);
      // A record whose secrets are still closed gives the same line again.
      const isClosed = before.secrets === undefined;
      const places =
        before.places && (isClosed ? [...before.places, ...set] : [...set, ...emptyPlaces(record, before.places)]);
      const kept = { ...before, places: places && [...new Set(places)] };
      // What is sealed stays until there are new secrets, and the key to seal these.
      if (secrets !== (kept.secrets ?? '')) {
        if (vault) Object.assign(kept, { text: secrets && vault.seal(secrets), secrets, outdated: [] });
        else {
          kept.outdated = [...new Set([...kept.outdated, ...set])];
          retry(lnid);
        }
      }
      sealed.set(lnid, kept);
      return toLine(open, kept);
    },

    isWifiLost,
    isOpen: (lnid: string): boolean => !sealed.has(lnid) || sealed.get(lnid)?.secrets !== undefined,
  };
};
