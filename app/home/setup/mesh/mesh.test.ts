import { Urls } from '#/core/constants/Urls';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { kestroLogin } from '#/services/device/login';
import { useSimulator } from '#/testing/simulator';
import { devicesAt, joinWifi } from '../../../../simulator/air';
import type { Device } from '../../../../simulator/world';
import { findPairable, letJoin, type PairableRouter, pair, readJoinedSns } from './pairing';

const sim = useSimulator({ speed: 20, edition: 'homeIntl' });
const line = useFaultyLine(sim, '/lan');

/** The new routers as they leave the factory, by serial number. */
const resets = new Map<string, Partial<Device>>();

beforeAll(() => {
  for (const { serialNumber, productType, networkId, lanId, role, ip, password } of sim.world.devices) {
    if (networkId === '0' && /^(WIM|PEQ)$/.test(productType)) {
      resets.set(serialNumber, { networkId, lanId, role, ip, password, status: 'ON' });
    }
  }
  for (const kind of ['log', 'debug'] as const) jest.spyOn(console, kind).mockImplementation(() => {});
  sim.world.newPhone.ssid = 'BirchRoad7';
});

test('a new router joins the home, even if the answer is lost; a second one refuses', async () => {
  const access = { host: Urls.kestro, sid: await kestroLogin('admin', 'Network-2026', 0, { stop: false }) };
  const before = devicesAt(sim.world, 'home').length;
  const [firstRouter, second, ...others] = (await findPairable(access)).routers as [PairableRouter, PairableRouter];
  line.fault = ({ data }) => (data.method === 'devSta.set' ? 'lost' : undefined);
  await pair(access, [firstRouter]);
  line.mend();
  expect(devicesAt(sim.world, 'home')).toHaveLength(before + 1);
  expect((await findPairable(access)).routers).toEqual([second, ...others]);
  // Pairing it again succeeds: it has already joined.
  await pair(access, [firstRouter]);
  await expect(pair({ ...access, sid: 'ended' }, [second])).rejects.toMatchObject({ isSessionOver: true });

  const refusing = sim.world.devices.find(({ mac }) => mac === second.mac) as Device;
  refusing.documents.meshFault = true;
  await expect(pair(access, [second])).rejects.toThrow();
  expect(refusing.networkId).toBe('0');
});

const deviceOf = ({ sn }: PairableRouter) =>
  sim.world.devices.find(({ serialNumber }) => serialNumber === sn) as Device;

/** Resets all new routers, and returns the access to the first one and two others that it hears. */
const standAtNewRouter = async () => {
  for (const device of sim.world.devices) {
    const reset = resets.get(device.serialNumber);
    if (reset) Object.assign(device, reset, { documents: {} });
  }
  sim.world.newPhone.ssid = '@Tolvar-m3E51';
  for (const phone of sim.world.phones.values()) joinWifi(sim.world, phone, '@Tolvar-m3E51');
  const access = { host: Urls.kestro, sid: await kestroLogin('admin', 'pelvo', 0, { stop: false }) };
  const { routers } = await findPairable(access);
  const [firstRouter, secondRouter] = routers as [PairableRouter, PairableRouter];
  return { access, firstRouter, secondRouter };
};

test('only the routers that have joined are reported, whatever an earlier pairing says', async () => {
  const { access, firstRouter, secondRouter } = await standAtNewRouter();

  // The second one loses power.
  deviceOf(secondRouter).status = 'OFF';
  expect(await letJoin(access, [firstRouter, secondRouter])).toEqual([firstRouter]);
  expect(await letJoin(access, [secondRouter])).toEqual([]);
  // The first one has joined already, but the application may have been closed before the answer came.
  expect(await readJoinedSns(access)).toEqual([firstRouter.sn]);
  deviceOf(secondRouter).status = 'ON';
  expect(await letJoin(access, [firstRouter, secondRouter])).toEqual([firstRouter, secondRouter]);

  // It is taken out and reset, and now refuses.
  Object.assign(deviceOf(secondRouter), resets.get(secondRouter.sn));
  line.fault = ({ data }) => (data.method === 'devSta.set' ? 'cut' : undefined);
  expect(await letJoin(access, [secondRouter])).toEqual([]);
  line.mend();
});

test('a pairing that is begun during another one waits, and both have their outcome', async () => {
  const { access, firstRouter, secondRouter } = await standAtNewRouter();
  const outcomes = [firstRouter, secondRouter].map((router) => letJoin(access, [router]));
  expect(await Promise.all(outcomes)).toEqual([[firstRouter], [secondRouter]]);
});
