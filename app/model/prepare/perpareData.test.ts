import { commonDelay } from '#/core/helpers/time';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { onSite, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import * as login from '#/services/device/login';
import { useSimulator } from '#/testing/simulator';
import { perpareData, prepareLocalData } from './perpareData';

const sim = useSimulator();
const line = useFaultyLine(sim);
let hotel: NetworkRecord;

const stored = () => networkStore.queryNetwork().find(({ lnid }) => lnid === hotel.lnid);

beforeEach(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
  hotel = { ...(await onSite(sim, 'harborview0001')), mainDeviceUrl: 'https://tunnel.example' };
  await networkStore.clearNetworks();
  await networkStore.createNetwork({ ...hotel });
});
afterEach(() => jest.restoreAllMocks());

test('on site it asks the device in the room, and counts the visits that succeed', async () => {
  expect(await prepareLocalData(hotel)).toMatchObject({ success: true, onlineCount: 27 });
  expect(await prepareLocalData(hotel, false)).toMatchObject({ success: true });
  expect([hotel.itemClickNum, stored()?.itemClickNum]).toEqual([1, 1]);
  expect([hotel.mainDeviceUrl, stored()?.mainDeviceUrl]).toEqual([undefined, undefined]);
  hotel.kestroUserToken = 'ended';
  expect(await prepareLocalData(hotel)).toMatchObject({ success: false });
  expect(hotel.itemClickNum).toBe(1);
});

test('a gateway beside the main device gets a session, and the password only goes to an address on site', async () => {
  const signInAt = jest.spyOn(login, 'kestroLoginDev').mockResolvedValue('fresh');
  await prepareLocalData(hotel);
  expect(signInAt).not.toHaveBeenCalled();
  const gateway = { ...hotel.gwLayerDevices?.[0], serialNumber: 'OTHER' } as NonNullable<
    typeof hotel.gwLayerDevices
  >[0];
  const failing = (localIp: string): NetworkRecord => ({
    ...hotel,
    kestroUserToken: 'ended',
    gwLayerDevices: [{ ...gateway, localIp, onlineStatus: 'ON' }],
  });
  const [near, far] = [failing('192.168.110.7'), failing('203.0.113.7')];
  await prepareLocalData(near, false);
  await prepareLocalData(far, false);
  expect([near, far].map((network) => network.gwLayerDevices?.[0]?.kestroSid)).toEqual(['fresh', gateway.kestroSid]);
  expect(signInAt).toHaveBeenCalledTimes(1);
});

test('through the cloud the record learns what its page shows', async () => {
  expect(await perpareData(hotel)).toMatchObject({ success: true, totalCount: 29 });
  // The scene is looked up after that.
  await commonDelay(300);
  expect(stored()?.layers).toHaveLength(6);
});

test.each(['/device/masters', '/device/list', '/wifi'])(
  'a late answer of the cloud does not replace what was read on site: %s',
  async (late) => {
    store.dispatch(appActions.clearCloudDeviceList());
    const lan = sim.world.lans.find(({ id }) => id === 'hotel');
    if (lan) lan.internet = false;
    let arrive = () => {};
    const near = new Promise<void>((resolve) => (arrive = resolve));
    line.fault = async ({ route }) => void (route.includes(late) && (await near));
    const far = perpareData(hotel);
    await commonDelay(300);
    await prepareLocalData(hotel);
    line.mend();
    arrive();
    expect(await far).toMatchObject({ success: true });
    for (const record of [hotel, stored()]) expect(record).toMatchObject({ mainProductType: 'VUX', onlineCount: 27 });
  },
);
