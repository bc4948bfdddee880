import { Urls } from '#/core/constants/Urls';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { kestroLogin } from '#/services/device/login';
import { useSimulator } from '#/testing/simulator';
import { devicesAt, joinWifi } from '../../../../simulator/air';
import type { Device } from '../../../../simulator/world';
import { findPairable, type PairableRouter, pair } from './pairing';

const sim = useSimulator({ speed: 20, edition: 'homeIntl' });
const line = useFaultyLine(sim, '/lan');

beforeAll(() => {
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
  // Without new routers, an ended session is reported at once, too.
  await expect(pair({ ...access, sid: 'ended' }, [])).rejects.toMatchObject({ isSessionOver: true });

  const refusing = sim.world.devices.find(({ mac }) => mac === second.mac) as Device;
  refusing.documents.meshFault = true;
  await expect(pair(access, [second])).rejects.toThrow();
  expect(refusing.networkId).toBe('0');
});

test('new routers that an earlier try has paired are reported as paired', async () => {
  sim.world.newPhone.ssid = '@Tolvar-m3E51';
  for (const phone of sim.world.phones.values()) joinWifi(sim.world, phone, '@Tolvar-m3E51');
  for (const { documents } of sim.world.devices) documents.meshFault = false;
  const access = { host: Urls.kestro, sid: await kestroLogin('admin', 'pelvo', 0, { stop: false }) };
  await pair(access, (await findPairable(access)).routers);
  // The application was closed before the answer came.
  expect((await findPairable(access)).routers).toEqual([]);
  await pair(access, []);
});
