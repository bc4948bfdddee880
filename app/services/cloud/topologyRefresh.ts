import { Urls } from '#/core/constants/Urls';
import { poll } from '#/core/helpers/poll';
import { commonDelay, getTimeStamp, type StopFlag } from '#/core/helpers/time';
import { type CloudNetwork, type CloudRequest, cloudCall, failText, type GroupId } from '#/services/cloud/cloudCall';
import { callInTenant } from '#/services/cloud/tenants';

/**
 * `executeStatus` is "COMPLETE" once the last collection has ended, at `updateTime` in milliseconds since the epoch.
 */
type TopologyState = { executeStatus?: string; updateTime?: number };

/** Reads whether a network's topology is being collected. `success` is false if it never was. */
export const triggerTopolygiType = cloudCall(
  (groupId: GroupId): CloudRequest<{ data: TopologyState }> => ({
    method: 'GET',
    route: Urls.nimboPath.triggerTopology(groupId),
    failure: failText('utils.getTopoUpdateStateFail'),
  }),
  ({ code, msg, data }) => ({ code, msg, data: data ?? {}, success: code === 0 && !!data?.updateTime }),
);

/** Asks the cloud to collect a network's topology again. */
export const triggerTopologyRequest = cloudCall(
  (groupId: GroupId) => ({
    method: 'POST',
    route: Urls.nimboPath.triggerTopology(groupId),
    data: {},
    quiet: true,
    failure: failText('utils.triggerTopoUpdateFail'),
  }),
  ({ code, msg }) => ({ code, msg, data: null }),
);

const FRESH_SECONDS = 1200;

const isComplete = ({ success, data }: Awaited<ReturnType<typeof triggerTopolygiType>>) =>
  success && data?.executeStatus === 'COMPLETE';

/** Has the cloud collect the topology unless it is fresh. Returns whether it is fresh at the end. */
const refreshTopology = async (network: CloudNetwork, stopFlag: StopFlag): Promise<boolean> => {
  const { nimboGroupId } = network;
  const readState = () => callInTenant(network, () => triggerTopolygiType(nimboGroupId));
  const state = await readState();
  if (!state.success || stopFlag.stop) return false;
  if (isComplete(state)) {
    if (getTimeStamp() - (state.data?.updateTime ?? 0) / 1000 < FRESH_SECONDS) return true;
    if (!(await callInTenant(network, () => triggerTopologyRequest(nimboGroupId))).success) return false;
  }
  await commonDelay(3000);
  return !!(await poll(readState, isComplete, { every: 3000, tries: 99, stopFlag }));
};

/**
 * Calls `callback` once with whether the cloud has a fresh topology of the network. Starts a new collection if needed,
 * which can take minutes. `callback` isn't called if a closing screen has set the flag.
 */
export const triggerTopoInfo = async (
  network: CloudNetwork,
  callback: (isFresh: boolean) => void,
  stopFlag: StopFlag = { stop: false },
): Promise<void> => {
  const isFresh = await refreshTopology(network, stopFlag);
  if (!stopFlag.stop) callback(isFresh);
};
