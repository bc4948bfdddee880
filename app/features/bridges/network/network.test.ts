import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import type { SentRequest } from '#/model/faultyLine.fixture';
import { askDevicePassword } from '#/model/onSite/askDevicePassword';
import { networkOf } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import type { Device } from '../../../../simulator/world';
import type { BridgeTarget } from '../access/BridgeAccess';
import { atBridge } from '../access/bridgeSession';
import { isWrite, moduleOf, PASSWORD, stored, useBridgeWorld } from '../access/bridges.fixture';
import { openBridges } from '../access/openBridges';
import { changePassword } from '../device/changePassword';
import { initCountryCode } from '../device/countries';
import { capacityText } from './cameraCapacity';
import { saveCountry } from './countryOfBridges';
import { createNetAndConfig, doDeleteNetwork, Unfinished } from './createNetAndConfig';
import { examineBridge } from './examineBridge';
import { findLostBridges, loadBridges, OtherBridge } from './loadBridges';
import { mergeBridges } from './mergeBridges';
import { readPair } from './pairOf';
import { changeWorkModel, channelOptimize } from './tuneLink';

jest.mock('#/model/onSite/askDevicePassword', () => ({ askDevicePassword: jest.fn() }));
jest.mock('#/core/helpers/time', () => ({
  ...jest.requireActual('#/core/helpers/time'),
  // The phone waits no longer than the simulated world does.
  commonDelay: (ms: number) => new Promise((resolve) => setTimeout(resolve, ms / 20)),
}));

const { sim, line, named, join, loseAnswer } = useBridgeWorld();
const of = (end: string) => sim.world.devices.find(({ mac }) => mac.endsWith(end)) as Device;

const at = async (ssid: string, lnid: string, password = PASSWORD) => {
  join(ssid);
  const network: NetworkRecord = { ...networkOf(sim, lnid), kestroPassword: PASSWORD, triedPassword: password };
  await networkStore.upsertNetwork(network);
  const target = (await openBridges(network, false)) as BridgeTarget;
  return { target, ask: <T>(work: (weburl: string, sid: string) => Promise<T>) => atBridge(target, work) };
};

beforeEach(() => void jest.mocked(askDevicePassword).mockReset());

/** The bridge that a write is for. */
const toldIn = ({ data }: SentRequest) => (data.params as { data: { sn: string[] } }).data.sn[0];

const found = async () => {
  const examined = await examineBridge(join('@Tolvar-b4A21'));
  if (examined.kind !== 'new') throw new Error(examined.kind);
  return examined.found;
};

test('if the search for new bridges fails, the error says what may help', async () => {
  const refuse = (module: string, answer: { code: number; error?: string; data?: object }) => {
    line.fault = (request) => (moduleOf(request) === module ? answer : undefined);
  };
  refuse('networkId', { code: 1, error: 'busy' });
  await expect(found()).rejects.toThrow('does not tell its project');
  refuse('wds_list_lite', { code: 1, error: 'busy' });
  await expect(found()).rejects.toThrow('has failed. busy');
  refuse('wds_list_lite', { code: 0, data: {} });
  await expect(found()).rejects.toThrow('linked to each other');
});

test('if one of the new bridges refuses, all stay as they were', async () => {
  const [near, far] = [of('4A:21'), of('4A:22')];
  const target = await found();
  const passwords = () => [near, far].map(({ networkId, password }) => [networkId, password]);
  // The last one refuses its password.
  line.fault = (request) =>
    isWrite(request, 'acConfig.set', 'kestro_password') && toldIn(request) === near.serialNumber
      ? { code: 1, error: 'busy' }
      : undefined;
  await expect(createNetAndConfig(target, 'New link', PASSWORD)).rejects.toThrow();
  expect(passwords()).toEqual([
    ['0', 'pelvo'],
    ['0', 'pelvo'],
  ]);
  expect(stored(target.network.lnid)).toBeUndefined();

  // One of them goes offline meanwhile: the other is released again.
  line.fault = () => {
    if (near.networkId !== '0') far.status = 'OFF';
    return undefined;
  };
  await expect(createNetAndConfig(await found(), 'New link', PASSWORD)).rejects.toThrow();
  expect(near).toMatchObject({ networkId: '0', password: 'pelvo' });
  far.status = 'ON';
});

