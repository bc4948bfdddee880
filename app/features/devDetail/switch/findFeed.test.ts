import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { onSite, signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import type { Device } from '../../../../simulator/world';
import { restartDevice } from '../common/deviceActions';
import { findFeed, findParent, findUplink } from './findFeed';

const sim = useSimulator({ speed: 100 });
const line = useFaultyLine(sim);

beforeAll(async () => {
  for (const way of ['log', 'debug'] as const) jest.spyOn(console, way).mockImplementation(() => {});
  await signIn();
});

test('an access point that doesn’t answer is restarted through the port that powers it', async () => {
  const named = (hostName: string) => sim.world.devices.find((device) => device.hostName === hostName) as Device;
  const [room, floor, unplugged] = [named('Floor 1 room 101'), named('Floor 1 switch'), named('Floor 2 room 205')];
  Object.assign(room, { status: 'OFF', documents: { fault: ['B'] } });
  const network = await onSite(sim, 'harborview0001');
  const target = ({ serialNumber }: Device) => ({ network, fromNimbo: true, item: { serialNumber } as DeviceRecord });

  const parent = await findParent(target(room));
  expect(parent?.serialNumber).toBe(floor.serialNumber);
  const uplink = await findUplink(target(room), parent);
  expect(floor.ports[uplink?.port ?? -1]?.linkedTo).toBe(room.serialNumber);

  const { host, port } = (await findFeed(target(room))) ?? {};
  expect(host?.item.serialNumber).toBe(floor.serialNumber);
  expect(floor.ports[port?.port ?? -1]?.linkedTo).toBe(room.serialNumber);
  if (host && port) await restartDevice(target(room), { host, port });
  expect(room.status).toBe('ON');

  // An enterprise switch does the same.
  Object.assign(room, { status: 'OFF', documents: { fault: ['B'] } });
  floor.productType = 'SWITCH';
  store.dispatch(appActions.clearCloudDeviceList());
  const managed = await findFeed(target(room));
  if (managed?.port) await restartDevice(target(room), { host: managed.host, port: managed.port });
  expect(room.status).toBe('ON');
  floor.productType = 'LOQ';
  store.dispatch(appActions.clearCloudDeviceList());

  // A refused list of devices doesn't mean that nothing powers the access point.
  line.fault = ({ route }) => (route.includes('/device/list') ? { code: 9, msg: 'busy' } : undefined);
  await expect(findFeed(target(room))).rejects.toThrow('busy');
  line.mend();

  // The switch doesn't know at which port this one is.
  expect(await findFeed(target(unplugged))).toMatchObject({ port: undefined });
  floor.status = 'OFF';
  store.dispatch(appActions.clearCloudDeviceList());
  expect(await findFeed(target(room))).toBeUndefined();
}, 30000);
