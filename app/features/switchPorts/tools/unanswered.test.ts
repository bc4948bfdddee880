/*
 * Checks how the long-reach, layer-3 and static-route tools cope with lost answers, cut requests,
 * an ended session and empty lists. The tests share one simulator and one faulty line: a test sets
 * `line.fault` to a function that picks the fault for a request, runs a tool on the core switch,
 * then looks at the result or at the simulated ports.
 */
import { deviceNamed } from '#/components/switch/openedSwitch.fixture';
import { panelOf, portsOf } from '#/components/switch/panel';
import { HalfMade } from '#/core/changes/ensureSuccess';
import { type Fault, useFaultyLine } from '#/model/faultyLine.fixture';
import { signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import { readLayer3 } from './layer3/interfaces';
import { saveLongReach } from './longReach';
import { openedTool } from './openedTool.fixture';
import { readRoutes } from './staticRoutes/staticRoutes';

const sim = useSimulator({ speed: 100 });
const line = useFaultyLine(sim, '/lan');

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
});
afterEach(() => line.mend());

/** Answers each request that contains this text with `fault`, after the first `from`. */
const spoil = (text: string, fault: Fault, from = 0) => {
  let count = 0;
  // `&&` counts just the requests that contain the text. With `from` = 1 the first match passes
  // and later ones get the fault.
  line.fault = ({ route, data }) =>
    `${route} ${JSON.stringify(data)}`.includes(text) && count++ >= from ? fault : undefined;
};
/**
 * Matched against `JSON.stringify` output, so the order of the keys and the lack of spaces matter.
 */
const WRITE = '"devConfig.update","params":{"device":"mobile","module":"port_base"';

test('a lost answer is no failure, and after a cut the other ports keep their long reach', async () => {
  const params = await openedTool(sim, 'Core switch', false);
  const [a, b] = portsOf(panelOf(params)).slice(2, 4);
  if (!a || !b) throw new Error('no ports');
  spoil(WRITE, 'lost');
  await saveLongReach(params, [a], []);
  // Replaces the earlier fault and starts a new count: the first port write passes, the next is
  // cut.
  spoil(WRITE, 'cut', 1);
  await expect(saveLongReach(params, [b], [a])).rejects.toThrow();
  line.mend();
  const { ports } = deviceNamed(sim, 'Core switch');
  expect([a, b].map(({ port }) => ports[port]?.setSpeed)).toEqual(['10', '10']);
});

test('a save isn’t called unsent once the first ports have long reach', async () => {
  const params = await openedTool(sim, 'Core switch', false);
  const [a, b] = portsOf(panelOf(params)).slice(4, 6);
  if (!a || !b) throw new Error('no ports');
  await saveLongReach(params, [a], []);
  const { ports } = deviceNamed(sim, 'Core switch');
  // Depends on the simulated port, not on a count: requests pass until `b` has its new speed, then
  // they are cut.
  line.fault = () => (ports[b.port]?.setSpeed === '10' ? 'cut' : undefined);
  await expect(saveLongReach(params, [b], [a])).rejects.toThrow(HalfMade);
});

test('an ended session is renewed, and an empty list may be a record', async () => {
  const params = await openedTool(sim, 'Core switch', false);
  deviceNamed(sim, 'Core switch').sessions.clear();
  expect((await readLayer3(params, [])).l3ConfigList).toEqual([]);
  // Answers with an object where the readers expect a list; they have to turn it into empty
  // arrays.
  line.fault = () => ({ code: 0, data: { list: {} } });
  expect(await readLayer3(params, [])).toEqual({ l3ConfigList: [], vlanList: [], totalIpNum: 0 });
  expect(await readRoutes(params)).toEqual({ l3StaticRouteList: [] });
});
