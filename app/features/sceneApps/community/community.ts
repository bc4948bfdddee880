import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { I18n } from '#/core/text/I18n';
import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { demandList } from '#/services/cloud/cloudCall';
import {
  COMMUNITY_TAB,
  type CommunityCounts,
  type CommunityKind,
  type CommunityWarning,
  getSmartCommunityInfo,
  getSmartCommunityWarnList,
  setSmartCommunityWarnStatus,
  type WarningStatus,
} from '#/services/cloud/smartCommunity';
import { callInTenant } from '#/services/cloud/tenants';

export const communityKey = ({ lnid }: NetworkRecord) => ['community', lnid];

/** How many devices of a kind there are, in all and in each state. */
export type KindCounts = { detailType: CommunityKind; total: number; states: [on: number, off: number, never: number] };

const cloudNames = { building: 'entranceguard', monitor: 'camera', gate: 'barriergate' } as const;

export const countsOf = (counts: CommunityCounts = {}): KindCounts[] =>
  COMMUNITY_TAB.map(({ detailType }) => {
    const name = cloudNames[detailType];
    return {
      detailType,
      total: counts[`${name}Num`] ?? 0,
      states: [counts[`${name}OnlineNum`] ?? 0, counts[`${name}OfflineNum`] ?? 0, counts[`${name}NeverOnlineNum`] ?? 0],
    };
  });

export const readCounts = async (network: NetworkRecord) => {
  const { data } = await ensureSuccess(callInTenant(network, () => getSmartCommunityInfo(network)));
  return { kinds: countsOf(data) };
};

export const readWarnings = async (network: NetworkRecord): Promise<CommunityWarning[]> =>
  demandList((await atCloud(network, () => getSmartCommunityWarnList(network))).data);

/** Changes the state of a warning. Throws if another user has changed it meanwhile. */
export const handleWarning = async (network: NetworkRecord, warning: CommunityWarning, status: WarningStatus) => {
  const readStatus = async () => (await readWarnings(network)).find(({ id }) => id === warning.id)?.handleStatus;
  const currentStatus = await readStatus();
  if (currentStatus === status) return;
  if (currentStatus !== warning.handleStatus) throw new Error(I18n.t('SmartCommunity.changedMeanwhile'));
  const isHandled = async () => (await readStatus()) === status;
  await changeAtCloud(network, () => setSmartCommunityWarnStatus(network, warning, status), isHandled);
};
