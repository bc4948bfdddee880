import { Canceled } from '#/core/Canceled';
import { reasonOf } from '#/core/reasonOf';
import { I18n } from '#/core/text/I18n';
import { isSilent } from '#/services/device/bridges/bridgeCall';
import { nbGetHostname, nbSetHostname } from '#/services/device/bridges/bridgeCare';
import type { DeviceError } from '#/services/device/DeviceError';
import type { useBridge } from '../access/useBridge';

type Ask = ReturnType<typeof useBridge>;

/** By serial number. */
export type Names = Record<string, string>;

/** Gives one bridge another name. */
export const saveName = async (ask: Ask, sn: string, name: string): Promise<void> => {
  try {
    await ask((weburl, sid) => nbSetHostname(weburl, sid, { name }, sn));
  } catch (error) {
    const isTaken = isSilent(error) && (await ask((weburl, sid) => nbGetHostname(weburl, sid, sn))) === name;
    if (isTaken) return;
    // What the bridge said, without a word of ours before it.
    const { origin } = error as Partial<DeviceError>;
    throw origin instanceof Error ? origin : error;
  }
};

/** Names the bridges one after the other. Gives the reasons of those that have not taken theirs. */
export const saveNames = async (ask: Ask, names: Names): Promise<Names> => {
  const refused: Names = {};
  for (const [sn, name] of Object.entries(names)) {
    try {
      await saveName(ask, sn, name);
    } catch (error) {
      if (error instanceof Canceled) throw error;
      refused[sn] = I18n.t('netBridgeMng.nameNotSaved', { reason: reasonOf(error) });
    }
  }
  return refused;
};
