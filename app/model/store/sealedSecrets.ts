import type { Vault } from '#/core/storage/secrets';
import type { NetworkRecord } from './NetworkRecord';
import { NO_SECRETS, type SealedSecrets, toLine } from './recordLine';
import { isWifiMissing, joinSecrets, missingPaths, splitSecrets, wifiPathsOf } from './recordSecrets';

const joined = (paths: string[], otherPaths: string[]) => [...new Set([...paths, ...otherPaths])];

/**
 * Returns the functions that encrypt the passwords of networks for storage, and decrypt the stored ones. `vault` has
 * the phone's key for that. While the key can't be read, there is no `vault`, and stored passwords stay encrypted. If
 * the key is lost for good, so are they.
 */
export const createSealedSecrets = () => {
  const storedSecrets = new Map<NetworkRecord, SealedSecrets>();
  const secretsOf = (record: NetworkRecord) => storedSecrets.get(record) ?? NO_SECRETS;
  /** Records with secrets that could not be decrypted or encrypted, because the key could not be read. */
  const waiting = new Set<NetworkRecord>();

  /** Decrypts the stored secrets and puts them into their record. Fields that have been set since stay. */
  const unlock = (record: NetworkRecord, vault: Vault | undefined): void => {
    waiting.delete(record);
    const stored = secretsOf(record);
    if (stored.secretsText !== undefined) return;
    if (!vault) {
      waiting.add(record);
      return;
    }
    stored.secretsText = vault.unseal(stored.sealed) ?? '';
    joinSecrets(record, stored.secretsText);
  };

  /** Returns false while stored secrets can't be decrypted. */
  const isOpen = (record: NetworkRecord): boolean => secretsOf(record).secretsText !== undefined;

  return {
    waiting,
    unlock,
    isOpen,

    /** Gives a record its stored secrets. */
    add: (record: NetworkRecord, sealedSecrets: SealedSecrets, vault: Vault | undefined): void => {
      storedSecrets.set(record, sealedSecrets);
      unlock(record, vault);
    },

    remove: (record: NetworkRecord): void => {
      storedSecrets.delete(record);
      waiting.delete(record);
    },

    /** Returns the record as the line to be stored, with other values for some of its fields. */
    toLine: (record: NetworkRecord, otherValues: Partial<NetworkRecord>, vault: Vault | undefined): string => {
      const { openText, secretsText, secrets } = splitSecrets({ ...record, ...otherValues });
      const before = secretsOf(record);
      if (!secrets.length && before === NO_SECRETS) return toLine(openText, NO_SECRETS);
      const wifiPaths = wifiPathsOf(secrets);
      // The paths of missing passwords stay in the line: they show what is lost. While the stored passwords are still
      // encrypted, all paths stay.
      const missingWifiPaths = isOpen(record) ? missingPaths(record, before.wifiPaths) : before.wifiPaths;
      const after = { ...before, wifiPaths: joined(missingWifiPaths, wifiPaths) };
      const isChanged = secretsText !== (before.secretsText ?? '');
      if (isChanged && vault) {
        after.sealed = secretsText && vault.seal(secretsText);
        after.secretsText = secretsText;
      } else if (isChanged) {
        // The older secrets stay stored until the new ones can be encrypted.
        waiting.add(record);
      }
      storedSecrets.set(record, after);
      return toLine(openText, after);
    },

    /** Whether Wi-Fi passwords are gone for good, because their key is lost or they were never stored. */
    isWifiLost: (record: NetworkRecord): boolean =>
      isOpen(record) && isWifiMissing(record, secretsOf(record).wifiPaths),
  };
};
