import { unlessRefused } from '#/core/changes/ensureSuccess';
import type { Step } from '#/core/changes/runSteps';
import { atCloud } from '#/model/cloud/atCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { configSmartSceneAcl, getSmartSceneAclInfo } from '#/services/cloud/smartSceneNetworks';
import { isDefaultVlan } from '../config/cloudVlans';
import { areGuests, refusedAfter } from '../needs/reachRules';
import { lacksPlan, readVlanPools, runAllSteps } from './asking';
import type { VlanUser } from './vlanPools';
import { recordOf } from './vlanRecords';

/** Returns the VLANs that are blocked from other networks. */
const readIsolated = async (network: NetworkRecord): Promise<number[]> =>
  ((await atCloud(network, getSmartSceneAclInfo)).list ?? []).map(Number);

/**
 * Returns the steps that block a VLAN from other networks, or lift the block. The default VLAN is never blocked. If the cloud
 * refuses to tell which VLANs are, this one is written all the same.
 */
const isolation = async (network: NetworkRecord, vlanId: number, isIsolated: boolean): Promise<Step[]> => {
  if (isDefaultVlan(vlanId)) return [];
  const isDone = async () => (await readIsolated(network)).includes(vlanId) === isIsolated;
  const wasDone = await unlessRefused(isDone);
  if (wasDone) return [];
  const change = (enable: boolean) => () =>
    atCloud(network, (groupId) => configSmartSceneAcl({ groupId, enable, vlanList: [vlanId] }));
  // After a refusal the former state is unknown, so it can't be restored.
  const undo = wasDone === undefined ? undefined : { run: change(!isIsolated) };
  return [{ run: change(isIsolated), isDone, undo }];
};

/**
 * Returns the steps that block VLANs before a business joins them (`closing`), and those that lift the block of VLANs that it has
 * left, if these are still there (`opening`).
 */
export const reachSteps = async (
  network: NetworkRecord,
  allBusinesses: VlanUser[],
  oldBusiness?: VlanUser,
  newBusiness?: VlanUser,
) => {
  const otherBusinesses = allBusinesses.filter(
    ({ key, isOpen }) => isOpen && key !== (oldBusiness ?? newBusiness)?.key,
  );
  const [before, after] = [oldBusiness, newBusiness].map((business) => [
    ...otherBusinesses,
    ...(business ? [business] : []),
  ]) as [VlanUser[], VlanUser[]];
  const isClosed = (business: VlanUser) => business.canGotoOtherLan === false || areGuests(business);
  const refused = before.filter(isClosed).map(({ vlan }) => Number(vlan));
  const wanted = refusedAfter(refused, 'canGotoOtherLan', { before, after, pairs: [{ oldBusiness, newBusiness }] });
  // The guests' VLAN is always included: another user may have lifted its block.
  const closed = new Set(wanted.filter((vlan) => !refused.includes(vlan)));
  if (newBusiness && areGuests(newBusiness)) closed.add(Number(newBusiness.vlan));
  const closing = await Promise.all([...closed].map((vlan) => isolation(network, vlan, true)));
  const left = [...new Set(refused)].filter((vlan) => !wanted.includes(vlan) && !isDefaultVlan(vlan));
  const opening = left.map((vlan): Step => {
    const isolate = (isIsolated: boolean) => runAllSteps(isolation(network, vlan, isIsolated));
    const run = async () => {
      if (recordOf(await readVlanPools(network, true), vlan)) await isolate(false);
    };
    return { run, undo: { run: () => isolate(true) } };
  });
  const isInUse = ({ vlan, networkType }: VlanUser) => vlan === newBusiness?.vlan && networkType !== 'NO_USED';
  const isFirst =
    newBusiness &&
    newBusiness.vlan !== oldBusiness?.vlan &&
    !wanted.includes(Number(newBusiness.vlan)) &&
    !closed.has(Number(newBusiness.vlan));
  // The VLAN may still be blocked because of guests who were in it before.
  const unblockSteps =
    isFirst && !otherBusinesses.some(isInUse) ? await isolation(network, Number(newBusiness.vlan), false) : [];
  return { closing: closing.flat(), opening: [...opening, ...unblockSteps] };
};

/**
 * Returns the steps for guests who move to other VLANs: these are blocked from other networks, and the block of
 * the former ones is lifted.
 */
export const guestSteps = async (network: NetworkRecord, from: string[], to: string[]): Promise<Step[]> => {
  if ([...from, ...to].every((vlan) => isDefaultVlan(Number(vlan)))) return [];
  // Not every gateway can block VLANs.
  if (!(await unlessRefused(() => readIsolated(network))) && (await lacksPlan(network))) return [];
  const left = [...new Set(from)].filter((vlan) => !to.includes(vlan));
  const closing = await Promise.all(to.map((vlan) => isolation(network, Number(vlan), true)));
  const opening = await Promise.all(left.map((vlan) => isolation(network, Number(vlan), false)));
  return [...closing, ...opening].flat();
};
