import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { ConflictCheckResult, ConflictDevice } from './ConflictDevice';
import { checkLoqConfilct } from './loqConflict';
import { checkConfilct } from './networkConflict';

const devicesOf = (result: ConflictCheckResult): ConflictDevice[] => {
  if (result.status === 'ERROR') throw new Error(result.msg);
  return result.status === 'SUCCESS' ? [...result.newDevList, ...result.confDevList] : [];
};

/** `reason`: why the main devices couldn't search, such as an offline gateway. */
type Search = { conflictList: ConflictDevice[]; isLoq: boolean; reason?: string };

/**
 * Searches through the cloud for devices that hang on the network without belonging to it. If the main devices find
 * none, asks a smart switch (`isLoq`), which only sees other switches. Throws if a check fails.
 */
export const findThroughCloud = async (network: NetworkRecord, signal: AbortSignal): Promise<Search> => {
  const stopFlag = {
    get stop() {
      return signal.aborted;
    },
  };
  const networkCheck = await checkConfilct(network.nimboGroupId, stopFlag);
  const conflictList = devicesOf(networkCheck);
  if (conflictList.length) return { conflictList, isLoq: false };
  const switchCheck = await checkLoqConfilct(network, stopFlag);
  const hasNoSwitch = switchCheck.msg === I18n.t('domain.noSwitchInNet');
  const reason = networkCheck.msg === I18n.t('domain.noFindDiffDev') ? undefined : networkCheck.msg;
  return { conflictList: hasNoSwitch ? [] : devicesOf(switchCheck), isLoq: true, reason };
};
