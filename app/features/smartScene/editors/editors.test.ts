/*
 * Runs the real reads and writes for wired networks, television and scene names against a
 * simulated site, and then looks at the simulated devices as well as at what the cloud reports.
 * Most cases follow one pattern: read the ports as a form would, change something behind its back
 * or make requests fail, save, and check that just the user's own changes have arrived. The
 * simulated world is shared by all the tests, so they remove the networks they create, and a test
 * that fails early can disturb later ones.
 */
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { type SentRequest, useFaultyLine, withShortTimeouts } from '#/model/faultyLine.fixture';
import { perpareCommonData } from '#/model/prepare/perpareCommonData';
import { IPTV_MARK } from '#/model/scene/config/SceneChange';
import { portMarkOf, portsOf, withPorts } from '#/model/scene/config/SceneSwitch';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { getSmartSceneIptvInfo } from '#/model/scene/smart/getSmartSceneIptvInfo';
import { hasProgramsOf } from '#/model/scene/smart/initSmartScene';
import { deleteSmartSceneIptv } from '#/model/scene/smart/iptvWrites';
import { setSmartSceneLineNet } from '#/model/scene/smart/spare';
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { useSimulator } from '#/testing/simulator';
import { switchSettingsOf } from '../../../../simulator/site/switches';
import type { Device, Network } from '../../../../simulator/world';
import { newBusiness } from '../area/openBusiness';
import { inUse, readPlan } from '../area/readPlan';
import { removeWifi, saveWifi } from '../area/saveWifi';
import { type PortSituation, readMemberPorts } from './readPorts';
import { readTvPorts, saveTv } from './saveTv';
import { type Draft, removeWired, saveWired as save } from './saveWired';
import { saveAlias } from './sceneAlias';
import { withUnlisted } from './unlisted';

const sim = useSimulator({ speed: 50 });
/**
 * Sits between the app and the simulator. It records requests, and `line.fault` can answer one in
 * place of the simulator.
 */
const line = useFaultyLine(sim);
/**
 * Shortens the waiting, which matters most where a write is made to fail. Taking the parameters
 * from `save` keeps the wrapper in step with the real function.
 */
const saveWired = (...args: Parameters<typeof save>) => withShortTimeouts(() => save(...args));

beforeAll(async () => {
  for (const name of ['log', 'debug'] as const) jest.spyOn(console, name).mockImplementation(() => {});
  await signIn();
});
// A fault left behind by a test that failed midway would otherwise break the next one, too.
beforeEach(() => line.mend());

/**
 * The reads and writes below rely on this common data, so each test fetches its network through
 * here or, for a scene's name, does without.
 */
const prepared = async (lnid: string): Promise<NetworkRecord> => {
  const network = networkOf(sim, lnid);
  await perpareCommonData(network, true, false);
  return network;
};
/**
 * Returns the simulated device itself, not a copy, so tests can change its ports as somebody at
 * the device would.
 */
const deviceOf = (lnid: string, type: string) =>
  sim.world.devices.find(({ networkId, productType }) => networkId === lnid && productType === type) as Device;
/**
 * Refuses writes only. Reads still get through, so the code under test can look at the real state
 * while its changes fail. `undefined` lets a request pass.
 */
const busy = (part: string) => (request: SentRequest) =>
  request.method !== 'GET' && request.route.includes(part) ? { code: 9, msg: 'busy' } : undefined;

/** Returns the ports after the user has chosen these ports of the first switch. */
const pressed = (before: PortSituation, item: SceneBusinessItem, chosen: number[]): PortSituation => ({
  ...before,
  loqDevList: before.loqDevList.map((device) =>
    withPorts(device, (port) => ({ ...port, portSelectStatus: chosen.includes(port.port) ? portMarkOf(item) : -1 })),
  ),
});

