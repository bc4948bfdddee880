import type { NetworkRecord } from './NetworkRecord';

// A network is stored as a line of three parts: its fields without secrets, its encrypted secrets, and the paths of its
// Wi-Fi passwords. The paths tell which passwords are missing if the secrets can't be decrypted any more, or were never
// stored.

export type SealedSecrets = {
  /** The encrypted secrets, or '' if there are none. */
  sealed: string;
  /** The same decrypted; undefined until then. Empty if their key is gone for good. */
  secretsText?: string;
  /** Where the Wi-Fi passwords belong, such as "ssidList.0.password". */
  wifiPaths: string[];
  /** Paths of Wi-Fi passwords that have changed while nothing could be encrypted: `sealed` has the old ones. */
  outdatedPaths: string[];
};

type StoredNetwork = { record: NetworkRecord; line: string; sealedSecrets?: SealedSecrets };

export const NO_SECRETS: SealedSecrets = { sealed: '', secretsText: '', wifiPaths: [], outdatedPaths: [] };

const OUTDATED_MARK = '!';

export const toLine = (openFields: string, { sealed, wifiPaths, outdatedPaths } = NO_SECRETS): string => {
  const markedPaths = wifiPaths.map((path) => (outdatedPaths.includes(path) ? OUTDATED_MARK + path : path));
  return [openFields, sealed, markedPaths.join()].join('\t');
};

const toSealedSecrets = (sealed: string, markedPaths: string[]): SealedSecrets => ({
  sealed,
  secretsText: sealed ? undefined : '',
  wifiPaths: markedPaths.map((path) => path.replace(OUTDATED_MARK, '')),
  outdatedPaths: markedPaths.filter((path) => path.startsWith(OUTDATED_MARK)).map((path) => path.slice(1)),
});

/** Throws if the line is damaged. */
const fromLine = (line: string): StoredNetwork => {
  const parts = line.split('\t');
  const record = JSON.parse(parts[0] ?? '');
  if (!record?.lnid) throw new Error('no network');
  const sealed = parts[1] ?? '';
  const markedPaths = (parts[2] ?? '').split(',').filter(Boolean);
  return sealed || markedPaths.length
    ? { record, line, sealedSecrets: toSealedSecrets(sealed, markedPaths) }
    : { record, line };
};

/** Returns the networks of a stored text. Skips damaged lines. */
export const fromText = (text: string): StoredNetwork[] => {
  const networks: StoredNetwork[] = [];
  for (const line of text.split('\n')) {
    try {
      if (line) networks.push(fromLine(line));
    } catch (error) {
      console.error('a line of the stored networks is damaged:', error);
    }
  }
  return networks;
};
