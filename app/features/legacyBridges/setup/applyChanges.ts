import { Canceled } from '#/core/changes/Canceled';
import { Unanswered } from '#/core/changes/ensureSuccess';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { errorMessage } from '#/services/device/DeviceError';
import type { BridgeDevice } from '../projects/BridgeProject';
import { nbDbUpdateDevice } from '../projects/nbDb';
import { type BridgeRequest, keepNewPassword, noteSentPassword, type RunAtBridge } from '../projects/olderBridge';
import { type BridgeAddress, recordedAddress, writeAddress, writeChannel, writeName, writePassword } from './settings';

/** Absent fields stay unchanged. */
type Changes = { name?: string; address?: BridgeAddress; channel?: string; password?: string };

/**
 * Writes changed settings to an older wireless bridge one after the other, and stores each in its record once it is
 * done. The error names the one that failed.
 */
export const applyChanges = async (
  runAtBridge: RunAtBridge,
  mac: string,
  { name, address, channel, password }: Changes,
): Promise<void> => {
  const write = async (fault: string, request: BridgeRequest<void>, newFields: Partial<BridgeDevice>) => {
    try {
      await runAtBridge(request);
    } catch (error) {
      if (error instanceof Canceled || error instanceof Unanswered) throw error;
      throw new Error(sentences(I18n.t(fault), errorMessage(error)));
    }
    nbDbUpdateDevice(null, null, { mac, ...newFields });
  };
  if (name !== undefined) {
    await write('netBridgeMng.insLacationMod', (...session) => writeName(...session, name), { deviceAliasName: name });
  }
  if (address) {
    await write('netBridgeMng.modIpFail', (...session) => writeAddress(...session, address), {
      ip: recordedAddress(address),
    });
  }
  if (channel !== undefined) {
    await write('netBridgeMng.modChanFail', (...session) => writeChannel(...session, channel), { channel });
  }
  // Last, because it may end the session.
  if (password) {
    noteSentPassword({ mac }, password);
    await write('netBridgeMng.modkesroPwdFail', (...session) => writePassword(...session, password), {});
    keepNewPassword({ mac }, password);
  }
};
