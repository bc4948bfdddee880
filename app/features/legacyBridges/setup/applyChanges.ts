import { Canceled } from '#/core/changes/Canceled';
import { Unanswered } from '#/core/changes/ensureSuccess';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { errorMessage } from '#/services/device/DeviceError';
import type { BridgeDevice } from '../projects/BridgeProject';
import { nbDbUpdateDevice } from '../projects/nbDb';
import { type Ask, keepNewPassword, noteSentPassword, type Work } from '../projects/olderBridge';
import { type BridgeLine, recordedAddress, writeChannel, writeLine, writeName, writePassword } from './settings';

/** What is left out stays as it is. */
type Changes = { name?: string; line?: BridgeLine; channel?: string; password?: string };

/** One after the other, each told of in the bridge's record as soon as it is done. What fails says which one it was. */
export const applyChanges = async (
  ask: Ask,
  mac: string,
  { name, line, channel, password }: Changes,
): Promise<void> => {
  const write = async (fault: string, work: Work<void>, recorded: Partial<BridgeDevice>) => {
    try {
      await ask(work);
    } catch (error) {
      if (error instanceof Canceled || error instanceof Unanswered) throw error;
      throw new Error(sentences(I18n.t(fault), errorMessage(error)));
    }
    nbDbUpdateDevice(null, null, { mac, ...recorded });
  };
  if (name !== undefined) {
    await write('netBridgeMng.insLacationMod', (...at) => writeName(...at, name), { deviceAliasName: name });
  }
  if (line) {
    await write('netBridgeMng.modIpFail', (...at) => writeLine(...at, line), { ip: recordedAddress(line) });
  }
  if (channel !== undefined) {
    await write('netBridgeMng.modChanFail', (...at) => writeChannel(...at, channel), { channel });
  }
  // The last one: it may end the session.
  if (password) {
    noteSentPassword({ mac }, password);
    await write('netBridgeMng.modkesroPwdFail', (...at) => writePassword(...at, password), {});
    keepNewPassword({ mac }, password);
  }
};