describe('a wired network', () => {
  const OFFICE = 'maplestreet001';
  // Reads the simulated switch directly. What the cloud believes about the port can be older.
  const vlanAt = (port: number) => deviceOf(OFFICE, 'LOQ').ports[port]?.vlan;
  // Both Wi-Fis and wired networks, as either can occupy a VLAN or a port.
  const all = async (network: NetworkRecord) => {
    const { wirelessList, lineNetList } = await readPlan(network);
    return inUse([...wirelessList, ...lineNetList]);
  };
  // Does what opening the form for a new network does: suggests a business from the present plan,
  // and reads the ports. `free` has the ports that lead to no other network device and are still
  // in VLAN 1, so taking them cuts nothing off.
  const begin = async (workName: string) => {
    const network = await prepared(OFFICE);
    const initState = { ...newBusiness(network, await readPlan(network), 'lineNet'), workName };
    const before = await readMemberPorts(network, await all(network));
    const free = portsOf(before.loqDevList[0] ?? { serialNumber: '' })
      .filter(({ hasLinkTolvarDev, uplink, vlan }) => !hasLinkTolvarDev && !uplink && Number(vlan) === 1)
      .map(({ port }) => port);
    return { network, initState, before, free };
  };
  // Reads the plan anew, so it gives the network as it is stored now. The cast hides that it is
  // `undefined` if no network has the name.
  const current = async (network: NetworkRecord, workName: string) =>
    (await all(network)).find((business) => business.workName === workName) as SceneBusinessItem;

  test('is finished by a second try, keeps a colleague’s ports, and can be deleted', async () => {
    const { network, initState, before, free } = await begin('Tills');
    // The zeros only satisfy the type checker. The tests count on at least three free ports.
    const [first = 0, second = 0, third = 0] = free;
    const form = { network, isEdit: false, initState };
    // Both tries get the same draft, as they do in the form. That is how the second one can
    // continue after the first.
    const draft: Draft = {};
    const ports = { before, after: pressed(before, initState, [first, second]) };
    // Refuses the change of the switch's ports, so the first try stops partway.
    line.fault = busy('swvlanport');
    await expect(saveWired(form, initState, ports, [], draft)).rejects.toThrow('busy');
    line.mend();
    await saveWired(form, initState, ports, [], draft);
    const vlan = Number(initState.vlan);
    // The third port wasn't chosen, so it must still be in VLAN 1.
    expect([first, second, third].map(vlanAt)).toEqual([vlan, vlan, 1]);

    const item = await current(network, 'Tills');
    const openedPorts = await readMemberPorts(network, await all(network));
    // A colleague puts the third port into the network after this user's form has read the ports.
    // The user's marks therefore don't include it.
    Object.assign(deviceOf(OFFICE, 'LOQ').ports[third] ?? {}, { vlan });
    // Drops the cloud's stored ports, so that the next read sees the colleague's change. Where a
    // test skips this, the cloud still has the old ports.
    deviceOf(OFFICE, 'LOQ').documents.cloudPorts = undefined;
    const edit = { network, isEdit: true, initState: item };
    const moved = { ...item, vlan: '55', ipRange: { ...item.ipRange, ipaddr: '192.168.55.2' } };
    // The user keeps the first port, gives up the second and moves to VLAN 55. The colleague's
    // port isn't in either of his two lists, so it counts as unchanged and must move along to 55
    // instead of being released.
    await saveWired(edit, moved, { before: openedPorts, after: pressed(openedPorts, item, [first]) }, [], {});
    expect([first, second, third].map(vlanAt)).toEqual([55, 1, 55]);
    // A move has to clear away the VLAN it came from.
    expect((await readPlan(network)).vlans.map(({ vlanId }) => vlanId)).not.toContain(vlan);

    // Deleting releases the colleague's port as well, since it would otherwise stay in a VLAN that
    // no longer exists.
    await removeWired({ network, initState: await current(network, 'Tills') });
    expect([first, second, third].map(vlanAt)).toEqual([1, 1, 1]);
    // A form that is still open on the deleted network mustn't bring it back. The error names the
    // network, and VLAN 55 isn't created on the way.
    await expect(saveWired(edit, moved, ports, [], {})).rejects.toThrow('Tills');
    expect((await readPlan(network)).vlans.map(({ vlanId }) => vlanId)).not.toContain(55);
  });

  test('has the user’s ports and a colleague’s, also after a second try', async () => {
    const { network, initState, before, free } = await begin('Lifts');
    const [first = 0, second = 0, third = 0] = free;
    const created = { before, after: pressed(before, initState, [first]) };
    await saveWired({ network, isEdit: false, initState }, initState, created, [], {});
    const item = await current(network, 'Lifts');
    const edit = { network, isEdit: true, initState: item };
    const openedPorts = await readMemberPorts(network, await all(network));
    const ports = { before: openedPorts, after: pressed(openedPorts, item, [first, second]) };
    // The colleague's port again, this time with a user who adds the second port at the same time.
    // Both have to be in the network at the end.
    Object.assign(deviceOf(OFFICE, 'LOQ').ports[third] ?? {}, { vlan: Number(item.vlan) });
    deviceOf(OFFICE, 'LOQ').documents.cloudPorts = undefined;

    // The port that the user is about to add has gone to VLAN 30 since he opened the form. The
    // save must refuse it rather than take it from there.
    Object.assign(deviceOf(OFFICE, 'LOQ').ports[second] ?? {}, { vlan: 30 });
    await expect(saveWired(edit, item, ports, [], {})).rejects.toThrow('VLAN 30');
    // Puts the port back, so that the next steps fail only for their own reasons.
    Object.assign(deviceOf(OFFICE, 'LOQ').ports[second] ?? {}, { vlan: 1 });
    deviceOf(OFFICE, 'LOQ').documents.cloudPorts = undefined;

    // Two VLANs can't have the same addresses. If the new one is refused, the old one and its ports stay as they are.
    line.fault = ({ method, route, data }) =>
      method === 'POST' && route.includes('vlandhcpconf') && data.vlanId === 57 ? { code: 9, msg: 'busy' } : undefined;
    // The same object twice means that the user hasn't touched any port.
    const unmoved = { before: openedPorts, after: openedPorts };
    // Just the VLAN's number changes and the addresses stay, so the old VLAN and VLAN 57 compete
    // for them.
    await expect(saveWired(edit, { ...item, vlan: '57' }, unmoved, [], {})).rejects.toThrow('busy');
    expect([first, third].map(vlanAt)).toEqual([Number(item.vlan), Number(item.vlan)]);

    const draft: Draft = {};
    // This try gets as far as VLAN 56 and fails at the ports. The next one has the same draft but
    // the original VLAN, as if the user had thought better of it.
    const moved = { ...item, vlan: '56', ipRange: { ...item.ipRange, ipaddr: '192.168.56.2' } };
    line.fault = busy('swvlanport');
    await expect(saveWired(edit, moved, ports, [], draft)).rejects.toThrow('busy');
    line.mend();
    await saveWired(edit, item, ports, [], draft);
    const vlan = Number(item.vlan);
    // The second try has to do more than save: it also takes back VLAN 56, of which only the draft
    // knows.
    expect([first, second, third].map(vlanAt)).toEqual([vlan, vlan, vlan]);
    expect((await readPlan(network)).vlans.map(({ vlanId }) => vlanId)).not.toContain(56);
    await removeWired({ network, initState: await current(network, 'Lifts') });
  });

  test('leaves ports alone that were changed at the switch itself, which the cloud notices late', async () => {
    const { network, initState, before, free } = await begin('Kiosks');
    const [first = 0, second = 0, third = 0] = free;
    const created = { before, after: pressed(before, initState, [first, second]) };
    await saveWired({ network, isEdit: false, initState }, initState, created, [], {});
    const item = await current(network, 'Kiosks');
    const edit = { network, isEdit: true, initState: item };
    const vlan = Number(item.vlan);
    const openedPorts = await readMemberPorts(network, await all(network));
    // Changes the switch but leaves the cloud's stored ports alone, so the two disagree. That is
    // the difference from the tests above.
    const setAtSwitch = (port: number, newVlan: number) =>
      Object.assign(deviceOf(OFFICE, 'LOQ').ports[port] ?? {}, { vlan: newVlan, tagged: [] });

    // The port has left the network at the switch, while the form and the cloud still show it as a
    // member. Saving just a new name mustn't pull it back in.
    setAtSwitch(first, 1);
    const renamed = { ...item, workName: 'Screens' };
    await saveWired(edit, renamed, { before: openedPorts, after: openedPorts }, [], {});
    expect([first, second].map(vlanAt)).toEqual([1, vlan]);

    // The next edit has to start from the new name, because a save is refused if the stored
    // network is no longer the one that was opened.
    const editRenamed = { ...edit, initState: renamed };
    const withThird = { before: openedPorts, after: pressed(openedPorts, item, [first, second, third]) };
    // The cloud still has the third port as free, so the refusal shows that the switch itself is
    // asked before a port is taken.
    setAtSwitch(third, 30);
    await expect(saveWired(editRenamed, renamed, withThird, [], {})).rejects.toThrow('VLAN 30');
    setAtSwitch(third, 1);
    const moved = { ...renamed, vlan: '58', ipRange: { ...item.ipRange, ipaddr: '192.168.58.2' } };
    await saveWired(editRenamed, moved, withThird, [], {});
    // The first port is still marked in the form but stays in VLAN 1, as the user hasn't changed
    // its mark. The second moves with the network, and the third is new.
    expect([first, second, third].map(vlanAt)).toEqual([1, 58, 58]);
    // The power supply of the ports isn't waited for.
    expect(line.requests.filter(({ route }) => route.includes('poe'))).toEqual([]);
    await removeWired({ network, initState: await current(network, 'Screens') });
  });

  test('also has a port that was prepared at the switch, and the switches carry its VLAN', async () => {
    const { network, initState, free } = await begin('Doors');
    const [chosen = 0] = free;
    const vlan = Number(initState.vlan);
    const office = deviceOf(OFFICE, 'LOQ');
    // Here the port has the VLAN before the form reads the ports, so choosing it changes nothing
    // on the port. The links between the devices must still be set up to carry the VLAN.
    Object.assign(office.ports[chosen] ?? {}, { vlan, tagged: [] });
    office.documents.cloudPorts = undefined;
    const before = await readMemberPorts(network, await all(network));
    const ports = { before, after: pressed(before, initState, [chosen]) };
    await saveWired({ network, isEdit: false, initState }, initState, ports, [], {});
    expect(vlanAt(chosen)).toBe(vlan);
    const links = portsOf(before.loqDevList[0] ?? { serialNumber: '' }).filter(
      ({ hasLinkTolvarDev }) => hasLinkTolvarDev,
    );
    // Keeps the next check from passing for want of links. That one lists the links that don't
    // have the VLAN among their tagged ones, and expects none.
    expect(links.length).toBeGreaterThan(1);
    expect(links.filter(({ port }) => !office.ports[port]?.tagged.includes(vlan))).toEqual([]);
    await removeWired({ network, initState: await current(network, 'Doors') });
  });

  test('is refused in the VLAN of another one, and deleted only while it is the same', async () => {
    const { network, initState, before, free } = await begin('Cameras');
    const ports = { before, after: pressed(before, initState, free.slice(0, 1)) };
    await saveWired({ network, isEdit: false, initState }, initState, ports, [], {});
    const next = await begin('Doors');
    // Takes over both the VLAN and the addresses of "Cameras", so only the shared VLAN is wrong
    // with it, not an overlap between different VLANs.
    const takenItem = { ...next.initState, vlan: initState.vlan, ipRange: initState.ipRange };
    const form = { network, isEdit: false, initState: next.initState };
    await expect(saveWired(form, takenItem, ports, [], {})).rejects.toThrow('VLAN');
    const ownBusiness = await current(network, 'Cameras');
    // The form was opened when the network had another name. Deletion must refuse then, and name
    // the network as it is stored now.
    await expect(removeWired({ network, initState: { ...ownBusiness, workName: 'Before' } })).rejects.toThrow(
      'Cameras',
    );

    // A colleague has added a Wi-Fi to the VLAN.
    const ssids = sim.world.lans.find(({ id }) => id === 'office')?.documents.wireless.ssidList ?? [];
    ssids.push({ ...ssids[0], ssidName: 'Terrace', wlanId: '7', vlanId: ownBusiness.vlan });
    await expect(removeWired({ network, initState: ownBusiness })).rejects.toThrow('Terrace');
    ssids.pop();
    await removeWired({ network, initState: ownBusiness });
    expect((await readPlan(network)).vlans.map(({ vlanId }) => `${vlanId}`)).not.toContain(ownBusiness.vlan);
  });

  // The Wi-Fi is made from the same suggestion as the wired network, so both have the same VLAN,
  // but with different addresses. If the later save took the VLAN, it would overwrite the
  // addresses, which is why they are checked at the end.
  test('doesn’t take a VLAN that a colleague has set up meanwhile', async () => {
    const { network, initState, before, free } = await begin('Tills');
    const ipRange = { ...initState.ipRange, ipaddr: '10.7.7.2' };
    const wireCfg = { ssidName: 'Staff', ssidPassword: 'Staff-2026' };
    const wifi = { ...initState, workType: 'wireless' as const, workName: 'Staff', wireCfg, ipRange };
    await withShortTimeouts(() => saveWifi({ network, isEdit: false, initState: wifi }, wifi, {}, {}));
    const ports = { before, after: pressed(before, initState, free.slice(0, 1)) };
    await expect(saveWired({ network, isEdit: false, initState }, initState, ports, [], {})).rejects.toThrow('Staff');
    const staff = (await all(network)).find((business) => business.wireCfg.ssidName === 'Staff') as SceneBusinessItem;
    expect(staff.ipRange.ipaddr).toBe('10.7.7.2');
    await removeWifi({ network, initState: staff });
  });

  test("avoids unlisted VLANs: television's, and the first of two with the same name", async () => {
    const { network, initState, before, free } = await begin('Desks');
    const [first = 0, second = 0, third = 0] = free;
    // Saves a new network with a single port. Each call has a draft of its own, so none continues
    // another.
    const save = (item: SceneBusinessItem, port: number) => {
      const ports = { before, after: pressed(before, item, [port]) };
      return saveWired({ network, isEdit: false, initState: item }, item, ports, [], {});
    };
    await save(initState, first);
    const ipRange = { ...initState.ipRange, ipaddr: '192.168.66.1' };
    const namesake = { ...initState, vlan: '66', ipRange };
    // `saveWired` refuses a second network of the same name, so the double has to be made in
    // another way.
    await expect(save(namesake, second)).rejects.toThrow('name');
    // Writes directly, without the checks of `saveWired`. From then on the plan lists just the
    // network in VLAN 66, and the first one has dropped out though its VLAN and port are still in
    // use.
    await setSmartSceneLineNet(network, namesake, undefined, pressed(before, namesake, [second]));
    expect((await all(network)).filter(({ workName }) => workName === 'Desks')).toMatchObject([{ vlan: '66' }]);

    const { vlans } = await readPlan(network);
    // Finds the dropped network again by comparing the VLANs with the listed businesses.
    const every = withUnlisted(vlans, await all(network));
    const hidden = every.find(({ vlan }) => vlan === initState.vlan) as SceneBusinessItem;
    const { loqDevList } = await readMemberPorts(network, every);
    const marks = portsOf(loqDevList[0] ?? { serialNumber: '' });
    // With the extended list, the first port shows the hidden network's mark and not that of a
    // free port.
    expect(marks.find(({ port }) => port === first)?.portSelectStatus).toBe(portMarkOf(hidden));

    const other = (await begin('Doors')).initState;
    const range = { ...other.ipRange, ipaddr: '192.168.77.1' };
    // Other addresses are used on purpose: the refusal has to come from the VLAN number alone.
    await expect(save({ ...other, vlan: initState.vlan, ipRange: range }, third)).rejects.toThrow('VLAN');
    await expect(save({ ...other, workName: 'IPTV' }, third)).rejects.toThrow('IPTV');
    // The hidden one is passed as found above, since `current` would find only its namesake in
    // VLAN 66.
    await removeWired({ network, initState: hidden });
    await removeWired({ network, initState: await current(network, 'Desks') });
    expect([first, second, third].map(vlanAt)).toEqual([1, 1, 1]);
  });

  test('takes LAN ports of a gateway without switches', async () => {
    const network = await prepared('cedarlane00001');
    const initState = { ...newBusiness(network, await readPlan(network), 'lineNet'), workName: 'Garage' };
    const before = await readMemberPorts(network, await all(network));
    expect(before.loqDevList).toEqual([]);
    // `with` returns a changed copy, so `before` still shows the ports as they were read. Position
    // 2 stands for one LAN port of the gateway.
    const vuPortSelected = before.vuPortSelected.with(2, portMarkOf(initState));
    const form = { network, isEdit: false, initState };
    await saveWired(form, initState, { before, after: { ...before, vuPortSelected } }, [], {});
    const item = await current(network, 'Garage');
    expect(item.devSelected[0]?.vuPorts?.[2]).toBe(1);
    const openedPorts = await readMemberPorts(network, await all(network));
    expect(openedPorts.vuPortSelected[2]).toBe(portMarkOf(item));

    // A refused removal takes none of its ports.
    const draft: Draft = {};
    line.fault = busy('vlandhcpconf');
    // Deletion and the save that follows share the draft, as they do on the page. The save must
    // work normally after the refused deletion.
    await expect(removeWired({ network, initState: item }, draft)).rejects.toThrow('busy');
    line.mend();
    // Frees position 2 and takes position 1 in one save. The result has a single 1, at position 1:
    // [0, 1, 0, 0].
    const other = { ...openedPorts, vuPortSelected: openedPorts.vuPortSelected.with(2, -1).with(1, portMarkOf(item)) };
    await saveWired({ network, isEdit: true, initState: item }, item, { before: openedPorts, after: other }, [], draft);
    const moved = await current(network, 'Garage');
    expect(moved.devSelected[0]?.vuPorts).toEqual([0, 1, 0, 0]);
    await removeWired({ network, initState: moved });
  });
});

