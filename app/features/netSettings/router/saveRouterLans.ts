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

type Form = { network: NetworkRecord; router: DeviceRecord; seen: LanConfig[]; former: FormerRanges };

/** Returns the same places in the new range. */
const movedTo = (from: NetworkAddresses, { ip, mask }: LanEdits[string]): NetworkAddresses => {
  const last = ipToLong(getMaxIpAddress(ip, mask));
  const shift = ipToLong(getGateway(ip, mask)) - ipToLong(getGateway(from.ipStart, from.netMask));
  const [ipStart = '', ipEnd = ''] = [from.ipStart, from.ipEnd].map((one) =>
    longToIp(Math.min(ipToLong(one) + shift, last)),
  );
  return { address: ip, netMask: mask, ipStart, ipEnd };
};

/** Only the cloud knows which addresses the ports of a command-line router give out. */
const noteRanges = async ({ network, seen, former }: Form, edits: LanEdits) => {
  const pools = network.nimboGroupId ? (await readVlanPools(network, true)).map(addressesOf) : [];
  for (const { lanName, ip } of seen) {
    const foundSubnet = pools.find(({ address, ipStart }) => address === ip && ipStart);
    if (edits[lanName] && foundSubnet) former[lanName] ??= foundSubnet;
  }
};

/** Changes the addresses of a command-line router, and the settings that name them. */
export const saveRouterLans = async (form: Form, changed: LanEdits, movesTo?: string): Promise<void> => {
  const { network, router, seen, former } = form;
  const isKnown = await noteRanges(form, changed).then(
    () => true,
    () => false,
  );
  let lanConfigMap = changed;
  const write = (current: Pick<RouterLines, 'lan'>) => {
    lanConfigMap = editCurrentLans(current.lan, seen, changed);
    return configKovLanNetwork(router, { lanConfigMap });
  };
  const isHeld = (current: RouterLines) => !Object.keys(changedLans(current, lanConfigMap)).length;
  await changeRouter(network, router, write, isHeld, movesTo);
  if (!isKnown) return tellNotUpdated();
  const moves = Object.entries(lanConfigMap).flatMap(([port, edit]): Move[] => {
    const from = former[port];
    return from ? [[from, movedTo(from, edit)]] : [];
  });
  await updateLanDependents({ network, fromNimbo: false }, moves);
};
