import { I18n } from '#/core/text/I18n';
import { storedTexts } from '#/core/text/storedTexts';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** What the cloud writes into a name or message when it has renamed a network by itself. */
const RENAMED = '自动重命名为';

/** The old name and the new one in the stored message `sync.rename`, which has them in quotes in each language. */
const QUOTED_NAMES = /[“«](.+?)[”»].*?[“«](.+?)[”»]/;

/** Returns the stored message that the cloud has renamed a network, in the user's present language. */
const inPresentLanguage = (message: string, cloudResetName: string): string => {
  const [, networkName, newName] = QUOTED_NAMES.exec(message) ?? [];
  return newName === cloudResetName ? I18n.t('sync.rename', { networkName, cloudResetName }) : message;
};

type Synced = Partial<NetworkRecord> & { name?: string };

/**
 * Returns what to say about a network that the cloud has named by itself, because its devices were reset or its name was
 * taken. Such names end in "_1" or a word like "(auto)". Returns '' for all others.
 */
const renameMsg = (network: Synced): string => {
  const name = network.name || network.networkName;
  const suffix = storedTexts['utils.autoGen'].find((ending) => name?.endsWith(ending)) ?? '';
  if (!name || name.includes(RENAMED) || !(suffix || name.endsWith('_1'))) return '';
  const { syncErrorMsg } = network;
  const message = syncErrorMsg || I18n.t('utils.prjDevHasConfigReset', { name });
  // A message about a renaming shows both names in full.
  const isTold = !!syncErrorMsg && network.cloudResetName === name;
  const shown = isTold ? inPresentLanguage(syncErrorMsg, name) : message.replace(suffix, '').replace('_1', '');
  return shown.includes(RENAMED) ? '' : shown;
};

/** Returns the status line of a network's card, or '' if there is nothing to say. */
export const getSyncMsg = (network: Synced | null | undefined): string => {
  if (!network) return '';
  const counts = network.productTypeCountList ?? [];
  const bridgesOnline = counts.find(({ productType }) => productType === 'PYK')?.onlineCount;
  if (network.isBridgeProject && !bridgesOnline) return I18n.t('utils.onlySupportLiveMode');
  if (network.syncNimboStatus !== 'SYNCOK') return '';
  return counts.length ? renameMsg(network) : I18n.t('utils.cannotFindAnyDev');
};
