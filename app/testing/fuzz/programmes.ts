/*
 * Offers changes to a network's programmes, each as an action with a description, the names it is
 * about and a `save` that writes later. `of` wraps a change so that it runs only if the cloud
 * reports its programme as supported, or as switched on. The wrapped change then reads the present
 * state, picks what to do, and returns undefined if there is nothing to do. Each `save` closes
 * over the state read before it, so the description and the write rest on the same reading.
 */
import {
  bindAddresses,
  bindableCellsOf,
  boundCellsOf,
  limitToBound,
  unbindAddresses,
} from '#/features/clients/ip/bindings';
import { getSegAllIpList } from '#/features/clients/ip/ipCells';
import { changeType, itemsOf } from '#/features/clients/ip/ipRanges';
import { deleteRange, saveRanges } from '#/features/clients/ip/saveRanges';
import { readManagedAddresses } from '#/features/sceneApps/access/addresses/ranges';
import { sceneGuests } from '#/features/sceneApps/access/guests/sceneGuests';
import { endFlowControl, readFlowControl } from '#/features/sceneApps/lines/flowControl';
import { changeRoutes, readPolicyPlan } from '#/features/sceneApps/lines/policy/policyRoutes';
import { atCloud } from '#/model/cloud/atCloud';
import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import { sceneProgramKeyList as programs } from '#/model/scene/sceneTables';
import { rowsOf } from '#/model/scene/smart/initSmartScene';
import { balanceLines, readBalancing } from '#/model/wan/balancing';
import { getSmartScene } from '#/services/cloud/smartScene';
import type { Change, Changes } from './Change';

// The programmes that a project's page lists.

/** Makes a change if the network supports the programme, or with `isIts` if the programme is on. */
const of =
  ({ key }: { key: string }, change: Change, isIts = false): Change =>
  async (context) => {
    const rows = rowsOf(await atCloud(context.network, () => getSmartScene(context.network)), true);
    // Programmes nested in a `subList` are searched as well. A key found at neither level leaves
    // `row` undefined, and the change then counts as impossible.
    const row = rows
      .flatMap((business) => [business, ...(business.subList ?? [])])
      .find((business) => business.key === key);
    return (isIts ? row?.isOpen : row?.isSupport) ? change(context) : undefined;
  };

/** Adds or deletes a range of addresses, or decides whether only clients with a bound address are let in. */
const changeRanges: Change = async ({ network, pick }) => {
  const { pools = [], ranges: allRanges, isLimitNet } = await readManagedAddresses(network);
  const [range] = allRanges;
  if (!range) {
    // Without a range, the only possible change is to add one. A pool that has no `sn` of its own
    // gets the gateway's.
    const pool = pick(pools.map((otherPool) => ({ ...otherPool, sn: otherPool.sn ?? gatewaySnOf(network) })));
    const [firstRange] = pool ? itemsOf([], pool) : [];
    const newRange = firstRange && changeType(firstRange, 'DHCP', [firstRange], pool);
    // A text says why there can be none.
    if (!newRange || typeof newRange === 'string') return undefined;
    return {
      description: `a range for ${pool.desc}`,
      about: [],
      save: () => saveRanges(network, pool, [newRange], []),
    };
  }
  const { pool } = range;
  if (pick([true, false])) {
    // The new value is the opposite of `isLimitNet` as it was read, and the description says the
    // same.
    const save = () => limitToBound({ network, pool }, !isLimitNet);
    return { description: `only bound clients: ${isLimitNet ? 'off' : 'on'}`, about: [], save };
  }
  return { description: 'delete the range', about: [], save: () => deleteRange(network, pool, range.id ?? '') };
};

/** Binds an address to its client, or frees it. */
const binding: Change = async ({ network }) => {
  const [range] = (await readManagedAddresses(network)).ranges;
  if (!range) return undefined;
  const where = { network, pool: range.pool, range };
  const { data } = await getSegAllIpList(network, range);
  const [bound] = boundCellsOf(data);
  // A bound address is freed before another is bound, so `bindAddresses` has its turn only if this
  // range has no bound address.
  if (bound)
    return { description: `${bound.ip} is free again`, about: [], save: () => unbindAddresses(where, [bound]) };
  const [cell] = bindableCellsOf(data);
  return (
    cell && { description: `${cell.ip} is kept for its client`, about: [], save: () => bindAddresses(where, [cell]) }
  );
};

const endGuests: Change = async ({ network }) => {
  const card = sceneGuests();
  const shown = await card.read(network);
  // The name goes into `about`, because the rule on untouched things reports a Wi-Fi that
  // disappears unless the action names it.
  const { ssidName } = shown.initState.wireCfg;
  return { description: `end ${ssidName}`, about: [ssidName], save: () => card.end(network, shown) };
};

const endBandwidth: Change = async ({ network }) => {
  // If flow control is off already, there is nothing to end, and no action claims `isLimiting:
  // false`.
  if (!(await readFlowControl(network)).isOn) return undefined;
  return { description: 'off', about: [], isLimiting: false, save: () => endFlowControl(network) };
};

const balancing: Change = async ({ network }) => {
  const { isOn } = await readBalancing(network);
  return { description: isOn ? 'off' : 'on', about: [], save: () => balanceLines(network, !isOn) };
};

/** Lets a network use only one Internet line, or any again. */
const route: Change = async ({ network, pick }) => {
  const { segments, lines } = await readPolicyPlan(network);
  const segment = pick(segments);
  // With fewer than two lines there is no choice between them, so nothing is changed.
  if (lines.length < 2 || !segment) return undefined;
  // A segment that already has a line of its own is released: `line` stays undefined, which the
  // description shows as 'any line'. `isRuling` below lets the rules accept that a Wi-Fi's line
  // has changed.
  const line = segment.wanAlias ? undefined : pick(lines);
  const description = `${segment.lanDesc} takes ${line?.alias ?? 'any line'}`;
  return { description, about: [], isRuling: true, save: () => changeRoutes(network, [{ segment, line }]) };
};

/**
 * Those with `true` end or use something that must be on. The others can also switch on or add, so
 * support is enough.
 */
export const programmes: Changes = {
  'programme.ranges': of(programs.ipManager, changeRanges),
  'programme.binding': of(programs.ipManager, binding, true),
  'programme.endGuests': of(programs.visitorWiFi, endGuests, true),
  'programme.endBandwidth': of(programs.smartFlowControl, endBandwidth, true),
  'programme.balancing': of(programs.mllb, balancing),
  'programme.route': of(programs.policyRoute, route),
};
