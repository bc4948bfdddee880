import type { StopFlag } from '#/core/helpers/time';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { failed } from '#/services/cloud/cloudCall';
import { pickLoqSwitch, type RefreshResult, refreshNeighborLoqBySn } from './loqConflict';

// Nobody uses this today.

/** Makes a smart switch look for its neighbours again. Never fails. */
export const refreshNeighborLoq = async (network: NetworkRecord, stopFlag?: StopFlag): Promise<RefreshResult> => {
  try {
    return await refreshNeighborLoqBySn(network, await pickLoqSwitch(network), stopFlag);
  } catch (error) {
    return failed(error);
  }
};
