import { askTwice } from '#/core/changes/ensureSuccess';
import type { Step } from '#/core/changes/runSteps';
import { Constant } from '#/core/constants/Constant';
import { getMaxIpAddress, ipToLong } from '#/core/helpers/ipv4';
import { judgeNewVersion } from '#/core/helpers/version';
import { isOf } from '#/core/productTypes';
import {
  changeRange,
  deletePolicies,
  rangeOf,
  readPolicies,
  type StoredPolicy,
  savePolicy,
  timeGroupOf,
} from '#/model/clients/appPolicies';
import { gatewayOf } from '#/model/settings/deviceConfig';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { isRefusal } from '#/services/device/DeviceError';
import type { NetworkAddresses } from '../needs/limitRules';
import type { Move } from '../needs/limitsAfter';
import { firstAddressOf, isInSubnet, movedAddress } from '../needs/subnets';
import { writeAndNote } from './asking';

// Applications are blocked for a range of addresses. The rules have to follow a network that gets other addresses.

/** Returns a range of blocked addresses after its network has moved. A range for a few clients keeps its position. */
const rangeAfter = (range: string, oldSubnet: NetworkAddresses, newSubnet: NetworkAddresses): string => {
  const isSameSubnet =
    firstAddressOf(oldSubnet) === firstAddressOf(newSubnet) && oldSubnet.netMask === newSubnet.netMask;
  if (isSameSubnet) return range;
  const [first = '', last = ''] = range.split('-');
  const isForAll = ipToLong(first) <= ipToLong(oldSubnet.ipStart) && ipToLong(last) >= ipToLong(oldSubnet.ipEnd);
  if (isForAll) return `${firstAddressOf(newSubnet)}-${getMaxIpAddress(newSubnet.ipStart, newSubnet.netMask)}`;
  return `${movedAddress(first, oldSubnet, newSubnet)}-${movedAddress(last, oldSubnet, newSubnet)}`;
};

/** A rule and its range after a move. Without `newRange`, the rule ends. */
type PolicyMove = { policy: StoredPolicy; newRange?: string };

/** Returns the rules whose networks move. */
const policyMovesOf = (policies: StoredPolicy[], moves: Move[]): PolicyMove[] =>
  policies.flatMap((policy) => {
    const { ip_slots: ranges = [] } = policy;
    const [range = ''] = ranges;
    const move = moves.find(([subnet]) => range.split('-').every((ip) => isInSubnet(ip, subnet)));
    if (ranges.length !== 1 || !move) return [];
    const [oldSubnet, newSubnet] = move;
    const newRange = newSubnet && rangeAfter(range, oldSubnet, newSubnet);
    return newRange === range ? [] : { policy, newRange };
  });

/**
 * Adapts the rules that block apps when networks get other addresses (`moves`); deletes those whose network has ended.
 * `policies`: the rules before the move. Those that another user has changed since stay as they are. Adds to
 * `changedPolicies` each rule that it changes.
 */
export const moveBlockedApps = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  policies: StoredPolicy[],
  moves: Move[],
  changedPolicies = new Set<StoredPolicy>(),
) => {
  const policyMoves = policyMovesOf(policies, moves);
  const currentPolicies = policyMoves.length ? await readPolicies(network, fromNimbo) : [];
  for (const { policy, newRange } of policyMoves) {
    const currentPolicy = currentPolicies.find(
      (current) => current.policy === policy.policy && rangeOf(current) === rangeOf(policy),
    );
    if (!currentPolicy) continue;
    const write = () =>
      newRange
        ? changeRange(network, fromNimbo, currentPolicy, newRange)
        : deletePolicies(network, fromNimbo, [currentPolicy]);
    await writeAndNote(changedPolicies, [policy], write);
  }
};

/** Gives rules back the ranges that they had before a move, and restores those that have ended. */
const moveBlockedAppsBack = async (network: NetworkRecord, changedPolicies: Set<StoredPolicy>, moves: Move[]) => {
  const policyMoves = policyMovesOf([...changedPolicies], moves);
  const currentPolicies = policyMoves.length ? await readPolicies(network, true) : [];
  for (const { policy, newRange } of policyMoves) {
    const currentPolicy = currentPolicies.find((current) => current.policy === policy.policy);
    const range = rangeOf(policy);
    if (newRange) {
      const isUnchanged = currentPolicy && rangeOf(currentPolicy) === newRange;
      if (isUnchanged) await changeRange(network, true, currentPolicy, range);
    } else if (!currentPolicy) {
      const { comment, applist, tr_group } = policy;
      await savePolicy(network, true, { comment, applist, range, times: timeGroupOf(tr_group) });
    }
  }
};

/** The firmware generation from which every gateway can block applications. */
const APP_BLOCKING_GENERATION = 16;

const surelyBlocksApps = ({ gwLayerDevices = [] }: NetworkRecord) =>
  gwLayerDevices.some(
    ({ productType, softwareVersion }) =>
      isOf(productType, 'vanloGateway') && judgeNewVersion(softwareVersion, APP_BLOCKING_GENERATION),
  );

/** Returns the rules for blocked applications, or none if the gateway can't have any. */
export const readBlockedApps = async (network: NetworkRecord, fromNimbo: boolean): Promise<StoredPolicy[]> => {
  if (!Constant.isVanloApp() || !gatewayOf(network).sn) return [];
  return askTwice(() => readPolicies(network, fromNimbo)).catch((error) => {
    if (isRefusal(error) && !surelyBlocksApps(network)) return [];
    throw error;
  });
};

/** Returns the step that moves blocked applications along with networks that get other addresses. */
export const moveBlockedAppsStep = (network: NetworkRecord, moves: Move[]): Step => {
  /** As they were at the first attempt, so that nothing moves twice. */
  let oldPolicies: StoredPolicy[] | undefined;
  const changedPolicies = new Set<StoredPolicy>();
  return {
    run: async () => {
      oldPolicies ??= await readBlockedApps(network, true);
      await moveBlockedApps(network, true, oldPolicies, moves, changedPolicies);
    },
    isBegun: async () => changedPolicies.size > 0,
    undo: { run: () => moveBlockedAppsBack(network, changedPolicies, moves) },
  };
};
