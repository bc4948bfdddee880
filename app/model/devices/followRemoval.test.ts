import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { networkOf, signIn } from '#/model/signIn.fixture';
import { networkStore } from '#/model/store/networkStore';
import { syncNetworks } from '#/model/sync/syncNetworks';
import { useSimulator } from '#/testing/simulator';
import type { Device } from '../../../simulator/world';
import { followRemoval } from './followRemoval';
import { getDevicesList } from './getDevicesList';
import { MAX_REMOVAL_MS, noteRemoved } from './removedDevices';

const sim = useSimulator();
const hotel = () => networkOf(sim, 'harborview0001');
const roomPoint = () => sim.world.devices.find(({ hostName }) => hostName === 'Floor 1 room 102') as Device;

beforeAll(async () => {
  for (const way of ['log', 'debug'] as const) jest.spyOn(console, way).mockImplementation(() => {});
  await signIn();
});

const isListed = async (searchKey?: string) => {
  store.dispatch(appActions.clearCloudDeviceList());
  const { success, deviceList } = await getDevicesList(hotel(), true, { searchKey });
  expect(success).toBe(true);
  return deviceList.some(({ serialNumber }) => serialNumber === roomPoint().serialNumber);
};

test('a removed device is missing in all lists at once, and in the list of projects once the cloud has dropped it', async () => {
  const device = roomPoint();
  const countDevices = () =>
    networkStore
      .queryNetwork({ filter: ({ lnid }) => lnid === device.networkId })[0]
      ?.productTypeCountList?.reduce((sum, { totalCount }) => sum + totalCount, 0) ?? 0;
  await syncNetworks();
  const countBefore = countDevices();
  const { networkId } = device;
  expect(await isListed()).toBe(true);

  const removal = followRemoval(hotel(), device.serialNumber);
  expect([await isListed(), await isListed('room'), await isListed()]).toEqual([false, false, false]);
  await syncNetworks();
  expect(countDevices()).toBe(countBefore);
  device.networkId = '0';
  await removal;
  device.networkId = networkId;
  expect(countDevices()).toBe(countBefore - 1);
  // The user has added it again.
  expect(await isListed()).toBe(true);
}, 20000);

test('a device that the cloud keeps is listed again', async () => {
  noteRemoved(hotel(), roomPoint().serialNumber);
  expect(await isListed()).toBe(false);
  const clock = jest.spyOn(Date, 'now').mockReturnValue(Date.now() + MAX_REMOVAL_MS);
  expect(await isListed()).toBe(true);
  clock.mockRestore();
});
