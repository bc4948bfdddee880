import { Constant } from '#/core/constants/Constant';
import type { Step } from '#/core/goOn';
import { getGateway, getMaxIpAddress, ipToLong, isRepeatIPAddress } from '#/core/helpers/ipv4';
import { changeRange, readPolicies, type StoredPolicy } from '#/model/clients/appPolicies';
import { askIfAny } from '#/model/cloud/atCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getSmartScenePolicyRouter } from '#/services/cloud/smartSceneFlow';
import type { NetworkAddresses } from '../needs/limits';
import { type LimitChange, movesOf } from '../needs/limitsAfter';
import { writeRoutes } from './writeRoutes';

// What was set up by a network's addresses follows them to other ones, beside its speed limit.

/** Its way to the Internet. */
export const routesAlong = async (network: NetworkRecord, from: NetworkAddresses, to: NetworkAddresses) => {
  const { list = [] } = await askIfAny(network, getSmartScenePolicyRouter);
  const own = list.filter(
    ({ lanIp, lanMask }) => lanMask === from.netMask && isRepeatIPAddress(lanIp, lanMask, from.ipStart, from.netMask),
  );
  const lanIp = to.address || getGateway(to.ipStart, to.netMask);
  const moved = own.map((route) => ({ ...route, lanIp, lanMask: to.netMask }));
  if (own.some((route) => route.lanIp !== lanIp || route.lanMask !== to.netMask))
    await writeRoutes(network, moved, own);
};

const firstIn = ({ ipStart, netMask }: NetworkAddresses) => getGateway(ipStart, netMask);

/** Whether it blocks for all in the network, and for nobody else. */
const isForAll = ({ ip_slots = [] }: StoredPolicy, own: NetworkAddresses) => {
  const [first = '', last = ''] = ip_slots.length === 1 ? (ip_slots[0]?.split('-') ?? []) : [];
  const isWithin = [first, last].every((ip) => getGateway(ip, own.netMask) === firstIn(own));
  return isWithin && ipToLong(first) <= ipToLong(own.ipStart) && ipToLong(last) >= ipToLong(own.ipEnd);
};

/** The applications that are blocked for it. */
export const blockedAlong = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  policies: StoredPolicy[],
  from: NetworkAddresses,
  to: NetworkAddresses,
) => {
  if (firstIn(from) === firstIn(to)) return;
  const range = `${firstIn(to)}-${getMaxIpAddress(to.ipStart, to.netMask)}`;
  for (const policy of policies) if (isForAll(policy, from)) await changeRange(network, fromNimbo, policy, range);
};

/** Blocked applications, where a gateway can block some. */
export const readBlocked = async (network: NetworkRecord, fromNimbo: boolean): Promise<StoredPolicy[]> =>
  Constant.isVanloApp() ? readPolicies(network, fromNimbo).catch(() => []) : [];

/** The same for all networks of which a change gives other addresses to. */
export const addressSteps = (network: NetworkRecord, change: Pick<LimitChange, 'now' | 'next' | 'pairs'>): Step[] => {
  const moves = movesOf(change);
  const run = async () => {
    const policies = await readBlocked(network, true);
    for (const [from, to] of moves) {
      await blockedAlong(network, true, policies, from, to);
      await routesAlong(network, from, to);
    }
  };
  return moves.length ? [{ run }] : [];
};
