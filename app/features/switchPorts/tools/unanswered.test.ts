import { deviceNamed } from '#/components/switch/openedSwitch.fixture';
import { panelOf, portsOf } from '#/components/switch/panel';
import { type Fault, useFaultyLine } from '#/model/faultyLine.fixture';
import { signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import { readLayer3 } from './layer3/interfaces';
import { readLongReach, saveLongReach } from './longReach';
import { openedTool } from './openedTool.fixture';
import { readRoutes } from './staticRoutes/staticRoutes';

jest.mock('#/services/device/measurement', () => ({
  ...jest.requireActual('#/services/device/measurement'),
  ping: async () => ({ lossRate: 0 }),
}));

const sim = useSimulator({ speed: 100 });
const line = useFaultyLine(sim, '/lan');

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
});
afterEach(() => line.mend());

/** `fault` for each request to the switch that holds this text. */
const spoil = (text: string, fault: Fault, from = 0) => {
  let count = 0;
  line.fault = ({ route, data }) =>
    `${route} ${JSON.stringify(data)}`.includes(text) && count++ >= from ? fault : undefined;
};
const WRITE = '"devConfig.update","params":{"device":"mobile","module":"port_base"';

test('a switch that answers a ping has not taken its long reach for that', async () => {
  const params = await openedTool(sim, 'Core switch', false);
  const [a, b] = portsOf(panelOf(params)).slice(2, 4);
  if (!a || !b) throw new Error('no ports');
  const { ports } = deviceNamed(sim, 'Core switch');
  const speeds = () => [a, b].map(({ port }) => ports[port]?.setSpeed);

  spoil(WRITE, 'cut');
  await expect(saveLongReach(params, [a], [])).rejects.toThrow('Long reach could not be set');
  spoil(WRITE, 'lost');
  expect(await saveLongReach(params, [a], [])).toBe('done');
  expect(speeds()).toEqual(['10', 'auto']);
  spoil(WRITE, 'cut', 1);
  await expect(saveLongReach(params, [b], [a])).rejects.toThrow();
  line.mend();
  expect(speeds()).toEqual(['10', '10']);
  expect(await readLongReach(params, [a, b])).toEqual([a.port, b.port]);

  const smart = await openedTool(sim, 'Floor 1 switch', false);
  line.fault = () => 'cut';
  await expect(saveLongReach(smart, portsOf(panelOf(smart)).slice(2, 3), [])).rejects.toThrow();
});

test('a session that has ended is begun anew, and an empty list may be a record', async () => {
  const params = await openedTool(sim, 'Core switch', false);
  deviceNamed(sim, 'Core switch').sessions.clear();
  expect((await readLayer3(params, [])).l3ConfigList).toEqual([]);
  line.fault = () => ({ code: 0, data: { list: {} } });
  expect(await readLayer3(params, [])).toEqual({ l3ConfigList: [], vlanList: [], totalIpNum: 0 });
  expect(await readRoutes(params)).toEqual({ l3StaticRouteList: [] });
});