test("television takes one port of the gateway, and keeps a colleague's access point", async () => {
  const lnid = 'maplestreet001';
  const network = await prepared(lnid);
  const between = deviceOf(lnid, 'LOQ');
  switchSettingsOf(between).vlanMode = 'MANAGE';
  const points = sim.world.devices
    .filter(({ networkId, productType }) => networkId === lnid && productType === 'KIV')
    .map(({ serialNumber }) => serialNumber);
  // Reads the settings and ports, lets `meanwhile` run, and only then saves. So whatever
  // `meanwhile` does is a change that the user's form doesn't know of.
  const save = async (places: number[], kivSelected: string[], meanwhile = async () => {}, change = {}) => {
    const initialData = await getSmartSceneIptvInfo(network);
    const before = await readTvPorts(network, initialData);
    await meanwhile();
    // Sets every position anew: 2 in `places` marks the third port, and the others get -1, which
    // means not chosen.
    const vuPortSelected = before.vuPortSelected.map((_, position) => (places.includes(position) ? IPTV_MARK : -1));
    const item = { ...initialData, isOpen: true, kivSelected, ...change };
    await saveTv({ network, initialData }, item, { before, after: { ...before, vuPortSelected } }, {});
    return getSmartSceneIptvInfo(network);
  };
  const [first = '', second = '', third = ''] = points;
  expect(await save([2], [first])).toMatchObject({ isOpen: true, kivSelected: [first] });
  // The user swaps the first access point for the second, while a colleague adds the third.
  // Merged, that leaves the second and third. Ports aren't merged like this: the colleague takes
  // position 2 and the user position 1, and only the later choice remains.
  const after = await save([1], [second], async () => void (await save([2], [first, third])));
  expect(after.kivSelected.toSorted()).toEqual([second, third].toSorted());
  expect(after.devSelected[0]?.vuPorts).toEqual([0, 1, 0, 0]);
  // The switch in between passes the VLAN on.
  const uplink = between.ports.find(({ linkedTo }) => linkedTo === between.parentSn);
  expect(uplink?.tagged).toContain(Number(after.vlan));

  // After a half-made change, the user has read so, and the next change removes the rest. Other VLANs stay.
  const { documents } = sim.world.networks.find((otherNetwork) => otherNetwork.lnid === lnid) as Network;
  // An entry in a VLAN that has nothing to do with television. It has to survive each of the
  // clean-ups below.
  const others = { applySn: 'OTHERS', vlanId: 30 };
  documents.apLanVlans.push(others);
  line.fault = busy('vu/portvlan');
  // The access points are written before the gateway's port is refused, so part of the change in
  // VLAN 246 is left behind. The error has to say so.
  await expect(save([2], [second], undefined, { vlan: '246' })).rejects.toThrow(/only in part.*busy/);
  line.mend();
  const again = await save([2], [first]);
  // The exact list shows that nothing of VLAN 246 is left, although this save began with an empty
  // draft and couldn't know of it from there.
  expect(documents.apLanVlans).toEqual([
    others,
    expect.objectContaining({ applySn: first, vlanId: Number(again.vlan) }),
  ]);

  // Adds an entry that the saved settings don't mention, so that deletion has a leftover to find.
  documents.apLanVlans.push({ applySn: second, vlanId: 245 });
  line.fault = busy('vlandhcpconf');
  // Unlike `saveTv`, this reports a failure in its result instead of throwing. The second call
  // finishes what the first one left.
  expect(await deleteSmartSceneIptv(network, again)).toMatchObject({
    msg: expect.stringMatching(/only in part.*busy/),
  });
  line.mend();
  await deleteSmartSceneIptv(network, again);
  expect(documents.apLanVlans).toEqual([others]);
});

