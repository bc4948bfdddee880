/*
 * Builds a table of changes to clients, addresses, applications and Wi-Fi filters, and hands it to
 * `testEveryCut`. An entry's `open` opens the hotel's or the office's network, reads what the
 * change starts from, and resolves to the function that makes the change. The address entries
 * build on each other: `proposeRange` prepares a range, `openRange` saves it and `openAddress`
 * picks a cell in it. Where a call takes a flag for the cloud, it must match the way in which the
 * network was opened.
 */
import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { bindAddresses, boundCellsOf, mayBind, unbindAddresses } from '#/features/clients/ip/bindings';
import { getSegAllIpList } from '#/features/clients/ip/ipCells';
import { changeType, type IpPool, type IpRangeItem, itemsOf } from '#/features/clients/ip/ipRanges';
import { setKinds } from '#/features/clients/ip/nameAddresses';
import { readRanges, saveRanges } from '#/features/clients/ip/saveRanges';
import { poolsToManage } from '#/features/netDetail';
import { getAccessCtrlInCheck } from '#/model/clients/aclDocument';
import { newRule, timesOf } from '#/model/clients/aclRules';
import { deletePolicies, readPolicies, savePolicy } from '#/model/clients/appPolicies';
import { setBlocked } from '#/model/clients/blackList';
import { renameClient } from '#/model/clients/renameClient';
import { saveRules } from '#/model/clients/saveRules';
import { entryOf, filterFor, getAllWirelessStaFilter, saveFilter } from '#/model/clients/staFilter';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getSmartSceneVlanInfo } from '#/services/cloud/smartScene';
import type { World } from '../../../simulator/world';
import type { Sim } from './Change';
import { testEveryCut } from './everyCut';
import { HOTEL, OFFICE, openNetwork, sharedAt } from './places';

/**
 * Writes straight into the simulated world, beside the app's own calls. The document is created
 * only if there is none, so rules that are already there stay in the list.
 */
const colleagueAddsRule = (world: World) => {
  const place = sharedAt(world, 'hotel');
  place.accessCtrl ??= { version: '1.0.0', configId: 0, list: [] };
  place.accessCtrl.list.push({ ruleName: 'his', mac: 'his client', type: 'cycle' });
};

/**
 * Takes the hotel's first client that has an `ssid`, which leaves out clients without Wi-Fi.
 * Without a match, both fields are empty strings. The entries call it inside the returned
 * function, so the world is searched again on each try.
 */
const guestOf = ({ world }: Sim) => {
  const { mac = '', name = '' } = world.clients.find(({ lanId, ssid }) => lanId === 'hotel' && ssid) ?? {};
  return { mac, name };
};

/** Returns the range of addresses that the form proposes for the office. */
const proposeRange = async (network: NetworkRecord) => {
  // Only the first pool counts. An answer without data becomes an empty list, and so ends in the
  // error below.
  const [pool] = poolsToManage((await getSmartSceneVlanInfo(network.nimboGroupId, true)).data ?? []) as IpPool[];
  if (!pool) throw new Error('The office gives no addresses.');
  // Fills in the main device's serial number only if the pool has none of its own, and before the
  // ranges are read with this pool.
  pool.sn ??= network.mainDeviceSn ?? '';
  const saved = (await ensureSuccess(readRanges(network, pool))).data ?? [];
  const [firstRange] = itemsOf(saved, pool);
  if (!firstRange) throw new Error('There is no range yet.');
  // Proposes a single item, made from the pool's first range. `saved` goes along unchanged,
  // because `saveRanges` takes both the new items and the earlier state.
  return { pool, saved, items: [changeType(firstRange, 'DHCP', [firstRange], pool) as IpRangeItem] };
};

/**
 * Carries out the proposal and then reads the ranges again. The range it returns is thus the one
 * that is stored, not the item from the form.
 */
const openRange = async (network: NetworkRecord) => {
  const { pool, saved, items } = await proposeRange(network);
  await saveRanges(network, pool, items, saved);
  const [range] = (await ensureSuccess(readRanges(network, pool))).data ?? [];
  if (!range) throw new Error('The range is missing.');
  return { pool, range };
};

/** Returns the office's first address with a client. */
const openAddress = async (sim: Sim) => {
  const network = await openNetwork(sim, OFFICE);
  const where = { network, ...(await openRange(network)) };
  // Cells that `mayBind` rejects are dropped first, so the first one left can be bound.
  const [cell] = (await getSegAllIpList(network, where.range)).data.filter(mayBind);
  if (!cell) throw new Error('Nobody is there.');
  return { where, cell };
};

