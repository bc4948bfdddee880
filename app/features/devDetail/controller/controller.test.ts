import { useFaultyLine } from '#/model/faultyLine.fixture';
import { networkOf, signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import type { Device } from '../../../../simulator/world';
import { readPoint } from './fitPoint';
import { openController } from './openController';

// The cloud opens a tunnel at the speed of the simulated clock.
jest.mock('#/core/helpers/time', () => ({
  ...jest.requireActual('#/core/helpers/time'),
  commonDelay: () => new Promise((resolve) => setTimeout(resolve, 20)),
}));

const sim = useSimulator({ site: 'kuma', speed: 100 });
const line = useFaultyLine(sim);
const campus = () => networkOf(sim, 'lakesidecamp01');
const called = (name: string) => sim.world.devices.find(({ hostName }) => hostName === name) as Device;
const open = (stopFlag = { stop: false }) => openController(campus(), called('Controller').serialNumber, stopFlag);

beforeAll(async () => {
  for (const way of ['log', 'debug'] as const) jest.spyOn(console, way).mockImplementation(() => {});
  await signIn();
});

test('a controller’s own pages open through the cloud, unless the user leaves or it can’t be reached', async () => {
  expect(await open()).toContain(`${sim.world.tunnels.at(-1)?.port}`);

  const leaving = { stop: false };
  const left = open(leaving);
  leaving.stop = true;
  expect(await left).toBeUndefined();

  const { clock } = sim.world;
  const now = clock.now();
  jest.spyOn(clock, 'now').mockReturnValue(now);
  await expect(open()).rejects.toThrow("can't be reached");
  jest.mocked(clock.now).mockRestore();

  called('Controller').status = 'OFF';
  await expect(open()).rejects.toThrow('The device is offline');
  called('Controller').status = 'ON';
});

test('an access point is read from its controller, with all its clients', async () => {
  const hall = called('Lecture hall 1');
  const some = sim.world.clients.find(({ parentSn }) => parentSn === hall.serialNumber);
  if (!some) throw new Error('nobody is there');
  const count = sim.world.clients.filter(({ parentSn, online }) => online && parentSn === hall.serialNumber).length;
  for (let i = 0; i < 400; i++) sim.world.clients.push({ ...some, online: true, mac: `${some.mac}${i}` });
  hall.hostName = 'Aula';
  const mac = hall.mac
    .toLowerCase()
    .replaceAll(':', '')
    .replace(/(....)(?=.)/g, '$1.');
  const { point, clients } = await readPoint(campus(), mac);
  expect(point).toMatchObject({ name: 'Aula', onlineStatus: 'ON' });
  expect(clients).toHaveLength(count + 400);

  // Another controller stands before it in the list.
  const ownDevice = called('Controller');
  const other = { ...ownDevice, serialNumber: 'QKAC000000099', hostName: 'Spare' };
  sim.world.devices.unshift(other);
  for (const controller of [undefined, ownDevice.serialNumber]) {
    expect((await readPoint(campus(), mac, controller)).clients).toHaveLength(count + 400);
  }
  await expect(readPoint(campus(), mac, other.serialNumber)).rejects.toThrow('does not list');
  sim.world.devices.shift();
  line.fault = ({ route }) => (route.includes('fit_ap/list') ? { code: 5, msg: 'busy' } : undefined);
  await expect(readPoint(campus(), mac)).rejects.toThrow('busy');
  line.mend();
});
