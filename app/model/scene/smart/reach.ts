import { unlessRefused } from '#/core/changes/ensureSuccess';
import type { Step } from '#/core/changes/runSteps';
import { atCloud } from '#/model/cloud/atCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { configSmartSceneAcl, getSmartSceneAclInfo } from '#/services/cloud/smartSceneNetworks';
import { isDefaultVlan } from '../config/cloudVlans';
import { areGuests, refusedAfter } from '../needs/reachRules';
import { lacksPlan, readVlanPools, takeAll } from './asking';
import type { VlanUser } from './vlanPools';
import { recordOf } from './vlanRecords';

/** The VLANs that don't reach the others. */
const readIsolated = async (network: NetworkRecord): Promise<number[]> =>
  ((await atCloud(network, getSmartSceneAclInfo)).list ?? []).map(Number);

/**
 * Guests don't reach the other networks, nor does who shares their VLAN. The default LAN is everybody's. If the cloud doesn't tell which
 * VLANs are closed, this one is written all the same.
 */
const isolation = async (network: NetworkRecord, vlanId: number, isIsolated: boolean): Promise<Step[]> => {
  if (isDefaultVlan(vlanId)) return [];
  const isDone = async () => (await readIsolated(network)).includes(vlanId) === isIsolated;
  const wasDone = await unlessRefused(isDone);
  if (wasDone) return [];
  const change = (enable: boolean) => () =>
    atCloud(network, (groupId) => configSmartSceneAcl({ groupId, enable, vlanList: [vlanId] }));
  // What was before is unknown after a refusal, and isn't brought back.
  const undo = wasDone === undefined ? undefined : { run: change(!isIsolated) };
  return [{ run: change(isIsolated), isDone, undo }];
};

/** What closes VLANs before somebody comes to them, and opens those that he has left, if they are still there. */
export const reachSteps = async (network: NetworkRecord, all: VlanUser[], was?: VlanUser, is?: VlanUser) => {
  const others = all.filter(({ key, isOpen }) => isOpen && key !== (was ?? is)?.key);
  const [before, after] = [was, is].map((one) => [...others, ...(one ? [one] : [])]) as [VlanUser[], VlanUser[]];
  const isClosed = (one: VlanUser) => one.canGotoOtherLan === false || areGuests(one);
  const refused = before.filter(isClosed).map(({ vlan }) => Number(vlan));
  const wanted = refusedAfter(refused, 'canGotoOtherLan', { before, after, pairs: [{ was, is }] });
  // Somebody may have let the guests in.
  const closed = new Set(wanted.filter((vlan) => !refused.includes(vlan)));
  if (is && areGuests(is)) closed.add(Number(is.vlan));
  const closing = await Promise.all([...closed].map((vlan) => isolation(network, vlan, true)));
  const left = [...new Set(refused)].filter((vlan) => !wanted.includes(vlan) && !isDefaultVlan(vlan));
  const opening = left.map((vlan): Step => {
    const isolate = (isIsolated: boolean) => takeAll(isolation(network, vlan, isIsolated));
    const run = async () => {
      if (recordOf(await readVlanPools(network, true), vlan)) await isolate(false);
    };
    return { run, undo: { run: () => isolate(true) } };
  });
  const isInUse = ({ vlan, networkType }: VlanUser) => vlan === is?.vlan && networkType !== 'NO_USED';
  const isFirst = is && is.vlan !== was?.vlan && !wanted.includes(Number(is.vlan)) && !closed.has(Number(is.vlan));
  // Guests who were there may have left it closed.
  const own = isFirst && !others.some(isInUse) ? await isolation(network, Number(is.vlan), false) : [];
  return { closing: closing.flat(), opening: [...opening, ...own] };
};

/** Guests stay out of the other networks in whichever VLAN their Wi-Fi gets (`to`), and those that they leave open again. */
export const guestSteps = async (network: NetworkRecord, from: string[], to: string[]): Promise<Step[]> => {
  if ([...from, ...to].every((vlan) => isDefaultVlan(Number(vlan)))) return [];
  // Not every gateway can keep them apart.
  if (!(await unlessRefused(() => readIsolated(network))) && (await lacksPlan(network))) return [];
  const left = [...new Set(from)].filter((vlan) => !to.includes(vlan));
  const closing = await Promise.all(to.map((vlan) => isolation(network, Number(vlan), true)));
  const opening = await Promise.all(left.map((vlan) => isolation(network, Number(vlan), false)));
  return [...closing, ...opening].flat();
};
