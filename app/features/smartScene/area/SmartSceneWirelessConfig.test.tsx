/*
 * Tests the form of a Wi-Fi against a simulated cloud: when it can be saved, and what happens if a
 * save fails halfway, meets a colleague's change or outlasts the form. `line` changes the answers
 * to chosen requests until `mend` is called. A finished save shows as a call of `mockReplace`,
 * while alerts and toasts are read from the spied `overlays.show`. The tests share these mocks, so
 * the later ones clear the calls they count.
 */
import { QueryClientProvider } from '@tanstack/react-query';
import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { commonDelay } from '#/core/helpers/time';
import { overlays } from '#/core/overlays';
import { queryClient } from '#/core/useRead';
import { useFaultyLine, withShortTimeouts } from '#/model/faultyLine.fixture';
import { perpareCommonData } from '#/model/prepare/perpareCommonData';
import { readSceneSsids, readVlanPools } from '#/model/scene/smart/asking';
import { networkOf, signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import { newBusiness } from './openBusiness';
import { readPlan } from './readPlan';
import SmartSceneWirelessConfig from './SmartSceneWirelessConfig';
import { saveWifi } from './saveWifi';
import { visitorWifi } from './visitorWifi';

const mockReplace = jest.fn();
// Jest moves this call above the imports, and thus above `mockReplace`. The arrow function looks
// the mock up only when a screen is replaced; passing the mock directly would read it too early.
jest.mock('#/core/navigation', () => ({
  ...jest.requireActual('#/core/navigation'),
  replace: (...route: unknown[]) => mockReplace(...route),
}));
jest.mock('#/components/header/useHeader', () => ({ useHeader: () => {} }));
const mockWayBack = jest.fn();
jest.mock('#/components/screen/useWayBack', () => ({ useWayBack: (...way: unknown[]) => mockWayBack(...way) }));

const sim = useSimulator();
const line = useFaultyLine(sim);

beforeAll(async () => {
  for (const name of ['log', 'debug'] as const) jest.spyOn(console, name).mockImplementation();
  await signIn();
});
afterAll(() => queryClient.clear());

/**
 * Opens the form of the visitors' Wi-Fi, a new one for each `key`. `rejectLanVlanIds`: VLANs that can't reach the
 * others.
 */
const openVisitors = async (rejectLanVlanIds = [30]) => {
  const network = networkOf(sim, 'maplestreet001');
  const site = sim.world.networks.find(({ lnid }) => lnid === network.lnid);
  // Has to come before the lines below, which build the form from what the simulated cloud has. 30
  // is the visitors' VLAN, so `[30]` keeps them apart and `[]` lets them in.
  Object.assign(site?.documents ?? {}, { vlanAcl: { rejectLanVlanIds } });
  await perpareCommonData(network, true, false);
  const form = await visitorWifi(network);
  if (!form) throw new Error('There is no Wi-Fi for visitors.');
  const loadData = jest.fn();
  const params = { ...form, network, loadData };
  const draw = (key: string) => (
    <QueryClientProvider key={key} client={queryClient}>
      <SmartSceneWirelessConfig route={{ key, name: 'SmartSceneWirelessConfig', params }} />
    </QueryClientProvider>
  );
  return { network, ssidName: form.initState.wireCfg.ssidName, draw, loadData };
};

// With the guests blocked, an untouched form has nothing to save. If they can reach the other
// networks, the button is enabled although nobody has typed anything.
test.each([
  ['blocked from the other networks', [30], false],
  ['let into the other networks', [], true],
])('the Wi-Fi of guests who are %s: whether it can be saved unchanged', async (_, rejected, canSave) => {
  const { draw } = await openVisitors(rejected);
  render(draw('as it is'));
  const save = screen.getByRole('button', { name: 'Save' });
  if (canSave) expect(save).toBeEnabled();
  else expect(save).toBeDisabled();
});

test('after a half-made change, the old name can be saved again', async () => {
  const { network, ssidName, draw } = await openVisitors();
  const showOverlay = jest.spyOn(overlays, 'show').mockImplementation();
  render(draw('a'));
  const nameOfVlan = async () => (await readVlanPools(network, true)).find(({ vlanId }) => vlanId === 30)?.desc;
  fireEvent.changeText(screen.getByDisplayValue(ssidName), 'Lounge');
  // Fails only the step that writes the Wi-Fi; `undefined` lets the other requests through. The
  // VLAN has been renamed by then, so the change is half made: the VLAN is called Lounge, but the
  // Wi-Fi's new name was refused.
  line.fault = ({ method, route }) =>
    method === 'POST' && route.includes('network/ssid') ? { code: 9, msg: 'busy' } : undefined;
  fireEvent.press(screen.getByText('Save'));
  await waitFor(() =>
    expect(showOverlay.mock.calls).toMatchObject([[{ kind: 'alert', message: expect.stringContaining('busy') }]]),
  );
  expect(await nameOfVlan()).toBe('Lounge');

  line.mend();
  // The form shows again what it opened with, but the VLAN still has the new name, so this must
  // not count as unchanged.
  fireEvent.changeText(screen.getByDisplayValue('Lounge'), ssidName);
  expect(mockWayBack).toHaveBeenLastCalledWith(expect.anything(), 'halfMade');
  fireEvent.press(await screen.findByText('Save'));
  await waitFor(() => expect(mockReplace).toHaveBeenCalled(), { timeout: 9000 });
  expect(await nameOfVlan()).toBe(ssidName);
}, 15000);

test('a new Wi-Fi whose VLAN and addresses a colleague has taken meanwhile gets others', async () => {
  const network = networkOf(sim, 'maplestreet001');
  await perpareCommonData(network, true, false);
  const plan = await readPlan(network);
  const initState = newBusiness(network, plan, 'wireless');
  const context = { allItemList: [], networkVlanDhcpList: plan.vlans, wanVlanList: [] };
  const params = { ...context, network, isEdit: false, initState };
  const theirs = { ...initState, wireCfg: { ...initState.wireCfg, ssidName: 'Theirs' } };
  // Saved after `plan` was read, so the form below still takes the same VLAN and addresses for
  // free.
  await withShortTimeouts(() => saveWifi({ ...params, initState: theirs }, theirs, {}, {}));

  const showOverlay = jest.spyOn(overlays, 'show').mockImplementation();
  showOverlay.mockClear();
  render(
    <QueryClientProvider client={queryClient}>
      <SmartSceneWirelessConfig route={{ key: 'new', name: 'SmartSceneWirelessConfig', params }} />
    </QueryClientProvider>,
  );
  const { ipaddr } = initState.ipRange;
  fireEvent.press(await screen.findByText('Save'));
  // The first save is refused with a message that names the other Wi-Fi, and the form stays open
  // for new values.
  const taken = expect.objectContaining({ message: expect.stringContaining('Theirs') });
  await waitFor(() => expect(showOverlay).toHaveBeenCalledWith(taken), { timeout: 9000 });
  // Only a `replace` from here on counts, so the last line needs the second save to succeed.
  mockReplace.mockClear();
  fireEvent.changeText(screen.getByDisplayValue(initState.vlan), '77');
  fireEvent.changeText(screen.getByDisplayValue(ipaddr), '192.168.77.1');
  // A press on a disabled button does nothing, so the test waits until the form accepts both new
  // values.
  await waitFor(() => expect(screen.getByRole('button', { name: 'Save' })).toBeEnabled());
  fireEvent.press(screen.getByText('Save'));
  await waitFor(() => expect(mockReplace).toHaveBeenCalled(), { timeout: 9000 });
}, 30000);

test('a form is locked while its change waits for the devices, and another one keeps what is typed there', async () => {
  mockReplace.mockClear();
  const { network, ssidName, draw, loadData } = await openVisitors();
  const showOverlay = jest.spyOn(overlays, 'show').mockReturnValue({ close: () => {}, update: () => {} } as never);
  const device = sim.world.devices.find(({ networkId }) => networkId === network.lnid);
  // The log says each time that the device is still at work, so the save keeps waiting until
  // `line.mend()`.
  const running = { id: 1, devSn: device?.serialNumber, status: 'RUNNING', createTime: Date.now() };
  line.fault = ({ route }) => (/exec_device_log/.test(route) ? { code: 0, execDevLogs: [running] } : undefined);

  render(draw('first'));
  fireEvent.changeText(screen.getByDisplayValue(ssidName), 'Lounge');
  showOverlay.mockClear();
  fireEvent.press(screen.getByText('Save'));
  await waitFor(() => expect(showOverlay).toHaveBeenCalledWith(expect.objectContaining({ kind: 'toast' })));
  expect(screen.getByDisplayValue('Lounge').props.editable).toBe(false);
  // Leaves the form while its save is still waiting. The second form gets the same `params`, so
  // both share `loadData`, and the one expected call comes from the first.
  screen.unmount();
  render(draw('second'));
  fireEvent.changeText(screen.getByDisplayValue(ssidName), 'Roof');
  line.mend();
  // The network's page hears of it, although the user has left the form before it was saved.
  await waitFor(() => expect(loadData).toHaveBeenCalledTimes(1), { timeout: 9000 });
  expect((await readSceneSsids(network)).map((ssid) => ssid.ssidName)).toContain('Lounge');
  // Leaves time for late effects of the first save, which must neither replace the screen nor
  // overwrite what is typed in the second form.
  await commonDelay(4000);
  expect(screen.getByDisplayValue('Roof')).toBeTruthy();
  expect(mockReplace).not.toHaveBeenCalled();
}, 40000);
