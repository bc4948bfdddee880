import { Canceled } from '#/core/changes/Canceled';
import { Unanswered } from '#/core/changes/ensureSuccess';
import { reasonOf } from '#/core/reasonOf';
import { I18n } from '#/core/text/I18n';
import { nbGetHostname, nbSetHostname } from '#/services/device/bridges/bridgeCare';
import type { DeviceError } from '#/services/device/DeviceError';
import type { useBridge } from '../access/useBridge';
import { writeOverLink } from './writeOverLink';

type BridgeRunner = ReturnType<typeof useBridge>;

/** By serial number. */
export type Names = Record<string, string>;

/** Throws the bridge's own message, without the application's text before it. */
const throwOwnMessage = (error: DeviceError) => {
  throw error.origin instanceof Error ? error.origin : error;
};

export const saveName = (runAtBridge: BridgeRunner, sn: string, name: string): Promise<void> =>
  writeOverLink(
    () => runAtBridge((weburl, sid) => nbSetHostname(weburl, sid, { name }, sn).catch(throwOwnMessage)),
    async () => (await runAtBridge((weburl, sid) => nbGetHostname(weburl, sid, sn))) === name,
  );

/**
 * Names the wireless bridges one after the other. Returns a text for each that may not have taken its name. Once no
 * answer comes, doesn't try the others.
 */
export const saveNames = async (runAtBridge: BridgeRunner, names: Names): Promise<Names> => {
  const faults: Names = {};
  let isSilent = false;
  for (const [sn, name] of Object.entries(names)) {
    const noteFault = (reason?: string) => {
      faults[sn] = I18n.t('netBridgeMng.nameNotSaved', { reason });
    };
    if (isSilent) {
      noteFault(I18n.t('components.noConnection'));
      continue;
    }
    try {
      await saveName(runAtBridge, sn, name);
    } catch (error) {
      if (error instanceof Canceled) throw error;
      isSilent = error instanceof Unanswered;
      if (error instanceof Unanswered) faults[sn] = error.message;
      else noteFault(reasonOf(error));
    }
  }
  return faults;
};
