import { Refused } from '#/core/changes/ensureSuccess';
import { isConfirmed } from '#/core/changes/writeAndVerify';
import type { StopFlag } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { networkStore } from '#/model/store/networkStore';
import { type CloudNetwork, route } from '#/services/cloud/cloudCall';
import { type ConflictCheckResult, type ConflictDevice, checkResultOf, type ResolveResult } from './ConflictDevice';
import {
  askInTenant,
  ConflictError,
  catchFailure,
  ignoreRefusal,
  isWrongPassword,
  RESOLUTION_PACE,
  readInTenant,
  waitForJob,
} from './cloudJob';

/** Answers of the cloud. */
const NOTHING_TO_COLLECT = 3113;
const NO_CONFLICT_LEFT = 31016;
const NO_NEW_DEVICE = '未发现新设备';
const SUCCESS = '成功';

/** Another network, with its devices that this one could take over. */
type OtherNetwork = {
  networkId: string | number;
  networkName?: string;
  resolveState?: string;
  resolveMsg?: string;
  loqResultList?: { code: string | number; sns?: string[]; msg?: string }[];
  devices?: { productType: string; serialNumber: string; mac?: string }[];
};

/**
 * Returns the group's network, which names its tenant. A group that the phone does not know yet is in the user's own.
 */
const networkOf = (groupId: number): CloudNetwork =>
  networkStore.queryNetwork({ filter: ({ nimboGroupId }) => nimboGroupId === groupId })[0] ?? {};

const readOtherNetworks = (network: CloudNetwork, groupId: number) =>
  readInTenant<{ list: OtherNetwork[] }>(
    network,
    route`/service/api/ovra/conflict/detail?group_id=${groupId}&access_token=`,
    ['list'],
  );

const COLLECTION_PACE = { tries: 10, every: 1000, unfinished: 'domain.businessBusy' };

/** Returns the devices that the cloud has found beside the network, without those that have joined it since. */
const _getConfiictDevices = async (network: CloudNetwork, groupId: number): Promise<ConflictDevice[]> => {
  const { list } = await readOtherNetworks(network, groupId);
  const conflictDevices: ConflictDevice[] = [];
  for (const { networkId, networkName, devices, resolveState } of list ?? []) {
    if (resolveState === 'RESOLVED') continue;
    for (const { productType: deviceType, serialNumber: sn, mac } of devices ?? []) {
      conflictDevices.push({ deviceType, sn, mac, networkName, networkId, toNetworkId: groupId });
    }
  }
  return conflictDevices;
};

/**
 * Has the cloud look for devices that are connected to the network but belong to another one or to none. Never throws:
 * the result also says what has failed.
 */
export const checkConfilct = async (groupId: number | undefined, stopFlag?: StopFlag): Promise<ConflictCheckResult> => {
  if (typeof groupId !== 'number') return { status: 'NONEED', msg: I18n.t('domain.noSync2Cloud') };
  return catchFailure(async () => {
    const network = networkOf(groupId);
    const nothingFound = I18n.t('domain.noFindDiffDev');
    const { ovraConflictStatus } = await readInTenant<{ ovraConflictStatus: string }>(
      network,
      route`/service/api/ovra/conflict/state/${groupId}?access_token=`,
    );
    if (ovraConflictStatus === 'CONNECT') return { status: 'NONEED', msg: nothingFound };
    const collect = '/service/api/ovra/conflict/collect';
    try {
      await readInTenant(network, collect + route`/info?group_id=${groupId}&access_token=`);
    } catch (error) {
      if (!(error instanceof Refused) || error.code !== NOTHING_TO_COLLECT) throw error;
      return { status: 'NONEED', msg: error.message };
    }
    await waitForJob(network, collect + route`/progress?group_id=${groupId}&access_token=`, COLLECTION_PACE, stopFlag);
    return checkResultOf(await _getConfiictDevices(network, groupId), nothingFound);
  });
};

/** Returns why the devices of the other network have not joined. */
const reasonOf = ({ resolveState, resolveMsg = '', loqResultList = [] }: OtherNetwork): string => {
  if (resolveState !== 'FAILED') return I18n.t('domain.flowUnderProcessing');
  const refusals = loqResultList
    .filter(({ code }) => `${code}` !== '200')
    .map(({ sns = [], msg }) => labelled(I18n.t('domain.switchSn', { sn: sns.join(',') }), msg ?? ''));
  return [resolveMsg.includes(SUCCESS) ? '' : resolveMsg, ...refusals].filter(Boolean).join('\n');
};

/** Throws the reason if the devices of the other network have not joined. */
const _isConflictResolved = async (network: CloudNetwork, groupId: number, lnid: string) => {
  const conflicts = await ignoreRefusal(NO_CONFLICT_LEFT, readOtherNetworks(network, groupId));
  const otherNetwork = conflicts?.list?.find(({ networkId }) => `${networkId}` === `${lnid}`);
  if (!otherNetwork || otherNetwork.resolveState === 'RESOLVED') return;
  const lockedSns = (otherNetwork.loqResultList ?? [])
    .filter(({ msg }) => isWrongPassword(msg))
    .flatMap(({ sns = [] }) => sns);
  throw new ConflictError(reasonOf(otherNetwork), undefined, lockedSns.join(', '));
};

type TakeOver = { groupId: number; lnid: string; resolveAsMine: true; password?: string };

/**
 * Has the cloud move the devices of another network (`lnid`) into this one, and waits for the result. `password`: the
 * device password of that network. Never throws: the result tells.
 */
export const resolveConflict = (
  groupId: number,
  lnid: string,
  password?: string,
  stopFlag?: StopFlag,
): Promise<ResolveResult> =>
  catchFailure(async () => {
    const network = networkOf(groupId);
    const resolve = askInTenant(network, {
      method: 'POST',
      route: '/service/api/ovra/conflict/resolve?access_token=',
      data: { groupId, lnid, resolveAsMine: true, password } satisfies TakeOver,
    });
    // Throws if the cloud refuses. Without an answer, it may still have carried out the order.
    await isConfirmed(resolve).catch((error) => {
      const hasNothingToAdd = error instanceof Refused && error.message.includes(NO_NEW_DEVICE);
      throw hasNothingToAdd ? new ConflictError(I18n.t('domain.conflictSovle')) : error;
    });
    await waitForJob(
      network,
      route`/service/api/ovra/conflict/resolve/status?group_id=${groupId}&lnid=${lnid}&access_token=`,
      RESOLUTION_PACE,
      stopFlag,
    );
    await _isConflictResolved(network, groupId, lnid);
    return { status: 'SUCCESS', msg: '' };
  });
