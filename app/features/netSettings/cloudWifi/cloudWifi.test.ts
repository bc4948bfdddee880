/*
 * Runs the cloud Wi-Fi model against a simulated cloud, from choosing a free number and turning a
 * record into a form to adding, changing and deleting it there. The tests share one simulator and
 * one sign-in, made before the first of them. Those that write first look up the network's
 * template, pass it to each call, then compare a fresh read or the simulator's own documents with
 * what was expected. A draft carried from call to call stands for one open form that is saved
 * repeatedly.
 */
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { perpareCommonData } from '#/model/prepare/perpareCommonData';
import { saveGuestPage } from '#/model/settings/guestPage';
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Ssid } from '#/services/device/wireless';
import { useSimulator } from '#/testing/simulator';
import { cloudChangesOf, cloudFaultsOf, cloudFormOf } from './cloudSsidForm';
import {
  addSsid,
  type CloudSsid,
  type CloudSsidDraft,
  changeSsid,
  deleteSsid,
  findController,
  findFreeSlot,
  findTemplate,
  readSsids,
} from './cloudSsids';

const sim = useSimulator();
const line = useFaultyLine(sim);
// Runs even when a test fails halfway, so a fault that it has set does not reach the next test.
afterEach(() => line.mend());

beforeAll(async () => {
  for (const level of ['log', 'debug', 'warn'] as const) jest.spyOn(console, level).mockImplementation(() => {});
  await signIn();
});

const all = Array.from({ length: 16 }, (_, index) => `${index + 1}`);
// The lowest gap wins, whatever the order: with 2, 1 and 4 taken it is 3. An empty entry takes no
// number, and with all 16 taken there is none to give.
test.each([
  [['1', '2', '3', ''], 4],
  [[''], 1],
  [['2', '1', '4'], 3],
  [all, undefined],
])('if the numbers %j are taken, the next is %s', (used, next) => expect(findFreeSlot(used, 16)).toBe(next));

const ssid = {
  ssidName: 'Office',
  encryptionMode: 'wpa2-enterprise',
  fowardType: 'nat',
  relatedRadio: '1,3',
  vlanId: 0,
};

test('only what the user changed is written', () => {
  const form = cloudFormOf(ssid);
  // The form holds other types than the record: `1,3` becomes a list of radios, and VLAN 0 an
  // empty field.
  expect(form).toMatchObject({ isProtected: true, isBridge: false, radios: ['1', '3'], vlanId: '' });
  expect(cloudChangesOf({ ...form, ishidden: true }, ssid)).toEqual({ ishidden: 'true' });
  expect(cloudFaultsOf(form, ssid)).toEqual({});
  // A name of blanks counts as missing, and 5000 is above 4094, the highest VLAN ID. The
  // comparison also fixes the order of the faults.
  expect(Object.keys(cloudFaultsOf({ ...form, ssidName: ' ', radios: [], vlanId: '5000' }, ssid))).toEqual([
    'ssidName',
    'radios',
    'vlanId',
  ]);
  // Each user has his own key.
  const keys: Ssid = { ...ssid, encryptionMode: 'open', ppskEnable: 'true' };
  // The encryption mode is `open` here, so the protection can only come from `ppskEnable`.
  expect(cloudFormOf(keys).isProtected).toBe(true);
  const opened = cloudChangesOf({ ...cloudFormOf(keys), isProtected: false }, keys);
  expect(opened).toMatchObject({ ppskEnable: 'false' });
  // Taken back after a write without an answer.
  expect(cloudChangesOf(cloudFormOf(keys), keys, [opened])).toEqual({ ppskEnable: 'true' });
});

const open = (ssidName: string) => ({ ssidName, encryptionMode: 'open' });
const namesIn = async (...where: Parameters<typeof readSsids>) =>
  (await readSsids(...where)).map(({ ssidName }) => ssidName);

test('further tries change the Wi-Fi that the first one created, whatever its name is by then', async () => {
  const network = networkOf(sim, 'maplestreet001');
  const source = await findTemplate(network);
  const before = await namesIn(network, source);
  const draft: CloudSsidDraft = { earlierTries: [] };
  // Only writes to the template lose their answer. Reads still work, so a try can find out what
  // has become of the one before.
  line.fault = ({ method, route }) =>
    /^(POST|PUT)$/.test(method) && route.includes('/template/') ? 'lost' : undefined;
  // Nothing is caught here, so both calls must succeed although their answers are lost. They share
  // `draft`: the second must rename the first one's Wi-Fi, not add another.
  for (const name of ['Courtyard', 'Garden']) await addSsid(network, source, open(name), draft);
  line.mend();
  await addSsid(network, source, open('Garden'), draft);
  // Three calls, but the list has grown by one entry, under the last name.
  expect(await namesIn(network, source)).toEqual([...before, 'Garden']);
});

