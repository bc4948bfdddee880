import { unlessRefused } from '#/core/changes/ensureSuccess';
import type { Step } from '#/core/changes/runSteps';
import { atCloud } from '#/model/cloud/atCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { configSmartSceneAcl, getSmartSceneAclInfo } from '#/services/cloud/smartSceneNetworks';
import { isDefaultVlan } from '../config/cloudVlans';
import { blockedVlansAfter, isForGuests } from '../needs/reachRules';
import { lacksPlan, readVlanPools, runAllSteps } from './asking';
import type { BusinessInVlan } from './businessesInVlans';
import { recordOf } from './vlanRecords';

const readBlockedVlans = async (network: NetworkRecord): Promise<number[]> =>
  ((await atCloud(network, getSmartSceneAclInfo)).list ?? []).map(Number);

/**
 * Returns the step that blocks a VLAN from other networks, or lifts the block. The list is empty if nothing has to
 * change: the default VLAN is never blocked. If the cloud refuses to tell which VLANs are, this one is written all the
 * same.
 */
const vlanBlockSteps = async (network: NetworkRecord, vlanId: number, isBlocked: boolean): Promise<Step[]> => {
  if (isDefaultVlan(vlanId)) return [];
  const isDone = async () => (await readBlockedVlans(network)).includes(vlanId) === isBlocked;
  const wasDone = await unlessRefused(isDone);
  if (wasDone) return [];
  const write = (enable: boolean) =>
    atCloud(network, (groupId) => configSmartSceneAcl({ groupId, enable, vlanList: [vlanId] }));
  // After a refusal the former state is unknown, so it can't be restored.
  const undo = wasDone === undefined ? undefined : { run: () => write(!isBlocked) };
  return [{ run: () => write(isBlocked), isDone, undo }];
};

/** What a business of a scene was before a change, and is after it. A new or deleted one has only one side. */
type BusinessChange = { allBusinesses: BusinessInVlan[]; oldBusiness?: BusinessInVlan; newBusiness?: BusinessInVlan };

const otherBusinessesOf = ({ allBusinesses, oldBusiness, newBusiness }: BusinessChange) =>
  allBusinesses.filter(({ key, isOpen }) => isOpen && key !== (oldBusiness ?? newBusiness)?.key);

/** Returns the VLANs that the businesses need to have blocked from other networks, before and after a change. */
const neededBlocksOf = (change: BusinessChange): { blocksBefore: number[]; blocksAfter: number[] } => {
  const { oldBusiness, newBusiness } = change;
  const otherBusinesses = otherBusinessesOf(change);
  const before = oldBusiness ? [...otherBusinesses, oldBusiness] : otherBusinesses;
  const after = newBusiness ? [...otherBusinesses, newBusiness] : otherBusinesses;
  // The default VLAN is never blocked, even with guests in it.
  const isBlocked = (business: BusinessInVlan) =>
    !isDefaultVlan(Number(business.vlan)) && (business.canGotoOtherLan === false || isForGuests(business));
  const blocksBefore = before.filter(isBlocked).map(({ vlan }) => Number(vlan));
  const pairs = [{ oldBusiness, newBusiness }];
  return { blocksBefore, blocksAfter: blockedVlansAfter(blocksBefore, 'canGotoOtherLan', { before, after, pairs }) };
};

/** Returns the steps that block VLANs from other networks before a business joins them. */
export const blockVlansSteps = async (network: NetworkRecord, change: BusinessChange): Promise<Step[]> => {
  const { newBusiness } = change;
  const { blocksBefore, blocksAfter } = neededBlocksOf(change);
  const newBlocks = new Set(blocksAfter.filter((vlan) => !blocksBefore.includes(vlan)));
  // The guests' VLAN is always included: another user may have lifted its block.
  if (newBusiness && isForGuests(newBusiness)) newBlocks.add(Number(newBusiness.vlan));
  return (await Promise.all([...newBlocks].map((vlan) => vlanBlockSteps(network, vlan, true)))).flat();
};

/** Returns the step that lifts the block of a VLAN that a business has left, if the VLAN is still there. */
const unblockLeftVlanStep = (network: NetworkRecord, vlan: number): Step => {
  const setBlock = (isBlocked: boolean) => runAllSteps(vlanBlockSteps(network, vlan, isBlocked));
  const run = async () => {
    if (recordOf(await readVlanPools(network, true), vlan)) await setBlock(false);
  };
  return { run, undo: { run: () => setBlock(true) } };
};

/** Returns the steps that lift the block of VLANs that no business needs to have blocked after a change. */
export const unblockVlansSteps = async (network: NetworkRecord, change: BusinessChange): Promise<Step[]> => {
  const { oldBusiness, newBusiness } = change;
  const { blocksBefore, blocksAfter } = neededBlocksOf(change);
  const endedBlocks = new Set(blocksBefore.filter((vlan) => !blocksAfter.includes(vlan) && !isDefaultVlan(vlan)));
  const steps = [...endedBlocks].map((vlan) => unblockLeftVlanStep(network, vlan));

  // The VLAN that the business joins may still be blocked because of guests who were in it before.
  if (!newBusiness || newBusiness.vlan === oldBusiness?.vlan) return steps;
  const newVlan = Number(newBusiness.vlan);
  const isInUse = otherBusinessesOf(change).some(
    ({ vlan, networkType }) => vlan === newBusiness.vlan && networkType !== 'NO_USED',
  );
  const needsBlock = blocksAfter.includes(newVlan) || isForGuests(newBusiness);
  return isInUse || needsBlock ? steps : [...steps, ...(await vlanBlockSteps(network, newVlan, false))];
};

/**
 * Returns the steps for guests who move to other VLANs: these are blocked from other networks, and the block of
 * the former ones is lifted.
 */
export const blockGuestsSteps = async (
  network: NetworkRecord,
  oldVlans: string[],
  newVlans: string[],
): Promise<Step[]> => {
  if ([...oldVlans, ...newVlans].every((vlan) => isDefaultVlan(Number(vlan)))) return [];
  // Not every gateway can block VLANs.
  if (!(await unlessRefused(() => readBlockedVlans(network))) && (await lacksPlan(network))) return [];
  const leftVlans = [...new Set(oldVlans)].filter((vlan) => !newVlans.includes(vlan));
  const blocks = await Promise.all(newVlans.map((vlan) => vlanBlockSteps(network, Number(vlan), true)));
  const unblocks = await Promise.all(leftVlans.map((vlan) => vlanBlockSteps(network, Number(vlan), false)));
  return [...blocks, ...unblocks].flat();
};
