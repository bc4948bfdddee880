/*
 * Tests the alarm switches, from the grouping of types to what `switchAlarms` writes to a
 * simulated cloud. The last test compares a second reading of the cloud's switches with the first,
 * so its steps depend on their order.
 */
import { I18n } from '#/core/text/I18n';
import { getWarningSwitch } from '#/features/notices';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { hasProgramsOf, initSmartScene } from '#/model/scene/smart/initSmartScene';
import { networkOf, signIn } from '#/model/signIn.fixture';
import { updateGroupWarn } from '#/services/cloud/monitor';
import { useSimulator } from '#/testing/simulator';
import { alarmKindsOf } from './alarmKinds';
import { switchAlarms } from './switchAlarms';

const sim = useSimulator();
const line = useFaultyLine(sim);

const switchOf = (warnType: number, warnEnable: boolean) => ({
  warnType,
  warnEnable,
  warnWxEnable: false,
  warnEmailEnable: false,
});

test('types of one kind share a switch, and those without a kind have one, too', () => {
  expect(
    alarmKindsOf([
      switchOf(7003, true),
      switchOf(7004, false),
      switchOf(1001, true),
      switchOf(12042, false),
      switchOf(8003, true),
    ]),
  ).toEqual([
    { name: 'offline', types: [1001], state: 'on' },
    { name: 'switches', types: [7003, 7004], state: 'partly' },
    { name: 'dhcp', types: [12042], state: 'off' },
    { name: 'other', types: [8003], state: 'on' },
  ]);
});

test('each kind has its texts', () => {
  // Types 0 to 19999 include every number in `kinds`, up to 16001, and leave some for `other`, so
  // each kind turns up.
  const all = Array.from({ length: 20000 }, (_, type) => switchOf(type, true));
  const texts = alarmKindsOf(all).flatMap(({ name }) => [I18n.t(`alarms.${name}`), I18n.t(`alarms.${name}Note`)]);
  expect(texts.filter((text) => text.includes('alarms.'))).toEqual([]);
});

test('alarms are sent as before when switched on again, or in all ways if none was on; half an answer is refused', async () => {
  for (const level of ['log', 'debug'] as const) jest.spyOn(console, level).mockImplementation(() => {});
  await signIn();
  const network = networkOf(sim, 'maplestreet001');
  const read = () => getWarningSwitch(network.nimboGroupId);
  const { data: before = [] } = await read();
  const [offline] = before;
  if (offline) await updateGroupWarn(network, [{ ...offline, warnEmailEnable: true }]);
  await initSmartScene(network, true);
  // Has to hold first, or the same check after the switching would prove nothing.
  expect(hasProgramsOf(network, true)).toBe(true);
  // Off, then on: 1001 still has mail after the first pass, so its ways stay as they are. A type
  // with no way left gets mail and WeChat, as expected of 7003.
  for (const isOn of [false, true]) await switchAlarms(network, [1001, 7003], isOn);
  expect((await read()).data).toEqual([
    { ...offline, warnEmailEnable: true },
    { ...before[1], warnType: 7003, warnWxEnable: true, warnEmailEnable: true },
    ...before.slice(2),
  ]);
  // The network's page asks again which of its programmes are in use.
  expect(hasProgramsOf(network, true)).toBe(false);
  // Only reading is disturbed: the answer lacks its list, which must not pass for an empty one.
  line.fault = ({ method }) => (method === 'GET' ? { code: 0 } : undefined);
  await expect(switchAlarms(network, [1001], false)).rejects.toThrow();
});