/**
 * Returns the saving as a function, not yet run, so that one entry can try it and another can run
 * it as preparation. `fromNimbo` goes to the opening, the reading and the saving alike.
 */
const blockApps = async (sim: Sim, lnid: string, fromNimbo: boolean) => {
  const network = await openNetwork(sim, lnid, fromNimbo);
  await readPolicies(network, fromNimbo);
  const wanted = { comment: "Anna's", applist: ['Blockfall'], range: '10.0.0.1-10.0.0.9', times: 'All times' };
  return () => savePolicy(network, fromNimbo, wanted);
};

testEveryCut({
  'a client is kept offline at night': {
    open: async (sim) => {
      const network = await openNetwork(sim, HOTEL);
      // The rules have to be read successfully before the form counts as open; otherwise the entry
      // stops with the message from the answer.
      const known = await getAccessCtrlInCheck(network, [], true);
      if (!known.success) throw new Error(known.msg);
      // The end is earlier than the start, so the time spans midnight: from 23:00 on Tuesday to
      // 05:00. The rule is built once, and each try saves the same one.
      const add = newRule({ mac: '3a60.0c00.0abc', type: 'cycle', time: timesOf(['tue'], '23:00', '05:00') });
      return () => saveRules({ network, fromNimbo: true, newRule: add });
    },
    colleague: colleagueAddsRule,
  },
  'a client gets another name': {
    open: async (sim) => {
      const network = await openNetwork(sim, HOTEL);
      return () => renameClient(network, guestOf(sim).mac, 'Bar');
    },
  },
  'a client is marked as a printer': {
    open: async (sim) => {
      const network = await openNetwork(sim, HOTEL);
      return () => setKinds(network, [{ mac: guestOf(sim).mac, clientType: 'PRINTER' }]);
    },
  },
  'a client is kept off the Wi-Fi': {
    open: async (sim) => {
      const network = await openNetwork(sim, HOTEL);
      return () => setBlocked(network, true, guestOf(sim), true);
    },
  },
  'a client is kept off the Wi-Fi, on site': {
    open: async (sim) => {
      // On site, so both this flag and the one for `setBlocked` are false; in the entry above both
      // are true.
      const network = await openNetwork(sim, HOTEL, false);
      return () => setBlocked(network, false, guestOf(sim), true);
    },
  },
  'the office gets one more range of addresses': {
    open: async (sim) => {
      const network = await openNetwork(sim, OFFICE);
      // The proposal is made once. A repeated try sends the same items, and still names the ranges
      // from before the first try as `saved`.
      const { pool, items, saved } = await proposeRange(network);
      return () => saveRanges(network, pool, items, saved);
    },
  },
  'an address is kept for its client': {
    open: async (sim) => {
      const { where, cell } = await openAddress(sim);
      return () => bindAddresses(where, [cell]);
    },
  },
  'an address is free again': {
    open: async (sim) => {
      const { where, cell } = await openAddress(sim);
      // The binding belongs to the preparation: without it there would be nothing to free. The
      // cells are then read again, so that `unbindAddresses` gets them in their bound state.
      await bindAddresses(where, [cell]);
      const bound = boundCellsOf((await getSegAllIpList(where.network, where.range)).data);
      return () => unbindAddresses(where, bound);
    },
  },
  'an application is blocked': { open: (sim) => blockApps(sim, OFFICE, true) },
  'an application is blocked on site': { open: (sim) => blockApps(sim, HOTEL, false) },
  'applications are free again': {
    open: async (sim) => {
      // The inner await opens the form and gives the function, the outer one runs it. The rule
      // exists before the policies are read below.
      await (await blockApps(sim, OFFICE, true))();
      const network = await openNetwork(sim, OFFICE);
      const [policy] = await readPolicies(network, true);
      if (!policy) throw new Error('There is no rule.');
      return () => deletePolicies(network, true, [policy]);
    },
  },
  'one Wi-Fi is for listed clients alone': {
    open: async (sim) => {
      const network = await openNetwork(sim, HOTEL);
      // The same `wlanId` selects the present filter and names the Wi-Fi to save, so `before` and
      // the new list concern one Wi-Fi.
      const { templateId, wlanId } = { templateId: 501042, wlanId: 2 };
      const before = filterFor(await getAllWirelessStaFilter(network, true), wlanId);
      // With the type 'allow', this list of one entry names the only client that is let in.
      const macList = [entryOf('3a60.0c00.0abc', 'Till')];
      return () => saveFilter({ network, fromNimbo: true, templateId, wlanId }, before, { type: 'allow', macList });
    },
  },
});
