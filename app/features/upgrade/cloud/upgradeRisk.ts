import { withTimeout } from '#/core/helpers/time';
import { stillHere } from '#/core/stillHere';
import { I18n } from '#/core/text/I18n';
import { installingHere } from '#/model/devices/brought';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { readInstalling } from './useInstallation';

/** How long a question waits for this, in milliseconds. */
const PATIENCE = 1000;

/** What to say before somebody cuts the power of devices: some of the project may be installing firmware. */
export const upgradeRisk = async (network: NetworkRecord): Promise<string> => {
  // Without Internet the phone still knows what it has brought them itself.
  const installing = await withTimeout(readInstalling(network), PATIENCE).catch(() => installingHere(network));
  return installing.length ? I18n.t('deviceUpdate.keepPower') : '';
};

/** A question is on its way: whoever sees nothing yet presses again. */
let isAsking = false;

/** Asks with that risk, once and only on the screen where the user has pressed. */
export const askWithRisk = async (network: NetworkRecord, ask: (risk: string) => void): Promise<void> => {
  if (isAsking) return;
  isAsking = true;
  const isHere = stillHere();
  const risk = await upgradeRisk(network);
  isAsking = false;
  if (isHere()) ask(risk);
};
