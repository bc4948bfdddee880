/*
 * Checks, against a simulated world of accounts, networks and switches, what the user sees when a
 * port is acted on and where a change ends up. Each test signs in or keeps the earlier session,
 * opens a switch, picks a port and acts on it, then compares the open overlays, the navigation
 * calls or the simulated ports. The simulator, the faulty line and the overlay list are shared, so
 * the tests depend on their order and undo what the next one can't bear.
 */
import { renderHook } from '@testing-library/react-native';
import { deviceNamed, openedSwitch } from '#/components/switch/openedSwitch.fixture';
import { tellIfUnreachable } from '#/components/switch/switchPage';
import * as navigation from '#/core/navigation';
import { overlays } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { signIn } from '#/model/signIn.fixture';
import { portObjChangeToArray } from '#/model/switch/panelRows';
import { formOf } from '#/model/switch/portForm';
import { savePort } from '#/model/switch/savePort';
import { useSimulator } from '#/testing/simulator';
import { joinWifi } from '../../../../simulator/air';
import { restartPower } from './portActions';
import { switchInUse } from './switchInUse';

const sim = useSimulator({ speed: 50 });
const line = useFaultyLine(sim, '/');

const shown = () => overlays.list().map(({ entry }) => entry.kind);
/**
 * Presses the last button of the topmost alert. In the question of `restartPower` that is the
 * restart, since cancel comes first.
 */
const answer = () => {
  const { entry } = overlays.list().at(-1) ?? {};
  if (entry?.kind === 'alert') entry.buttons.at(-1)?.onPress?.();
};

test("until the switch has confirmed that a port's power restarts, the page can't be pressed", async () => {
  for (const way of ['log', 'debug'] as const) jest.spyOn(console, way).mockImplementation();
  await signIn();
  const { params, slots } = await openedSwitch(sim, 'Floor 1 switch', true);
  const port = portObjChangeToArray(await slots()).find(({ poeStatus }) => poeStatus === 'On');
  if (!port) throw new Error('It feeds nobody.');
  // Resolves with the overlays open at the moment the restart request arrives, so what
  // `Loading.show` put up is seen before `Loading.hide` removes it.
  const meanwhile = new Promise<string[]>((resolve) => {
    line.fault = ({ route }) => (route.includes('poe/restart') ? async () => resolve(shown()) : undefined);
  });
  // Pressing twice asks only once.
  const press = () => restartPower(switchInUse(params), port, true, () => {});
  await Promise.all([press(), press()]);
  expect(shown()).toEqual(['alert']);
  answer();
  expect(await meanwhile).toContain('element');
});

test("a user who may only look isn't asked whether to restart a port's power", async () => {
  // The fault set by the test before would otherwise still catch restart requests.
  line.mend();
  const guest = sim.world.accounts.find(({ account }) => account === 'colleague@example.com');
  const hotel = sim.world.networks.find(({ lnid }) => lnid === 'harborview0001');
  hotel?.shares.push({ accountId: guest?.id ?? 0, privilege: 'READ', shareCode: '', since: 0 });
  await signIn(guest?.account);
  const { params, slots } = await openedSwitch(sim, 'Floor 1 switch', true);
  // `restartPower` passes this network record to `mayAct`, so the share is noted here as well as
  // in the simulated world.
  Object.assign(params.network, { isShared: true, syncNimboStatus: 'SYNCOK' });
  const port = portObjChangeToArray(await slots()).find(({ poeStatus }) => poeStatus === 'On');
  if (!port) throw new Error('It feeds nobody.');
  // Leftover overlays would break the comparison below, which also fixes the length of the list.
  // The port is on and the switch counts as online, so `whyNoRestart` has no objection and the
  // message must come from the check of rights.
  for (const { id } of overlays.list()) overlays.close(id);
  await restartPower(switchInUse(params), port, true, () => {});
  expect(overlays.list().map(({ entry }) => entry)).toMatchObject([{ message: I18n.t('common.noPrermission') }]);
  await signIn();
});

test("a change isn't sent to an old switch in another network with the same address and password", async () => {
  const [ownDevice, otherDevice] = ['Floor 1 switch', 'Office switch'].map((name) => deviceNamed(sim, name));
  if (!ownDevice || !otherDevice) throw new Error('A switch is missing.');
  const join = (ssid: string) => {
    for (const phone of sim.world.phones.values()) joinWifi(sim.world, phone, ssid);
  };
  join('HarborView-Staff');
  ownDevice.software = otherDevice.software = 'X2P1, Release(01010101)';
  const { params, slots } = await openedSwitch(sim, 'Floor 1 switch', false);
  const device = switchInUse({
    ...params,
    network: { ...params.network, ssidList: [{ ssidName: 'HarborView-Staff' }] },
  });
  const port = portObjChangeToArray(await slots())[4];
  if (!port) throw new Error('It has no such port.');
  // The page was read from the first switch. From here on the same address, on the other Wi-Fi,
  // leads to the second one.
  otherDevice.ip = ownDevice.ip;
  join('MapleStreet');
  const isOn = () => otherDevice.ports.every(({ enabled }) => enabled);
  const form = formOf(port);
  // The rejection becomes a value, because the cases below pass it on several times.
  const failure = await savePort(device, port, form, { ...form, enable: false }).catch((error) => error);
  // Each screen goes back to the switch's page, if that is still open, so that the user is told only once.
  const nav = jest.spyOn(navigation, 'currentNav');
  const lead = jest.spyOn(navigation, 'back').mockReturnValue();
  const pageOf = (item: object) => ({ routeName: 'DevDetailInfo', params: { item } });
  for (const [pages, isLed] of [
    [[pageOf(device.item)], true],
    // It was opened from the page of an access point.
    [[pageOf({ serialNumber: 'AP' }), pageOf(device.item)], true],
    [[pageOf({ serialNumber: otherDevice.serialNumber })], false],
    [[], false],
  ] as const) {
    nav.mockReturnValue({ routes: [...pages, { routeName: 'Tool', key: 'tool' }] } as never);
    // Calls add up over the cases, and the last check of each compares the whole list.
    lead.mockClear();
    // What the user has typed in a form stays.
    expect(await tellIfUnreachable(device, failure, { isSaving: true })).toBe(isLed);
    // While this hook is mounted, the tool counts as having unsaved input: the result is the same,
    // but nobody is led back. After `unmount` the same call does lead back, once, from the route
    // with the key 'tool'.
    const unsaved = renderHook(() => navigation.useUnsaved('tool', () => {}));
    expect(await tellIfUnreachable(device, failure)).toBe(isLed);
    expect(lead).not.toHaveBeenCalled();
    unsaved.unmount();
    expect(await tellIfUnreachable(device, failure)).toBe(isLed);
    expect(lead.mock.calls).toEqual(isLed ? [[expect.objectContaining({ key: 'tool' })]] : []);
  }
  nav.mockRestore();
  lead.mockRestore();
  expect(failure.message).toContain('HarborView-Staff');
  // The form asked for `enable: false`, so a single disabled port here would mean that the change
  // had reached the other switch.
  expect(isOn()).toBe(true);
});
