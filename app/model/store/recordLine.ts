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
};

type StoredNetwork = { record: NetworkRecord; line: string; sealedSecrets?: SealedSecrets };

export const NO_SECRETS: SealedSecrets = { sealed: '', secretsText: '', wifiPaths: [] };

export const toLine = (openFields: string, { sealed, wifiPaths } = NO_SECRETS): string =>
  [openFields, sealed, wifiPaths.join()].join('\t');

/** Throws if the line is damaged. */
const fromLine = (line: string): StoredNetwork => {
  const parts = line.split('\t');
  const record = JSON.parse(parts[0] ?? '');
  if (!record?.lnid) throw new Error('no network');
  const sealed = parts[1] ?? '';
  const wifiPaths = (parts[2] ?? '').split(',').filter(Boolean);
  return sealed || wifiPaths.length
    ? { record, line, sealedSecrets: { sealed, secretsText: sealed ? undefined : '', wifiPaths } }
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
