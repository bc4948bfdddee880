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
 * `policies`: the rules before the move. Those that have another range now stay as they are.
 */
export const moveBlockedApps = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  policies: StoredPolicy[],
  moves: Move[],
) => {
  const policyMoves = policyMovesOf(policies, moves);
  const currentPolicies = policyMoves.length ? await readPolicies(network, fromNimbo) : [];
  for (const { policy, newRange } of policyMoves) {
    const currentPolicy = currentPolicies.find(
      (current) => current.policy === policy.policy && rangeOf(current) === rangeOf(policy),
    );
    if (!currentPolicy) continue;
    if (newRange) await changeRange(network, fromNimbo, currentPolicy, newRange);
    else await deletePolicies(network, fromNimbo, [currentPolicy]);
  }
};

/** Gives rules back the ranges that they had before a move, and restores those that have ended. */
const moveBlockedAppsBack = async (network: NetworkRecord, policies: StoredPolicy[], moves: Move[]) => {
  const policyMoves = policyMovesOf(policies, moves);
  const currentPolicies = policyMoves.length ? await readPolicies(network, true) : [];
  for (const { policy, newRange } of policyMoves) {
    const currentPolicy = currentPolicies.find((current) => current.policy === policy.policy);
    const { comment, applist, tr_group } = policy;
    const range = rangeOf(policy);
    if (!currentPolicy) await savePolicy(network, true, { comment, applist, range, times: timeGroupOf(tr_group) });
    else if (newRange) await changeRange(network, true, currentPolicy, range);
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
  /** The rules before the first attempt. */
  let oldPolicies: StoredPolicy[] | undefined;
  return {
    run: async () => {
      oldPolicies ??= await readBlockedApps(network, true);
      await moveBlockedApps(network, true, oldPolicies, moves);
    },
    isBegun: async () => !!oldPolicies,
    undo: { run: async () => oldPolicies && moveBlockedAppsBack(network, oldPolicies, moves) },
  };
};
