/*
 * Checks the search, the range rules, and the reading, binding, saving and naming of addresses.
 * The first two groups are plain calculations on a fixed pool. The last group runs against a
 * simulated cloud, whose stored documents the tests change directly to play a colleague, and whose
 * answers `line.fault` can spoil until `line.mend`. Its tests share one network, its clients and
 * its range, and what one test binds or moves can remain for the next. They therefore set
 * `ipRanges` themselves where they depend on it, and their order matters.
 */
import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { IpSegment } from '#/services/cloud/ipManagement';
import { useSimulator } from '#/testing/simulator';
import type { Client, Network } from '../../../../simulator/world';
import { bindAddresses, bindableCellsOf, boundCellsOf, limitToBound, mayBind, unbindAddresses } from './bindings';
import { readConflicts } from './conflicts';
import { getSegAllIpList, type IpAddressCell, searchCells } from './ipCells';
import { changeType, followPool, type IpPool, type IpRangeItem, itemsOf, newRange, rangeFaultsOf } from './ipRanges';
import { nameAddresses, setKinds } from './nameAddresses';
import { deleteRange, readRanges, saveRanges } from './saveRanges';

/**
 * The gateway gives out .100 to .200 here. Below and above that, .2 to .99 and .201 to .254 remain
 * for static ranges.
 */
const pool: IpPool = {
  name: 'LAN(192.168.1.1/24)',
  desc: 'LAN',
  gwIpAddr: '192.168.1.1',
  mask: '255.255.255.0',
  startIp: '192.168.1.100',
  endIp: '192.168.1.200',
  vlanId: 1,
};
/**
 * Takes just the last number of each address. The default name, such as "range 1", is what the
 * fault texts quote, so the tests can tell which range an overlap was found with.
 */
const segment = (
  id: number,
  type: IpSegment['type'],
  first: number,
  last: number,
  remark = `range ${id}`,
): IpSegment => ({
  id,
  vlan: 1,
  netSegment: pool.gwIpAddr,
  type,
  startIp: `192.168.1.${first}`,
  endIp: `192.168.1.${last}`,
  remark,
});

test('addresses are found by the names of their clients, whatever accents and case these have', () => {
  // The search needs just these fields, hence the cast. Lower case alone wouldn't do for the first
  // name: "İ" becomes an "i" followed by a combining dot, which "istanbul" doesn't match.
  const cells = ['İstanbul Ofisi', 'Phòng khách', 'Касса'].map(
    (clientAlias, index) =>
      ({ ip: `10.0.0.${index + 1}`, mac: '', staList: [{ clientAlias }] }) as unknown as IpAddressCell,
  );
  const addressesFor = (typedText: string) => searchCells(cells, typedText).map(({ ip }) => ip);
  expect(['istanbul', 'phong', 'КАССА', '0.0.2'].map(addressesFor)).toEqual([
    ['10.0.0.1'],
    ['10.0.0.2'],
    ['10.0.0.3'],
    ['10.0.0.2'],
  ]);
});