test('if a bridge refuses even to be released, the user reads why, and how he can go on', async () => {
  const target = await found();
  line.fault = (request) =>
    isWrite(request, 'acConfig.set', 'kestro_password') ? { code: 1, error: 'The flash is worn out' } : undefined;
  const failure = await createNetAndConfig(target, 'New link', PASSWORD).catch((error) => error);
  expect(failure).toBeInstanceOf(Unfinished);
  expect(failure.message).toMatch(/^The flash is worn out\nThe project isn't finished/);
});

test('bridges that a colleague has taken since they were found stay his', async () => {
  const target = await found();
  const pair = [of('4A:21'), of('4A:22')];
  // He begins at the same bridge, so the ids of both projects begin alike.
  const his = { networkId: target.network.lnid.replace(/-.*/, '-colleague'), networkName: 'His' };
  const get = (project: Partial<Device>) => void pair.map((device) => Object.assign(device, project));
  const comeTooLate = async () => {
    await expect(createNetAndConfig(target, 'New link', PASSWORD)).rejects.toThrow('PYK50 4A22');
    expect(pair).toMatchObject(pair.map(() => ({ ...his, password: 'pelvo' })));
    get({ networkId: '0', networkName: 'default' });
  };
  get(his);
  await comeTooLate();
  // Or he takes them during the creation.
  let told = 0;
  line.fault = (request) =>
    isWrite(request, 'devSta.set', 'networkId') && ++told === 2 ? async () => get(his) : undefined;
  await comeTooLate();
});

test('a project that another phone has only begun can be taken back', async () => {
  const [near, far] = [of('4A:21'), of('4A:22')];
  for (const device of [near, far]) Object.assign(device, { networkId: 'begun0001', networkName: 'North' });
  far.password = PASSWORD;
  const target = await found();
  expect(target).toMatchObject({ network: { lnid: 'begun0001' }, begun: { networkName: 'North' } });
  expect(stored('begun0001')).toBeUndefined();
  // The other user finishes it, while this one is still typing a name.
  for (const device of [near, far]) device.password = PASSWORD;
  near.sessions.clear();
  jest.mocked(askDevicePassword).mockResolvedValue(PASSWORD);
  await expect(createNetAndConfig(target, 'Ours', 'Seaside-2027')).rejects.toThrow('PYK50 4A21');
  await expect(doDeleteNetwork(target)).rejects.toThrow('PYK50 4A21');
  expect([near, far]).toMatchObject([near, far].map(() => ({ networkName: 'North', password: PASSWORD })));

  for (const device of [near, far]) device.password = 'pelvo';
  await doDeleteNetwork(await found());
  expect([near, far]).toMatchObject([near, far].map(() => ({ networkId: '0', password: 'pelvo' })));
});

test('a project that broke off can be taken back at either of its bridges', async () => {
  const [near, far] = [of('4A:21'), of('4A:22')];
  const { network, ...place } = await found();
  let isGone = false;
  line.fault = (request) => {
    if (isGone) return 'cut';
    isGone = isWrite(request, 'acConfig.set', 'kestro_password');
    return isGone ? 'lost' : undefined;
  };
  await expect(createNetAndConfig({ ...place, network }, 'New link', PASSWORD)).rejects.toThrow("isn't finished");
  expect([near, far].map(({ password }) => password)).toEqual(['pelvo', PASSWORD]);
  line.mend();
  // The project isn't stored yet, but its password is known.
  expect(stored(network.lnid)).toBeUndefined();
  const examined = await examineBridge(join('@Tolvar-b4A22'));
  if (examined.kind !== 'new') throw new Error(examined.kind);
  expect(examined.found).toMatchObject({ network: { lnid: network.lnid }, begun: { networkName: 'New link' } });
  await doDeleteNetwork(examined.found);
  expect([near, far]).toMatchObject([near, far].map(() => ({ networkId: '0', password: 'pelvo' })));
  expect((await found()).begun).toBeUndefined();
  expect(askDevicePassword).not.toHaveBeenCalled();
});

test('if two projects broke off, one at each end, the passwords of both are tried', async () => {
  const pair = [of('4A:21'), of('4A:22')];
  const breakOff = async (wifi: string, password: string, fault: 'cut' | 'lost') => {
    const examined = await examineBridge(join(wifi));
    if (examined.kind !== 'new') throw new Error(examined.kind);
    line.fault = (request) => (isWrite(request, 'acConfig.set', 'kestro_password') ? fault : undefined);
    await expect(createNetAndConfig(examined.found, 'New link', password)).rejects.toThrow("isn't finished");
    line.mend();
  };
  await breakOff('@Tolvar-b4A21', PASSWORD, 'cut');
  for (const device of pair) Object.assign(device, { networkId: '0', networkName: 'default' });
  await breakOff('@Tolvar-b4A22', 'Seaside-2027', 'lost');
  expect(pair.map(({ password }) => password)).toEqual(['Seaside-2027', 'pelvo']);
  await doDeleteNetwork(await found());
  expect(pair).toMatchObject(pair.map(() => ({ networkId: '0', password: 'pelvo' })));
  expect(askDevicePassword).not.toHaveBeenCalled();
});

test('a project that broke off here belongs to the colleague who has finished it', async () => {
  const pair = [of('4A:21'), of('4A:22')];
  const breakOff = async (password: string) => {
    const target = await found();
    line.fault = (request) => (isWrite(request, 'acConfig.set', 'kestro_password') ? 'cut' : undefined);
    await expect(createNetAndConfig(target, 'New link', password)).rejects.toThrow("isn't finished");
    line.mend();
  };
  const give = (password: string, networkName: string) => {
    for (const device of pair) Object.assign(device, { password, networkName });
    pair[0]?.sessions.clear();
  };
  await breakOff(PASSWORD);
  await breakOff('Seaside-2027');
  // Of two attempts, the bridges have the first one's password.
  give(PASSWORD, 'New link');
  const target = await found();
  expect(askDevicePassword).not.toHaveBeenCalled();

  give('Colleague-1', 'His');
  jest.mocked(askDevicePassword).mockResolvedValue('Colleague-1');
  await expect(doDeleteNetwork(target)).rejects.toThrow('PYK50 4A21');
  await expect(createNetAndConfig(target, 'Ours', PASSWORD)).rejects.toThrow('PYK50 4A21');
  expect(pair).toMatchObject(pair.map(() => ({ networkName: 'His', password: 'Colleague-1' })));
  const { lnid } = target.network;
  expect(await examineBridge(join('@Tolvar-b4A21'))).toMatchObject({ kind: 'known', network: { networkName: 'His' } });
  await networkStore.deleteNetwork(lnid);
  for (const device of pair) Object.assign(device, { networkId: '0', networkName: 'default', password: 'pelvo' });
});

test('new bridges become a project, the farthest first', async () => {
  const target = await found();
  expect(target.totalNum).toBe(2);
  const runAtBridge = <T>(work: (weburl: string, sid: string) => Promise<T>) => atBridge(target, work);
  const lost = loseAnswer('devConfig.set', 'country_code');
  await saveCountry(runAtBridge, 'DE', target.totalNum);
  expect(lost).toHaveLength(1);
  expect((await initCountryCode(runAtBridge)).currentCountry).toMatchObject({ shortName: 'DE' });

  const told: unknown[] = [];
  let isLost = false;
  line.fault = (request) => {
    const isPassword = isWrite(request, 'acConfig.set', 'kestro_password');
    if (isPassword) told.push(toldIn(request));
    if (!isPassword || told.length < 2 || isLost) return undefined;
    isLost = true;
    return 'lost';
  };
  const network = await createNetAndConfig(target, 'New link', PASSWORD);
  const [near, far] = [of('4A:21'), of('4A:22')];
  expect(told.slice(0, 2)).toEqual([far.serialNumber, near.serialNumber]);
  const { lnid } = network;
  expect([near, far]).toMatchObject(
    [near, far].map(() => ({ networkId: lnid, networkName: 'New link', password: PASSWORD })),
  );
  expect(stored(lnid)).toMatchObject({ networkName: 'New link', kestroPassword: PASSWORD, isBridgeProject: true });
  await sim.world.clock.wait(5000);
  expect(sim.world.networks).toContainEqual(expect.objectContaining({ lnid, name: 'New link' }));

  // A second search finds the existing project.
  line.mend();
  expect(await examineBridge(join('@Tolvar-b4A22'))).toEqual({ kind: 'known', network: stored(lnid) });
});

test('a search tells older, outdated and known bridges apart', async () => {
  expect(await examineBridge(join('@Tolvar-b3C31'))).toEqual({ kind: 'legacy', productClass: 'PYK01' });
  await expect(examineBridge(join('CedarLane'))).rejects.toThrow();
  const crane = named('Crane');
  const { software } = crane;
  // The user doesn't know its password.
  await expect(examineBridge(join('@Tolvar-b6E24'))).rejects.toThrow('reset the bridge');
  jest.mocked(askDevicePassword).mockResolvedValue(PASSWORD);
  crane.software = 'AP_3.0(1)B17P5, Release(05010000)';
  expect(await examineBridge(join('@Tolvar-b6E24'))).toEqual({ kind: 'outdated' });
  crane.software = software;
  expect(await examineBridge(join('@Tolvar-b6E24'))).toMatchObject({ kind: 'known' });
  expect(stored('quarrylink0001')).toMatchObject({ isBridgeProject: true, kestroPassword: PASSWORD });
});

test.each([
  ['is one of bridges when the cloud has never heard of a device', [], true],
  ['stays what it is when it has others', [{ productType: 'VUX' }], false],
])('a project that the phone has from the cloud %s', async (_, types, isBridgeProject) => {
  const lnid = 'quarrylink0001';
  const knownNetwork = {
    ...networkOf(sim, lnid),
    syncNimboStatus: 'SYNCOK',
    productTypeCountList: types,
  } as NetworkRecord;
  await networkStore.createNetwork(knownNetwork);
  jest.mocked(askDevicePassword).mockResolvedValue(PASSWORD);
  expect(await examineBridge(join('@Tolvar-b6E24'))).toMatchObject({ kind: 'known', network: { isBridgeProject } });
  expect(stored(lnid)[isBridgeProject ? 'kestroPassword' : 'triedPassword']).toBe(PASSWORD);
});

test('a network learns of its bridges, and takes in a new one', async () => {
  const lnid = 'quarrylink0001';
  const { target } = await at('@Tolvar-b6E24', lnid);
  expect(await loadBridges(target)).toMatchObject({ totalNum: 4, isNormal: true, isNew: false });
  expect(stored(lnid)).toMatchObject({
    ssidList: ['@Tolvar-b6E10', '@Tolvar-b6E24', 'Quarry-Bridges'].map((ssidName) => ({ ssidName })),
    ...{ onlineBridge: 4, totalBridge: 4, offlineBridge: 0, deviceInfo: { sn: named('Crane').serialNumber } },
  });
  expect(JSON.stringify(stored(lnid)?.deviceInfo)).not.toContain(PASSWORD);

  jest.mocked(askDevicePassword).mockResolvedValue('Mill-2026');
  const elsewhere = await at('@Tolvar-b6E48', lnid);
  await expect(loadBridges(elsewhere.target)).rejects.toThrow(OtherBridge);

  const fresh = of('6E:37');
  const { target: atNew } = await at('@Tolvar-b6E37', lnid, 'pelvo');
  await networkStore.updateNetwork({ lnid, onlineBridge: 1 });
  const bridges = await loadBridges(atNew);
  expect(bridges).toMatchObject({ isNew: true, newSnList: [fresh.serialNumber] });
  expect(stored(lnid)).toMatchObject({ onlineBridge: 1, kestroPassword: PASSWORD });
  // The phone knows an old password. At the second attempt the user is asked.
  const outdated = { ...atNew, network: { ...atNew.network, kestroPassword: 'Old-2025' } };
  await expect(mergeBridges(outdated, bridges)).rejects.toThrow('password');
  jest.mocked(askDevicePassword).mockResolvedValue(PASSWORD);
  fresh.sessions.clear();
  const lost = loseAnswer('devSta.set', 'networkId_merge', () => fresh.sessions.size > 0);
  await mergeBridges(outdated, bridges, true);
  expect(lost).toHaveLength(1);
  expect(fresh).toMatchObject({ networkId: lnid, password: PASSWORD });
  expect(await loadBridges(atNew)).toMatchObject({ isNew: false, newSnList: [] });

  // Through the cloud, while the phone knows an old password only.
  Object.assign(fresh, { networkId: '0', password: 'pelvo' });
  const afar = (await openBridges({ ...networkOf(sim, lnid), kestroPassword: 'Old-2025' }, true)) as BridgeTarget;
  jest.mocked(askDevicePassword).mockResolvedValue(PASSWORD);
  await mergeBridges(afar, await loadBridges(afar));
  expect(fresh).toMatchObject({ networkId: lnid, password: PASSWORD });
});

test.each([
  ['through the cloud', true],
  ['on site', false],
])("a project that was made on the cloud's pages learns its id from its bridges, %s", async (_, fromNimbo) => {
  const lnid = 'quarrylink0001';
  const fresh = of('6E:37');
  Object.assign(fresh, { networkId: '0', password: 'pelvo' });
  const { nimboGroupId } = networkOf(sim, lnid);
  const network: NetworkRecord = { lnid: `old_${nimboGroupId}`, nimboGroupId, kestroPassword: PASSWORD };
  await networkStore.upsertNetwork(network);
  join('@Tolvar-b6E24');
  const target = (await openBridges(network, fromNimbo)) as BridgeTarget;
  const bridges = await loadBridges(target);
  expect(bridges).toMatchObject({ isNew: false, newSnList: [fresh.serialNumber] });
  await mergeBridges(target, bridges);
  expect(fresh).toMatchObject({ networkId: lnid, password: PASSWORD });

  // From now on, bridges of another project are recognised on site.
  join('@Tolvar-b8D41');
  const elsewhere = (await openBridges(stored(network.lnid), false)) as BridgeTarget;
  await expect(loadBridges(elsewhere)).rejects.toThrow(OtherBridge);
  const runAtBridge = <T>(work: (weburl: string, sid: string) => Promise<T>) => atBridge(target, work);
  join('@Tolvar-b6E24');
  await changePassword(runAtBridge, target, 'Quarry-2027', []);
  expect(['Gatehouse', 'Crane'].map((name) => named(name).password)).toEqual(['Quarry-2027', 'Quarry-2027']);
  for (const device of ['Gatehouse', 'Crane'].map(named)) device.password = PASSWORD;
  await networkStore.deleteNetwork(network.lnid);
});

test("a project that was made on the cloud's pages never takes another one's bridges for its own", async () => {
  const { nimboGroupId } = networkOf(sim, 'quarrylink0001');
  const network: NetworkRecord = { lnid: `old_${nimboGroupId}`, nimboGroupId, kestroPassword: PASSWORD };
  await networkStore.upsertNetwork(network);
  join('@Tolvar-b8D41');
  const target = (await openBridges(network, false)) as BridgeTarget;
  await expect(loadBridges(target)).rejects.toThrow('another project: Harbour wall');
  // Without Internet, not even the project's own bridges are recognised.
  store.dispatch(appActions.clearCloudDeviceList());
  await expect(loadBridges({ ...target, network: { ...network, nimboGroupId: undefined } })).rejects.toThrow(
    I18n.t('netBridgeMng.openInCloudOnce'),
  );
  expect(stored(network.lnid).idAtDevices).toBeUndefined();
  await networkStore.deleteNetwork(network.lnid);
});

test('a bridge that has lost its link is in no list of pairs, but reported as lost', async () => {
  const network = networkOf(sim, 'quarrylink0001');
  const find = (more: Partial<NetworkRecord> = {}, fromNimbo = true) =>
    findLostBridges({ network: { ...network, ...more }, fromNimbo, deviceInfo: { weburl: '' } });
  expect(await find()).toEqual([]);
  // A refusal doesn't mean that none is lost.
  for (const fromNimbo of [true, false]) {
    await expect(find({ nimboGroupId: 1 }, fromNimbo)).rejects.toThrow('does not exist');
  }
  const crane = named('Crane');
  crane.status = 'OFF';
  store.dispatch(appActions.clearCloudDeviceList());
  expect(await find()).toMatchObject([{ serialNumber: crane.serialNumber, aliasName: 'Crane' }]);
  crane.status = 'ON';
});

test('a link is tuned, even if the answer is lost', async () => {
  const { ask } = await at('@Tolvar-b8D42', 'harbourwall001');
  const head = named('Harbour office');
  const pair = await readPair(ask, head.serialNumber);
  expect(pair).toMatchObject({ isLongRange: true, workModel: 'standard', head: { sn: head.serialNumber } });
  expect(pair.bridges.map(({ linkQuality }) => linkQuality)).toEqual(['best', 'best', 'good', 'bad']);
  for (const fault of ['answered', 'lost']) {
    const { channel } = head.radios[1] ?? {};
    const model = fault === 'lost' ? 'speed' : 'distance';
    if (fault === 'lost') loseAnswer('devSta.set', 'pyk_model');
    await changeWorkModel(ask, head.serialNumber, model);
    expect(head.documents.workModel).toBe(model);
    if (fault === 'lost') loseAnswer('devSta.set', 'pykFastAutoChan');
    await channelOptimize(ask, pair, head.serialNumber);
    expect(head.radios[1]?.channel).not.toBe(channel);
  }
  line.mend();
  await expect(changeWorkModel(ask, head.serialNumber, 'none')).rejects.toThrow('unknown');
});

test('a password is changed, also when the tunnel closes meanwhile', async () => {
  const lnid = 'harbourwall001';
  const target = (await openBridges({ ...networkOf(sim, lnid), kestroPassword: PASSWORD }, true)) as BridgeTarget;
  const bridges = sim.world.devices.filter(({ networkId }) => networkId === lnid);
  const all = bridges.map(({ serialNumber, hostName }) => ({ sn: serialNumber, name: hostName }));
  // The tunnel closes after the write for all bridges, and again during the first for a single one.
  let told = 0;
  line.fault = (request) =>
    moduleOf(request) === 'kestro_password' && ++told < 3
      ? async () => {
          for (const tunnel of sim.world.tunnels) tunnel.closed = true;
        }
      : undefined;
  await changePassword((work) => atBridge(target, work), target, 'Tunnel-2026', all);
  expect(bridges.map(({ password }) => password)).toEqual(bridges.map(() => 'Tunnel-2026'));
});

test('cameras that a link carries', () => {
  expect(capacityText(130).split('\n')).toEqual([
    '16 cameras with 2 MP and 4 Mbps',
    '10 cameras with 4 MP and 6 Mbps',
    '5 cameras with 8 MP and 12 Mbps',
  ]);
});