test('a name can be used once on each radio', async () => {
  const network = networkOf(sim, 'riverside00001');
  const source = await findTemplate(network);
  const before = await readSsids(network, source);
  // Each call gets a draft of its own, so it counts as a new Wi-Fi and not as another try.
  const add = (ssidName: string, relatedRadio: string) =>
    addSsid(network, source, { ...open(ssidName), relatedRadio }, { earlierTries: [] });
  // Both at once: each gets its own number.
  await Promise.all([add('Ward', '1'), add('Waiting room', '1,2')]);
  // Radio 1 already has a `Ward`, so asking for 1 and 2 fails as a whole, while radio 2 alone is
  // accepted next.
  await expect(add('Ward', '1,2')).rejects.toThrow('has this name');
  await add('Ward', '2');
  const made = (await readSsids(network, source)).slice(before.length);
  expect(made.map(({ ssidName }) => ssidName)).toEqual(['Ward', 'Waiting room', 'Ward']);
  const [ward, room] = made;
  if (!ward || !room) throw new Error('one is missing');
  // The waiting room is on radios 1 and 2, and each of them has a `Ward` by now.
  await expect(changeSsid(network, source, room, { ssidName: 'Ward' })).rejects.toThrow('has this name');
  // Must pass: neither its own entry nor its namesake on radio 2 may count as a clash.
  await changeSsid(network, source, ward, { ishidden: 'true' });
});

test("a Wi-Fi that another user has put in a deleted one's place stays as it is", async () => {
  const network = networkOf(sim, 'harborview0001');
  const source = await findTemplate(network);
  const slot = await addSsid(network, source, open('Terrace'), { earlierTries: [] });
  const terrace = (await readSsids(network, source)).find(({ ssidName }) => ssidName === 'Terrace');
  if (!terrace) throw new Error('it is missing');
  await deleteSsid(network, source, terrace);
  // `Roof` gets the number that `Terrace` had, so from here on `terrace` is an outdated record
  // that points at somebody else's Wi-Fi.
  expect(await addSsid(network, source, open('Roof'), { earlierTries: [] })).toBe(slot);
  const before = await readSsids(network, source);
  await expect(changeSsid(network, source, terrace, { ishidden: 'true' })).rejects.toThrow('deleted');
  const roof = before.find(({ ssidName }) => ssidName === 'Roof') ?? terrace;
  const draft: CloudSsidDraft = { earlierTries: [] };
  // What the form itself has sent is no other user's change.
  for (const ssidName of ['Sky', 'Rooftop']) await changeSsid(network, source, roof, { ssidName }, draft);
  expect(Object.keys(cloudChangesOf(cloudFormOf(roof), roof, draft.earlierTries))).toEqual(['ssidName']);
  // Without the draft, the stored name `Rooftop` differs from the `Roof` in the record, so it
  // counts as a change by another user.
  await expect(changeSsid(network, source, roof, { ssidName: 'Sky' })).rejects.toThrow('Somebody else');
  // With the stored name in the record the same kind of change is accepted. It also puts `Roof`
  // back for the comparison at the end.
  await changeSsid(network, source, { ...roof, ssidName: 'Rooftop' }, { ssidName: 'Roof' });
  // Deleting by the outdated record raises no error, yet must leave `Roof` in place.
  await deleteSsid(network, source, terrace);
  expect(await readSsids(network, source)).toEqual(before);
});

test('guests are blocked from other networks in a new VLAN, too, until their Wi-Fi is deleted', async () => {
  const network = { ...networkOf(sim, 'harborview0001') };
  await perpareCommonData(network, true, false);
  network.mixSceneData = { kumaApOnline: 2 } as NetworkRecord['mixSceneData'];
  const documents = sim.world.networks.find(({ lnid }) => lnid === network.lnid)?.documents ?? {};
  documents.vlanAcl = { rejectLanVlanIds: [20] };
  const source = await findTemplate(network);
  // Reads anew on each call, so the deletion works from the record with VLAN 45 and not from the
  // one before the change.
  const guests = async () => (await readSsids(network, source)).find(({ wlanId }) => Number(wlanId) === 8) as CloudSsid;
  await changeSsid(network, source, await guests(), { vlanId: '45' });
  // The list began with 20. It must now hold 45 in its place, not beside it.
  expect(documents.vlanAcl.rejectLanVlanIds).toEqual([45]);
  await deleteSsid(network, source, await guests());
  expect(documents.vlanAcl.rejectLanVlanIds).toEqual([]);
});

test('the page for guests stays as another user has set it, and a new Wi-Fi has none', async () => {
  const network = { ...networkOf(sim, 'maplestreet001'), tenantName: 'Wire + Air / North' };
  const tenant = sim.world.tenants.find(({ id }) => id === network.tenantId);
  // The simulator's tenant gets the same name as the copied record. Its spaces, plus sign and
  // slash must survive the way into a request.
  if (tenant) tenant.name = network.tenantName;
  const documents = sim.world.networks.find(({ lnid }) => lnid === network.lnid)?.documents ?? {};
  const theirs = { seamless: 1, portalId: 'colleague', zoneId: 'z9' };
  documents.portal = { 2: theirs };
  await saveGuestPage(network, 2, 'Garden', false);
  expect(documents.portal[2]).toEqual({ ...theirs, ssid: 'Garden' });
  await saveGuestPage(network, 2, 'Roof', true);
  expect(documents.portal[2]).toEqual({ ssid: 'Roof', seamless: 2, portalId: '', zoneId: '' });
});

test('of several controllers, one that is online is used', async () => {
  const network = networkOf(sim, 'harborview0001');
  const [off, on] = sim.world.devices.filter(({ networkId }) => networkId === network.lnid).slice(-2);
  // The offline controller comes before the online one, so simply taking the first of the two
  // would fail.
  for (const device of [off, on])
    Object.assign(device ?? {}, { productType: 'AC', status: device === on ? 'ON' : 'OFF' });
  expect(await findController(network)).toEqual({ controller: on?.serialNumber });
});