describe('the ranges of a pool', () => {
  // Together these cover .2 to .200, so the first free address is .201.
  const savedItems = itemsOf([segment(1, 'STATIC', 2, 99), segment(2, 'DHCP', 100, 200)], pool);

  test('a new one gets the first free addresses, as long as there are any', () => {
    const newItem = newRange(savedItems, pool);
    expect(newItem).toMatchObject({ type: 'STATIC', startIp: '192.168.1.201', endIp: '192.168.1.254' });
    // With .201 to .254 taken too, nothing is left, and the result is undefined instead of an
    // empty range.
    expect(newRange([...savedItems, newItem as IpRangeItem], pool)).toBeUndefined();
    // Two gaps are free here, .51 to .99 and .201 to .254. The lower one is taken, although the
    // upper one is larger.
    expect(newRange(itemsOf([segment(2, 'DHCP', 100, 200), segment(3, 'STATIC', 2, 50)], pool), pool)).toMatchObject({
      startIp: '192.168.1.51',
      endIp: '192.168.1.99',
    });
  });

  test('its name is free, and no longer than names may be', () => {
    const poolWithLongName = { ...pool, desc: 'Guests and visitors of the house' };
    const [takenRange] = itemsOf([segment(1, 'DHCP', 100, 200, 'LAN_1 by hand')], pool);
    expect(newRange([takenRange as IpRangeItem], pool)?.ipRangeName).toBe('LAN_2 by hand');
    // The description alone has 32 characters, so it has to be shortened to leave room for the
    // numbered ending within 20.
    expect(newRange(itemsOf([], poolWithLongName), poolWithLongName)?.ipRangeName).toHaveLength(20);
    // "LAN VLAN 200_1 by hand" would have 22 characters. The number is dropped as a whole, as
    // cutting it to fit would leave "LAN VLAN 2", which reads like another VLAN.
    const numberedPool = { ...pool, desc: 'LAN VLAN 200' };
    expect(newRange([takenRange as IpRangeItem], numberedPool)?.ipRangeName).toBe('LAN VLAN_1 by hand');
  });

  test('only one range has the addresses that the gateway gives out', () => {
    // Without saved ranges, `itemsOf` still returns one item for the form to start with.
    const [firstRange] = itemsOf([], pool) as [IpRangeItem];
    const second = newRange([firstRange], pool) as IpRangeItem;
    const givenRange = changeType(firstRange, 'DHCP', [firstRange, second], pool) as IpRangeItem;
    expect(givenRange).toMatchObject({ startIp: pool.startIp, endIp: pool.endIp });
    // A refused change comes back as a text, not as an exception, so callers have to tell a string
    // from an item.
    expect(changeType(second, 'DHCP', [givenRange, second], pool)).toEqual(expect.any(String));
    // Undefined means that the range already has the pool's addresses. Once the pool ends at .150
    // instead of .200, the same call returns the range with the new end.
    expect(followPool(givenRange, pool)).toBeUndefined();
    expect(followPool(givenRange, { ...pool, endIp: '192.168.1.150' })).toMatchObject({ endIp: '192.168.1.150' });
  });

  // Leaving out `endIp` stands for a form that is filled in halfway.
  const editedRange = (startIp: string, endIp = ''): IpRangeItem => ({
    key: 9,
    ipRangeName: 'mine',
    startIp,
    endIp,
    type: 'STATIC',
    isFixed: true,
    isEdited: true,
  });
  // The last column is a part of the fault expected at `startIp`; an empty one means that none is
  // expected. Ranges clash even if they share few addresses: .199 to .230 meets range 2, which
  // ends at .200, in just two. In the last case the gateway is .254, and the addresses below it
  // are still compared with the other ranges.
  test.each([
    ['the gateway', editedRange('192.168.1.1'), pool, 'gateway'],
    ['the network itself', editedRange('192.168.1.0'), pool, "network's own"],
    ['the broadcast address', editedRange('192.168.1.255'), pool, 'broadcast'],
    ['another network', editedRange('192.168.2.9'), pool, 'from 192.168.1.2 to 192.168.1.254'],
    ['turned round', editedRange('192.168.1.240', '192.168.1.210'), pool, 'below'],
    ['around another range', editedRange('192.168.1.90', '192.168.1.99'), pool, 'range 1'],
    ['what the gateway gives out', editedRange('192.168.1.199', '192.168.1.230'), pool, 'range 2'],
    ['half of it', editedRange('192.168.1.210'), pool, ''],
    [
      'below a gateway at the end',
      editedRange('192.168.1.20', '192.168.1.30'),
      { ...pool, gwIpAddr: '192.168.1.254' },
      'range 1',
    ],
  ])('addresses are checked: %s', (_, item, checkedPool, fault) => {
    // The list contains the checked item itself, as in the form, so it must not be reported as
    // overlapping with itself.
    const { startIp = '' } = rangeFaultsOf(item, [...savedItems, item], checkedPool);
    // Any text contains the empty string, so `toContain` would pass here whatever the fault was.
    // Cases without a fault need the exact comparison.
    if (fault) expect(startIp).toContain(fault);
    else expect(startIp).toBe('');
  });
});

