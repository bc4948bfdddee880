import { Refused } from '#/core/changes/ensureSuccess';
import { withTimeout } from '#/core/helpers/time';
import { rememberScreen } from '#/core/rememberScreen';
import { I18n } from '#/core/text/I18n';
import { phoneUpgradesOf } from '#/model/devices/phoneUpgrades';
import { isUpdating } from '#/model/devices/sentAway';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { readInstalling } from './useInstallation';

const RISK_TIMEOUT_MS = 1000;

type Options = { timeoutMs?: number; serialNumber?: string };

/** Returns the serial numbers of the devices that install firmware, or undefined if the cloud refuses to tell. */
export const readInstallingInTime = (network: NetworkRecord, timeoutMs = RISK_TIMEOUT_MS) =>
  withTimeout(readInstalling(network), timeoutMs).catch((error) =>
    // Without Internet the phone still knows what it has brought them itself.
    error instanceof Refused ? undefined : phoneUpgradesOf(network),
  );

export const isInstalling = async (network: NetworkRecord): Promise<boolean> =>
  !!(await readInstallingInTime(network))?.length || isUpdating(network.lnid);

/**
 * Returns what to say before the user cuts the power of devices, or of the one with `serialNumber`: they may be
 * installing firmware. Returns '' if there is no risk.
 */
export const upgradeRisk = async (
  network: NetworkRecord,
  { timeoutMs, serialNumber }: Options = {},
): Promise<string> => {
  const installing = await readInstallingInTime(network, timeoutMs);
  if (!installing) return I18n.t('deviceUpdate.riskUnread');
  // While an upgrade is being prepared, or can't be read, it may be any device's.
  const isAtRisk = installing.length ? !serialNumber || installing.includes(serialNumber) : isUpdating(network.lnid);
  return isAtRisk ? I18n.t('deviceUpdate.keepPower') : '';
};

/** A question is being prepared. Until it is shown, the user may press again. */
let isAsking = false;

/**
 * Calls `ask` with the warning of `upgradeRisk`, but only if the user is still on the screen where he has pressed.
 * Further presses are ignored until then.
 */
export const askWithRisk = async (network: NetworkRecord, ask: (risk: string) => void): Promise<void> => {
  if (isAsking) return;
  isAsking = true;
  const isHere = rememberScreen();
  const risk = await upgradeRisk(network);
  isAsking = false;
  if (isHere()) ask(risk);
};
