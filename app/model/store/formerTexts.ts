import type { TextStorage } from '#/platform/storage/types';
import type { NetworkRecord } from './NetworkRecord';
import { fromText, NO_SECRETS, type SealedSecrets, type StoredNetwork, toLine } from './recordLine';
import { addMissingFields, isSameNetwork } from './sameNetwork';

// Earlier versions wrote each bucket under a new key after each start, such as "networks:at:7:12" after
// "networks:at:7:11", and then deleted the older text. It is still there if the application ended before that, or if
// the text could not be read. In the second case the newer text begins with a list of networks whose older lines don't
// count.

const isListed = (list: string[], { lnid, nimboUserId }: NetworkRecord) =>
  nimboUserId ? list.includes(`${lnid}\t${nimboUserId}`) : list.some((entry) => entry.split('\t')[0] === lnid);

const joinSealed = (newer = NO_SECRETS, older = NO_SECRETS): SealedSecrets => ({
  sealed: [newer.sealed, older.sealed].filter(Boolean).join(' '),
  wifiPaths: [...new Set([...newer.wifiPaths, ...older.wifiPaths])],
  outdatedPaths: [...newer.outdatedPaths, ...older.outdatedPaths],
});

/** Adds the networks of an older text. Those that are in `networks` already only get what they lack. */
const addOlder = (networks: StoredNetwork[], olderNetworks: StoredNetwork[]) => {
  const newerNetworks = [...networks];
  for (const older of olderNetworks) {
    const newer = newerNetworks.find(({ record }) => isSameNetwork(record, older.record));
    if (newer) {
      addMissingFields(newer.record, older.record);
      newer.sealedSecrets = joinSealed(newer.sealedSecrets, older.sealedSecrets);
    } else networks.push(older);
  }
};

/**
 * Reads several texts with stored networks, the newest first (`keys`), and joins them to one with a line for each
 * network. An older text only adds what the newer ones lack. Stops at the first text that needs no older one.
 */
const joinTexts = async (storage: TextStorage, keys: string[]): Promise<string> => {
  const networks: StoredNetwork[] = [];
  const outdatedNetworks: string[] = [];
  for (const key of keys) {
    const text = (await storage.getItem(key)) ?? '[]';
    // A text that needs older ones begins with a JSON list: the networks whose lines in older texts don't count.
    const [list = ''] = /^\[.*/.exec(text) ?? [];
    const storedNetworks = fromText(text.slice(list.length));
    addOlder(
      networks,
      storedNetworks.filter(({ record }) => !isListed(outdatedNetworks, record)),
    );
    if (!list) break;
    outdatedNetworks.push(...JSON.parse(list));
  }
  return networks.map(({ record, sealedSecrets }) => toLine(JSON.stringify(record), sealedSecrets)).join('\n');
};

const numberOf = (key: string) => Number(key.split(':').at(-1));

/**
 * Reads the text whose key begins with the prefix, and returns both. If earlier versions have left several, joins them
 * under the newest key and deletes the others.
 */
export const readText = async (storage: TextStorage, storedKeys: string[], prefix: string) => {
  const [key, ...formerKeys] = storedKeys
    .filter((storedKey) => storedKey.startsWith(prefix))
    .sort((a, b) => numberOf(b) - numberOf(a));
  if (!key) return { key: `${prefix}1`, text: '' };
  if (!formerKeys.length) return { key, text: (await storage.getItem(key)) ?? '' };

  const text = await joinTexts(storage, [key, ...formerKeys]);
  try {
    await storage.setItem(key, text);
    for (const formerKey of formerKeys) await storage.removeItem(formerKey);
  } catch (error) {
    console.log('some stored networks are joined again after the next start:', error);
  }
  return { key, text };
};