describe('the addresses of a range', () => {
  const sim = useSimulator({ speed: 50 });
  const line = useFaultyLine(sim);
  let network: NetworkRecord;
  let site: Network;
  let clients: Client[];
  let range: IpSegment;
  // A function, because `range` is assigned in `beforeAll`: reading it while `describe` collects
  // the tests would throw. The empty ends stand for a gateway whose given-out addresses aren't
  // known.
  const ownPool = () => ({ ...pool, gwIpAddr: range.netSegment, sn: range.sn, startIp: '', endIp: '' });

  beforeAll(async () => {
    jest.spyOn(console, 'log').mockImplementation(() => {});
    await signIn();
    network = networkOf(sim, 'maplestreet001');
    site = sim.world.networks.find(({ lnid }) => lnid === network.lnid) as Network;
    const gateway = sim.world.devices.find(({ networkId }) => networkId === network.lnid);
    clients = sim.world.clients.filter(({ lanId }) => lanId === gateway?.lanId);
    // Strips the last number, so that the range lies in the network where the simulated clients
    // already are. Its ends, .40 and .49, then replace the zeros passed to `segment`.
    const net = `${clients[0]?.ip}`.replace(/\d+$/, '');
    const ends = { startIp: `${net}40`, endIp: `${net}49`, netSegment: `${net}1` };
    range = { ...segment(7, 'DHCP', 0, 0), ...ends, sn: gateway?.serialNumber };
    site.documents.ipRanges = [range];
    network.gwLayerDevices = [{ serialNumber: gateway?.serialNumber, onlineStatus: 'ON' }] as never;
  });

  test('show their clients, and one press binds all but those in conflict', async () => {
    const [firstClient, second] = clients as [Client, Client];
    // Puts two clients on one address, which is what makes a conflict.
    second.ip = firstClient.ip;
    const { data: cells } = await getSegAllIpList(network, range);
    // Ten addresses from .40 to .49, and the gateway at .1, which is added at the end though it
    // lies outside the range.
    expect(cells).toHaveLength(11);
    const conflictCell = cells.find(({ ip }) => ip === firstClient.ip);
    expect(conflictCell).toMatchObject({ status: 'conflict', staList: [{ clientAlias: firstClient.name }, {}] });
    expect(conflictCell && mayBind(conflictCell)).toBe(false);
    expect(cells.at(-1)).toMatchObject({ isGw: true, status: 'online' });

    const bindableCells = bindableCellsOf(cells);
    await bindAddresses({ network, pool: ownPool(), range }, bindableCells);
    const { data: after } = await getSegAllIpList(network, range);
    // This holds only if nothing was bound before, so the test has to come before the others that
    // bind. The address in conflict is missing on both sides, as `mayBind` refuses its status.
    expect(boundCellsOf(after).map(({ ip }) => ip)).toEqual(bindableCells.map(({ ip }) => ip));
    // Addresses that are bound already drop out, so a second press would find nothing to do.
    expect(bindableCellsOf(after)).toEqual([]);
  });

  test('clients that an alarm names are shown, even if nothing more is known of them', async () => {
    // Without ranges no conflict can be read, so `readConflicts` falls back to the MACs that it
    // finds in the alarm's text.
    site.documents.ipRanges = [];
    const [firstClient, second] = clients as [Client, Client];
    const alarm = { warnMsg: `conflict of ${firstClient.mac} and ${second.mac}` };
    const macs = [{ mac: firstClient.mac }, { mac: second.mac }];
    expect(await readConflicts(network, alarm)).toMatchObject([{ clients: macs }]);
    // A failing request for the clients' details must not fail the whole read. `toMatchObject`
    // ignores additional fields, so the same expectation fits clients with details and bare MACs.
    line.fault = ({ route }) => (/conflict_info/.test(route) ? { code: 500 } : undefined);
    expect(await readConflicts(network, alarm)).toMatchObject([{ clients: macs }]);
    line.mend();
    site.documents.ipRanges = [range];
  });

  test('the first range can be saved and deleted though the cloud leaves out an empty list', async () => {
    site.documents.ipRanges = [];
    // Answers with success but no `data` while the list is empty. Reading before the first save
    // and after the last deletion both meet this answer, and neither may take it for a failure.
    line.fault = ({ route }) => (/ip_segs/.test(route) && !site.documents.ipRanges.length ? { code: 0 } : undefined);
    const { data: savedRanges = [] } = await ensureSuccess(readRanges(network, ownPool()));
    const [item] = itemsOf(savedRanges, ownPool()) as [IpRangeItem];
    await saveRanges(
      network,
      ownPool(),
      [{ ...item, type: 'STATIC', startIp: range.startIp, endIp: range.endIp }],
      savedRanges,
    );
    expect(site.documents.ipRanges).toHaveLength(1);
    await deleteRange(network, ownPool(), site.documents.ipRanges[0].id);
    // Without an alarm, the text searched for MACs is "{}", so the result is an empty list.
    expect(await readConflicts(network)).toEqual([]);
    line.mend();
    site.documents.ipRanges = [range];
  });

  test('what a colleague has added meanwhile stays, and is not overwritten', async () => {
    // What the user's form was loaded with. It lacks the colleague's range, and `saveRanges` must
    // not conclude from this that the user has deleted it.
    const before = [range];
    const net = range.startIp.replace(/\d+$/, '');
    const theirRange = { ...range, id: 8, type: 'STATIC', startIp: `${net}200`, endIp: `${net}210`, remark: 'Cameras' };
    site.documents.ipRanges = [range, theirRange];
    const newItem = (first: number): IpRangeItem => ({
      ...(newRange(itemsOf(before, ownPool()), ownPool()) as IpRangeItem),
      startIp: `${net}${first}`,
      endIp: `${net}${first + 9}`,
    });
    const names = () => site.documents.ipRanges.map(({ remark }: IpSegment) => remark);
    // .205 to .214 overlaps .200 to .210, which just the cloud knows. The check therefore has to
    // use the ranges as they are now, and has to come before the first write, as the next line
    // confirms.
    await expect(saveRanges(network, ownPool(), [newItem(205), ...itemsOf(before, ownPool())], before)).rejects.toThrow(
      'Cameras',
    );
    expect(names()).toEqual(['range 7', 'Cameras']);
    // .220 to .229 is free, so both new ranges end up side by side.
    await saveRanges(network, ownPool(), [newItem(220), ...itemsOf(before, ownPool())], before);
    expect(names().sort()).toEqual(['Cameras', 'LAN_1 by hand', 'range 7']);
  });

  test("a colleague's change to a range that the user hasn't edited stays, and counts for the user's ranges", async () => {
    // The form still has range 8 at its old addresses and under its old name, while the cloud has
    // it at .200 to .210.
    const before = [range, { ...range, id: 8, type: 'STATIC' as const, remark: 'Cameras' }];
    const net = range.startIp.replace(/\d+$/, '');
    const changedRange = { ...before[1], startIp: `${net}200`, endIp: `${net}210`, remark: 'Door cameras' };
    site.documents.ipRanges = [range, changedRange];
    const save = (first: number) => {
      const addresses = { startIp: `${net}${first}`, endIp: `${net}${first + 9}` };
      const newItem = { ...(newRange(itemsOf(before, ownPool()), ownPool()) as IpRangeItem), ...addresses };
      return saveRanges(network, ownPool(), [newItem, ...itemsOf(before, ownPool())], before);
    };
    // The fault quotes the new name, so the comparison uses the colleague's version of range 8.
    // Writing the form's unedited copy back would undo that change.
    await expect(save(205)).rejects.toThrow('Door cameras');
    await save(220);
    const savedRange = site.documents.ipRanges.find(({ id }: IpSegment) => id === 8);
    const { startIp, endIp, remark } = changedRange;
    expect(savedRange).toMatchObject({ startIp, endIp, remark });
  });

  test('a second try goes on from what the first one did, though its answer was lost', async () => {
    const before = [range];
    site.documents.ipRanges = before;
    const newItem = { ...(newRange(itemsOf(before, ownPool()), ownPool()) as IpRangeItem), type: 'STATIC' as const };
    const save = () => saveRanges(network, ownPool(), [newItem, ...itemsOf(before, ownPool())], before);
    // The pattern needs a slash after `ip_seg`, so reads of `ip_segs` still get their answers.
    // From these `saveRanges` can learn that the change took effect.
    line.fault = ({ route }) => (/ip_seg\//.test(route) ? 'lost' : undefined);
    await save();
    const savedRange = site.documents.ipRanges.find(({ id }: IpSegment) => id !== range.id);
    // False, as the range saved just before is still there: the limit to bound clients ends only
    // with the last one.
    await expect(deleteRange(network, ownPool(), range.id ?? 0)).resolves.toBe(false);
    line.mend();
    site.documents.ipRanges.push(range);
    // `before` doesn't have the new range, yet the cloud does. Saving must recognise it as the
    // same one: creating it again would leave three ranges or report an overlap with itself.
    await save();
    expect(site.documents.ipRanges.map(({ id }: IpSegment) => id).sort()).toEqual([range.id, savedRange.id].sort());
  });

  test('a new range that the form has sent is recognised later, even without an answer', async () => {
    const before = [range];
    site.documents.ipRanges = before;
    const newItem = { ...(newRange(itemsOf(before, ownPool()), ownPool()) as IpRangeItem), type: 'STATIC' as const };
    // One object for all three saves. It is how a later save can tell a range that this form
    // created from one that a colleague added.
    const earlierSave = {};
    const save = (item: IpRangeItem) =>
      saveRanges(network, ownPool(), [item, ...itemsOf(before, ownPool())], before, earlierSave);
    await save(newItem);
    // Shortens the range to two addresses: a start ending in 2 gives an end ending in 3. Its end
    // now differs from what was sent, so equal addresses can't be what identifies it.
    const endIp = newItem.startIp.replace(/\d+$/, (last) => `${Number(last) + 1}`);
    await save({ ...newItem, endIp });
    const otherRanges = site.documents.ipRanges.filter(({ id }: IpSegment) => id !== range.id);
    // Matching against an array also checks its length, so this fails if the second save has
    // created another range.
    expect(otherRanges).toMatchObject([{ startIp: newItem.startIp, endIp }]);
    // The user removes it from the form, which doesn't know yet that the cloud has it.
    await saveRanges(network, ownPool(), itemsOf(before, ownPool()), before, earlierSave);
    expect(site.documents.ipRanges.map(({ remark }: IpSegment) => remark)).toEqual([range.remark]);
  });

  test('deleting the last range lets all clients in again', async () => {
    site.documents.ipRanges = [range, { ...range, id: 8 }];
    const target = { network, pool: ownPool() };
    await limitToBound(target, true);
    // Range 7 is left, so the limit stays on.
    expect(await deleteRange(network, ownPool(), 8)).toBe(false);
    // Spoils just the reading of the limit. The deletion itself goes through, and the error has to
    // say that only a part was done, as clients without a bound address are still refused.
    line.fault = ({ method, route }) =>
      method === 'GET' && /strict_verification/.test(route) ? { code: 9, msg: 'busy' } : undefined;
    await expect(deleteRange(network, ownPool(), range.id ?? 0)).rejects.toThrow('only in part');
    line.mend();
    // The same range is deleted a second time. That must not fail because it is gone already,
    // since this retry is how the limit gets lifted.
    expect(await deleteRange(network, ownPool(), range.id ?? 0)).toBe(true);
    const gateway = sim.world.devices.find(({ serialNumber }) => serialNumber === range.sn);
    expect(gateway?.documents.refusesUnbound).toBe(false);
  });

  test('one that has another client by now is not bound', async () => {
    site.documents.ipRanges = [range];
    const { data: seenCells } = await getSegAllIpList(network, range);
    // `mayBind` doesn't exclude addresses that are already bound, so this finds some even after
    // the first test has bound them.
    const [cell, otherCell] = seenCells.filter(mayBind) as [(typeof seenCells)[0], (typeof seenCells)[0]];
    const guest = clients.find(({ ip }) => ip === cell.ip) as Client;
    // Moves the client after its address was read. The cell in hand still has its MAC, but the
    // cloud no longer does, and `filterUnchanged` drops the cell for that reason.
    guest.ip = guest.ip.replace(/\d+$/, '48');
    await expect(bindAddresses({ network, pool: ownPool(), range }, [cell])).rejects.toThrow('Another client');
    // One changed address doesn't stop the rest: the call fails only if none is left, and
    // otherwise returns those that it bound.
    expect(await bindAddresses({ network, pool: ownPool(), range }, [cell, otherCell])).toEqual([otherCell]);
  });

  test('one that a colleague has bound to another client stays bound', async () => {
    const target = { network, pool: ownPool(), range };
    const readBoundCells = async () => boundCellsOf((await getSegAllIpList(network, range)).data);
    const [cell, otherCell] = (await getSegAllIpList(network, range)).data.filter(mayBind) as [
      IpAddressCell,
      IpAddressCell,
    ];
    await bindAddresses(target, [cell, otherCell]);
    // Read again after binding, because the cells from before don't have the present `arpBindMac`,
    // which `unbindAddresses` compares with the current one.
    const [seenCell, unchangedCell] = (await readBoundCells()).filter(({ ip }) =>
      [cell.ip, otherCell.ip].includes(ip),
    ) as [IpAddressCell, IpAddressCell];
    // Plays the colleague: the address gets another owner, while `seenCell` still names the old
    // one.
    await bindAddresses(target, [seenCell], '02:00:00:00:00:09');
    await expect(unbindAddresses(target, [seenCell])).rejects.toThrow('bound to another client');
    expect(await unbindAddresses(target, [seenCell, unchangedCell])).toEqual([unchangedCell]);
    const boundIps = (await readBoundCells()).map(({ ip }) => ip);
    expect(boundIps).toContain(seenCell.ip);
    expect(boundIps).not.toContain(unchangedCell.ip);
  });

  test('are named in one request, and again after a failure', async () => {
    const namings = clients.slice(0, 3).map(({ mac, ip }, index) => ({ mac, ip, name: `Desk ${index}` }));
    // Fails one of the three names, which must fail the call as a whole. The next call repeats the
    // same list, including names that may have been stored already.
    line.fault = ({ data }) => (data.alias === 'Desk 2' ? { code: 5, msg: 'busy' } : undefined);
    await expect(nameAddresses(network, namings, true)).rejects.toThrow('busy');
    line.mend();
    await nameAddresses(network, namings, true);
    expect(line.requests.filter(({ route }) => route.includes('upd_ip_remark'))).toHaveLength(1);

    const { ip: freeIp = '' } =
      (await getSegAllIpList(network, range)).data.find(({ status }) => status === 'unUsed') ?? {};
    // No client uses this address, so the naming has no MAC and the name belongs to the address
    // itself.
    await nameAddresses(network, [{ ip: freeIp, name: 'Printer to come' }], true);
    const { data } = await getSegAllIpList(network, { ...range, type: 'STATIC' });
    expect(data.find(({ ip }) => ip === freeIp)?.staList).toEqual([{ clientAlias: 'Printer to come', ip: freeIp }]);
    // Looks for one entry instead of comparing the list, as an address can have several clients.
    expect(data.find(({ ip }) => ip === namings[1]?.ip)?.staList).toContainEqual(
      expect.objectContaining({ clientAlias: 'Desk 1' }),
    );
  });

  test('the kind of a client is only set by users who may change the project', async () => {
    const [client] = clients as [Client];
    await setKinds(network, [{ mac: client.mac, clientType: 'PRINTER' }]);
    const guest = sim.world.accounts.find(({ account }) => account === 'colleague@example.com');
    // Gives the second account read access only. Signing in as that account matters as much as the
    // `isShared` record, since the simulated cloud answers for whoever is signed in.
    site.shares.push({ accountId: guest?.id ?? 0, privilege: 'READ', shareCode: '', since: 0 });
    await signIn(guest?.account);
    const shared: NetworkRecord = { ...network, isShared: true, syncNimboStatus: 'SYNCOK' };
    await expect(setKinds(shared, [{ mac: client.mac, clientType: 'TV' }])).rejects.toThrow('may not');
    expect(client.kind).toBe('PRINTER');
    // Signs in as the first user again, so that a test added below doesn't run with the guest's
    // rights.
    await signIn();
  });
});
