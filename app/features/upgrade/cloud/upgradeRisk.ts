import { withTimeout } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { readInstalling } from './useInstallation';

/** How long a question waits for this, in milliseconds. */
const PATIENCE = 2000;

/** What to say before somebody cuts the power of devices: some of the project may be installing firmware. */
export const upgradeRisk = async (network: NetworkRecord): Promise<string> => {
  const installing = await withTimeout(readInstalling(network), PATIENCE).catch(() => []);
  return installing.length ? I18n.t('deviceUpdate.keepPower') : '';
};
