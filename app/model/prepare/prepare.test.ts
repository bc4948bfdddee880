import { Urls } from '#/core/constants/Urls';
import { commonDelay } from '#/core/helpers/time';
import { kvStorage } from '#/core/storage/kvStorage';
import { networkOf, onSite, signIn } from '#/model/signIn.fixture';
import { buildNetworkRecord } from '#/model/store/buildNetworkRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { withTenant } from '#/services/cloud/tenants';
import { useSimulator } from '#/testing/simulator';
import { getVerifyList } from './getVerifyList';
import { findNetworkScene } from './networkScene';
import { perpareCommonData } from './perpareCommonData';

const sim = useSimulator();
let hotel: NetworkRecord;

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
});
beforeEach(async () => {
  hotel = await onSite(sim, 'harborview0001');
  await networkStore.clearNetworks();
  await networkStore.createNetwork(hotel);
});

test.each([true, false])('a network is prepared (through the cloud: %s)', async (remote) => {
  const prepared = await perpareCommonData(hotel, remote);
  expect(prepared).toMatchObject({
    ...{ success: true, prepared: true, isNoConnect: false, failReason: '', networkName: 'Harbor View Hotel' },
    ...{ topoType: 'vuap', onlineCount: 27, offlineCount: 2, totalSwitch: 4, mainProductClass: 'VU50-P' },
    ...{ topoInfo: { fromNimbo: remote, vuType: 'VUX', isVuOffline: false }, mixSceneData: { vanloApTotal: 24 } },
  });
  expect(networkStore.queryNetwork()[0]).toBe(hotel);
  expect(hotel.ssidList?.map(({ ssidName }) => ssidName)).toEqual(['HarborView-Guest', 'HarborView-Staff']);
  expect(hotel.gwLayerDevices).toHaveLength(1);
  expect(hotel.skills).toEqual(expect.arrayContaining(['configWifi', 'wanControl', 'dhcpSnooping']));
});

test('an older copy of a record, of a network in another tenant, brings the stored one up to date', async () => {
  const cafe = await networkStore.createNetwork({ ...networkOf(sim, 'oldtowncafe001'), kestroPassword: 'newer' });
  await withTenant({}, async () => {});
  expect(await perpareCommonData({ ...cafe, kestroPassword: 'older' })).toMatchObject({ success: true, totalAp: 1 });
  expect(cafe).toMatchObject({ totalAp: 1, mainSsid: 'OldTown-Cafe', kestroPassword: 'newer' });
  expect(await perpareCommonData({ ...cafe, tenantId: 1 })).toMatchObject({ success: false, msg: expect.any(String) });
});

test('without a full preparation nothing is stored and the scene stays', async () => {
  const copy = { ...hotel, networkScene: 'mine' };
  expect(await perpareCommonData(copy, true, false)).toMatchObject({ success: true, networkScene: 'mine' });
  expect(copy.productTypeCountList?.[0]?.productClassList).toHaveLength(1);
  expect(hotel.layers).toBeUndefined();
});

test('a failure says what could not be read', async () => {
  hotel.kestroUserToken = 'ended';
  expect(await perpareCommonData(hotel, false)).toEqual({ success: false, msg: 'The main device could not be read.' });
  const nowhere = jest.spyOn(Urls.nimboPath, 'getWifi').mockReturnValue('/nowhere');
  expect(await perpareCommonData(hotel)).toMatchObject({ success: false, failReason: 'noSsidList', topoType: 'error' });
  expect(hotel.topoType).toBe('vuap');
  nowhere.mockRestore();
});

describe('the scene', () => {
  const select = (scene: string) => kvStorage.save('sceneSelectedList', [{ lnid: hotel.lnid, scene }]);
  const inCloud = () => sim.world.networks.find(({ lnid }) => lnid === hotel.lnid)?.keyValues as Record<string, string>;
  const setType = (sceneType: string) => {
    const network = sim.world.networks.find(({ lnid }) => lnid === hotel.lnid);
    if (network) network.sceneType = sceneType;
  };
  const findScene = async (remote: boolean, network = hotel) => {
    await findNetworkScene(network, remote);
    return network.networkScene;
  };
  beforeEach(async () => {
    await kvStorage.save('sceneSelectedList', undefined);
    setType('');
  });

  test('comes from the cloud, and there from the smart scene first', async () => {
    await select('office');
    setType('');
    expect(await findScene(true)).toBe('hotel');
    setType('VILLA');
    expect(await findScene(true)).toBe('home');
    // The phone also uses it on site, and while the cloud is silent.
    expect(await findScene(false)).toBe('home');
    await kvStorage.save('sceneSelectedList', undefined);
    expect(await findScene(true, { ...hotel, nimboGroupId: 1 })).toBe('home');
  });

  test('chosen on this phone goes to a cloud that has none, but not to one that cannot be read', async () => {
    await select('office');
    expect(await findScene(true, { ...hotel, nimboGroupId: 1 })).toBe('office');
    expect(inCloud().networkScene).toBe('hotel');
    delete inCloud().networkScene;
    expect(await findScene(true)).toBe('office');
    await commonDelay(100);
    expect(inCloud().networkScene).toBe('office');
    inCloud().networkScene = 'hotel';
  });

  test('on site is the one chosen here, else that of the cloud, which is kept', async () => {
    expect(await findScene(false, { ...hotel, nimboGroupId: 1, networkScene: undefined })).toBe('normal');
    expect(await findScene(false)).toBe('hotel');
    expect(await kvStorage.readData('sceneSelectedList')).toEqual([{ lnid: hotel.lnid, scene: 'hotel' }]);
    await select('office');
    expect(await findScene(false)).toBe('office');
  });
});

test('devices whose password needs checking come with the reason', async () => {
  const [firstDevice, second] = sim.world.devices.filter(({ networkId }) => networkId === hotel.lnid);
  Object.assign(firstDevice?.documents ?? {}, { verify: 'VERIFIED_DEFAULT' });
  Object.assign(second?.documents ?? {}, { verify: 'UNVERIFIED' });
  Object.assign(second ?? {}, { productType: 'UNKNOWN' });
  expect(await getVerifyList(hotel)).toEqual([
    expect.objectContaining({ sn: firstDevice?.serialNumber, msg: 'Still has the factory password' }),
  ]);
  expect(await getVerifyList({ ...hotel, nimboGroupId: 1 })).toEqual([]);
});

test('what events tell of a network', () => {
  const counts = { productType: 'KIV', onlineCount: 2, offlineCount: 1, totalCount: 3, iconName: '' };
  const record = {
    lnid: 'a',
    syncNimboStatus: 'SYNCOK' as const,
    masterList: [],
    mainDeviceSn: '',
    kestroPassword: 'p',
  };
  expect(buildNetworkRecord({ ...record, productTypeCountList: [counts] })).toMatchObject({
    ...{ mainOnlineStatus: 'OFF', mainSoftVersion: '', isShared: false },
    ...{ KIV_online: 2, KIV_total: 3, onlineCount: 2, totalCount: 3 },
  });
  expect(JSON.stringify(buildNetworkRecord(record))).not.toContain('kestroPassword');
  expect(buildNetworkRecord({ lnid: 'a' })).toEqual({});
});
