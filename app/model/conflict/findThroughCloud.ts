import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { ConflictCheckResult, ConflictDevice } from './ConflictDevice';
import { checkLoqConfilct } from './loqConflict';
import { checkConfilct } from './networkConflict';

const devicesOf = (result: ConflictCheckResult): ConflictDevice[] => {
  if (result.status === 'ERROR') throw new Error(result.msg);
  return result.status === 'SUCCESS' ? [...result.newDevList, ...result.confDevList] : [];
};

/**
 * Searches through the cloud for devices that hang on the network without belonging to it. If the main devices find none,
 * asks a smart switch (`isLoq`), which only sees other switches. Throws if a check fails.
 */
export const findThroughCloud = async (
  network: NetworkRecord,
  signal: AbortSignal,
): Promise<{ conflictList: ConflictDevice[]; isLoq: boolean }> => {
  const stopFlag = {
    get stop() {
      return signal.aborted;
    },
  };
  const conflictList = devicesOf(await checkConfilct(network.nimboGroupId, stopFlag));
  if (conflictList.length) return { conflictList, isLoq: false };
  const seen = await checkLoqConfilct(network, stopFlag);
  const hasNoSwitch = seen.msg === I18n.t('domain.noSwitchInNet');
  return { conflictList: hasNoSwitch ? [] : devicesOf(seen), isLoq: true };
};
