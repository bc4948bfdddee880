import { Refused } from '#/core/accepted';
import type { StopFlag } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { type CloudNetwork, failed, route } from '#/services/cloud/cloudCall';
import { type ConflictCheckResult, type ConflictDevice, found } from './ConflictDevice';
import { orError, readInTenant, waitForJob } from './cloudJob';
import { pickLoqSwitch, type Refreshed, refreshNeighborLoqBySn } from './loqConflict';
import { networkOf, readGroups } from './networkConflict';

// Nobody uses these today.

/** Has a smart switch look around anew. Never fails. */
export const refreshNeighborLoq = async (network: NetworkRecord, stopFlag?: StopFlag): Promise<Refreshed> => {
  try {
    return await refreshNeighborLoqBySn(network, await pickLoqSwitch(network), stopFlag);
  } catch (error) {
    return failed(error);
  }
};

/** An answer of the cloud. */
const NOTHING_TO_COLLECT = 3113;
const COLLECTION = { tries: 10, every: 1000, unfinished: 'domain.businessBusy' };

const _getConfiictDevices = async (network: CloudNetwork, groupId: number): Promise<ConflictDevice[]> => {
  const { list } = await readGroups(network, groupId);
  return (list ?? [])
    .filter(({ resolveState }) => resolveState !== 'RESOLVED')
    .flatMap(({ networkId, networkName, devices }) =>
      (devices ?? []).map(({ productType, serialNumber, mac }) => ({
        deviceType: productType,
        sn: serialNumber,
        mac,
        networkName,
        networkId,
        toNetworkId: groupId,
      })),
    );
};

/** Has the cloud look for devices beside the network that do not belong to it. Never fails. */
export const checkConfilct = async (groupId: number | undefined, stopFlag?: StopFlag): Promise<ConflictCheckResult> => {
  if (typeof groupId !== 'number') return { status: 'NONEED', msg: I18n.t('domain.noSync2Cloud') };
  return orError(async () => {
    const network = networkOf(groupId);
    const nothing = I18n.t('domain.noFindDiffDev');
    const { ovraConflictStatus } = await readInTenant<{ ovraConflictStatus: string }>(
      network,
      route`/service/api/ovra/conflict/state/${groupId}?access_token=`,
    );
    if (ovraConflictStatus === 'CONNECT') return { status: 'NONEED', msg: nothing };
    const collect = '/service/api/ovra/conflict/collect';
    try {
      await readInTenant(network, collect + route`/info?group_id=${groupId}&access_token=`);
    } catch (error) {
      if (!(error instanceof Refused) || error.code !== NOTHING_TO_COLLECT) throw error;
      return { status: 'NONEED', msg: error.message };
    }
    await waitForJob(network, collect + route`/progress?group_id=${groupId}&access_token=`, COLLECTION, stopFlag);
    return found(await _getConfiictDevices(network, groupId), nothing);
  });
};