test('television behind a command-line router uses ports of switches', async () => {
  const network = await prepared('maplestreet001');
  const [gateway] = network.gwLayerDevices ?? [];
  // Changes the type of the gateway in the app's own record, which makes the code treat the
  // network as one behind a command-line router. This stays so for the tests that follow.
  Object.assign(gateway ?? {}, { productType: 'GATEWAY' });
  const initialData = await getSmartSceneIptvInfo(network);
  const before = await readTvPorts(network, initialData);
  // Any port will do that leads to no other network device.
  const free = portsOf(before.loqDevList[0] ?? { serialNumber: '' }).find(
    ({ hasLinkTolvarDev, uplink }) => !hasLinkTolvarDev && !uplink,
  );
  const loqDevList = before.loqDevList.map((device) =>
    withPorts(device, (port) => ({
      ...port,
      portSelectStatus: port.port === free?.port ? portMarkOf(initialData) : -1,
    })),
  );
  await saveTv(
    { network, initialData },
    { ...initialData, isOpen: true },
    { before, after: { ...before, loqDevList } },
    {},
  );
  const savedTv = await getSmartSceneIptvInfo(network);
  const { devSelected, vlan } = savedTv;
  // The saved device is the switch, without any `vuPorts`, since the gateway has no part in it
  // here.
  expect(devSelected).toEqual([{ serialNumber: before.loqDevList[0]?.serialNumber }]);
  const carrying = deviceOf('maplestreet001', 'LOQ').ports.flatMap((port, position) =>
    `${port.vlan}` === vlan ? [position] : [],
  );
  // Compares against all the ports of the switch, so a port that got the VLAN by mistake would
  // show up, too.
  expect(carrying).toEqual([free?.port]);

  // Changed at the switch itself, which the cloud notices late.
  const port = deviceOf('maplestreet001', 'LOQ').ports[free?.port ?? -1];
  const openedPorts = await readTvPorts(network, savedTv);
  // Takes the port out of television at the switch only, after the form has read it. Since both
  // port lists passed to the save are the same, it mustn't be put back.
  Object.assign(port ?? {}, { vlan: 1, tagged: [] });
  await saveTv({ network, initialData: savedTv }, savedTv, { before: openedPorts, after: openedPorts }, {});
  expect(port?.vlan).toBe(1);
});

test('after a scene is renamed, the network’s programmes are read again', async () => {
  const network = networkOf(sim, 'harborview0001');
  const { lnid } = network;
  // Gives the network a programme in the store, so that the `false` at the end can only come from
  // the renaming.
  store.dispatch(appActions.setSmartSceneArray([{ key: 'base', scene: 'HOTEL', lnid, fromNimbo: true }]));
  expect(hasProgramsOf(network, true)).toBe(true);
  await saveAlias(network, 'Harbour');
  // The store has the new name and scene at once, so open pages show them without another read.
  // Even so, the programmes count as not loaded, because they depend on the scene.
  expect(store.getState().internet.smartSceneArray).toMatchObject([{ alias: 'Harbour', scene: 'COMMON' }]);
  expect(hasProgramsOf(network, true)).toBe(false);
});
