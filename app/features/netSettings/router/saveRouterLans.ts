import { getGateway, getMaxIpAddress, ipToLong, longToIp } from '#/core/helpers/ipv4';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { addressesOf, type NetworkAddresses } from '#/model/scene/needs/limitRules';
import type { Move } from '#/model/scene/needs/limitsAfter';
import { readVlanPools } from '#/model/scene/smart/asking';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { configKovLanNetwork } from '#/model/wan/kovLines';
import type { LanConfig } from '#/model/wan/WanConfig';
import { tellNotUpdated, updateLanDependents } from '../gateway/saveLan';
import { changedLans, editCurrentLans, type LanEdits } from './lanEdits';
import { changeRouter, type RouterLines } from './routerLines';

/** The addresses that each port gave out before a form first moved it. */
export type FormerRanges = Record<string, NetworkAddresses>;

type RouterLanForm = {
  network: NetworkRecord;
  router: DeviceRecord;
  /** The ports as the user saw them. */
  seenPorts: LanConfig[];
  formerRanges: FormerRanges;
};

/** Returns the addresses that a port gives out after it has got this address: the same places in the new range. */
const rangeAfterMove = (formerRange: NetworkAddresses, { ip, mask }: LanEdits[string]): NetworkAddresses => {
  const lastAddress = ipToLong(getMaxIpAddress(ip, mask));
  const shift = ipToLong(getGateway(ip, mask)) - ipToLong(getGateway(formerRange.ipStart, formerRange.netMask));
  const move = (address: string) => longToIp(Math.min(ipToLong(address) + shift, lastAddress));
  return { address: ip, netMask: mask, ipStart: move(formerRange.ipStart), ipEnd: move(formerRange.ipEnd) };
};

/**
 * Notes in `formerRanges` which addresses the edited ports give out now. Only the cloud knows that of a command-line
 * router.
 */
const noteRanges = async ({ network, seenPorts, formerRanges }: RouterLanForm, edits: LanEdits) => {
  const subnets = network.nimboGroupId ? (await readVlanPools(network, true)).map(addressesOf) : [];
  for (const { lanName, ip } of seenPorts) {
    const subnet = subnets.find(({ address, ipStart }) => address === ip && ipStart);
    if (edits[lanName] && subnet) formerRanges[lanName] ??= subnet;
  }
};

/**
 * Changes the addresses that a router has on its ports, then the settings that name them, such as speed limits. If the
 * cloud doesn't say which addresses they were, those settings stay, and the user is told. `movesTo`: the router's new
 * address for the phone, if it gets one.
 */
export const saveRouterLans = async (form: RouterLanForm, changes: LanEdits, movesTo?: string): Promise<void> => {
  const { network, router, seenPorts, formerRanges } = form;
  // Fills `formerRanges` with the addresses that the ports give out now.
  const areRangesKnown = await noteRanges(form, changes).then(
    () => true,
    () => false,
  );
  let lanConfigMap = changes;
  const write = (current: Pick<RouterLines, 'lan'>) => {
    lanConfigMap = editCurrentLans(current.lan, seenPorts, changes);
    return configKovLanNetwork(router, { lanConfigMap });
  };
  const isDone = (current: RouterLines) => !Object.keys(changedLans(current, lanConfigMap)).length;
  await changeRouter(network, router, write, isDone, movesTo);

  if (!areRangesKnown) return tellNotUpdated();
  const moves: Move[] = [];
  for (const [port, edit] of Object.entries(lanConfigMap)) {
    const formerRange = formerRanges[port];
    if (formerRange) moves.push([formerRange, rangeAfterMove(formerRange, edit)]);
  }
  await updateLanDependents({ network, fromNimbo: false }, moves);
};
