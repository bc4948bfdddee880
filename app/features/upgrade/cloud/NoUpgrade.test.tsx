import { QueryClientProvider } from '@tanstack/react-query';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { formatTimezoneTime } from '#/core/helpers/timezone';
import { type AlertButton, overlays } from '#/core/overlays';
import { queryClient } from '#/core/useRead';
import { explainOffline } from '#/model/devices/sentAway';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { networkOf, signIn } from '#/model/signIn.fixture';
import { withTenant } from '#/services/cloud/tenants';
import { useSimulator } from '#/testing/simulator';
import { beginUpgrade } from './beginUpgrade';
import { dayOf } from './cloudUpgradeApi';
import { updateAllIn } from './cloudUpgradeApiIntl';
import NoUpgrade from './NoUpgrade';
import UpgradeDevice from './UpgradeDevice';
import UpgradeDeviceIntl from './UpgradeDeviceIntl';
import Upgrading from './Upgrading';

jest.mock('#/core/storage/untilDone', () => ({ untilDone: () => () => {} }));
jest.mock('#/components/header/useHeader', () => ({ useHeader: () => {} }));
jest.mock('./CardList', () => ({ CardList: ({ above }: { above: unknown }) => above }));

const sim = useSimulator({ speed: 300 });
const line = useFaultyLine(sim);
const UP_TO_DATE = /^Everything is up to date|^The devices that are online run/;

beforeAll(async () => {
  for (const name of ['log', 'debug'] as const) jest.spyOn(console, name).mockImplementation();
  await signIn();
});
afterEach(() => queryClient.clear());

test.each([
  ['some', 'maplestreet001', 1, ['The devices that are online run the firmware that the cloud recommends.']],
  ['all', 'cedarlane00001', 2, []],
])('devices that are offline are not called up to date: %s', async (_, lnid, count, verdicts) => {
  const devices = sim.world.devices.filter(({ networkId }) => networkId === lnid);
  for (const device of devices.slice(-count)) device.status = 'OFF';
  const params = { network: networkOf(sim, lnid), fromNimbo: true };
  render(
    <QueryClientProvider client={queryClient}>
      <NoUpgrade route={{ key: 'a', name: 'NoUpgrade', params }} />
    </QueryClientProvider>,
  );
  expect(await screen.findByText(new RegExp(`^${count} devices? (is|are) offline`))).toBeTruthy();
  expect(screen.queryAllByText(UP_TO_DATE).map(({ props }) => props.children)).toEqual(verdicts);
});

test('once nothing is planned any more, the user can upgrade all devices', async () => {
  const params = { network: networkOf(sim, 'harborview0001'), fromNimbo: true, isScheduleJob: true };
  render(
    <QueryClientProvider client={queryClient}>
      <UpgradeDevice route={{ key: 'f', name: 'UpgradeDevice', params }} />
    </QueryClientProvider>,
  );
  fireEvent.press(await screen.findByRole('button', { name: 'Firmware upgrade' }));
  expect(await screen.findByText(/^[1-9]\d* devices selected/)).toBeTruthy();
});

test('a planned upgrade is shown by the phone’s clock', async () => {
  const network = { ...networkOf(sim, 'harborview0001'), timezone: 'GMT-09:30' };
  const start = dayOf(true).hour(14);
  const day = start.format('YYYY-MM-DD');
  await beginUpgrade(network, () => updateAllIn(network.nimboGroupId, true, start.hour(), day), true);
  render(
    <QueryClientProvider client={queryClient}>
      <UpgradeDeviceIntl
        route={{ key: 'd', name: 'UpgradeDevice', params: { network, fromNimbo: true, isScheduleJob: true } }}
      />
    </QueryClientProvider>,
  );
  await screen.findByText(`Planned for ${day} around 2 pm`);
  const projectTime = formatTimezoneTime(start.valueOf(), network.timezone, 'text');
  expect(screen.getByText(new RegExp(`^Project's time: ${projectTime}`))).toBeTruthy();
  expect(screen.getByRole('button', { name: 'Call off' })).toBeEnabled();

  // Another user calls it off.
  Object.assign(sim.world.networks.find(({ lnid }) => lnid === network.lnid)?.documents ?? {}, { upgradeJobs: [] });
  void queryClient.invalidateQueries();
  await screen.findByText('Nothing is planned any more');
  fireEvent.press(screen.getByRole('button', { name: 'Firmware upgrade' }));
  await screen.findByRole('button', { name: 'Upgrade now' });
});

test('if a planned upgrade can’t begin at once, the user reads why, and in another sentence that it is called off', async () => {
  const network = networkOf(sim, 'harborview0001');
  const day = dayOf(true).format('YYYY-MM-DD');
  await beginUpgrade(network, () => updateAllIn(network.nimboGroupId, true, 4, day), true);
  const shown = jest.spyOn(overlays, 'show').mockReturnValue({} as never);
  const params = { network, fromNimbo: true, isScheduleJob: true };
  render(
    <QueryClientProvider client={queryClient}>
      <UpgradeDeviceIntl route={{ key: 'e', name: 'UpgradeDevice', params }} />
    </QueryClientProvider>,
  );
  const button = await screen.findByRole('button', { name: 'Upgrade now' });
  await waitFor(() => expect(button).toBeEnabled());
  fireEvent.press(button);
  line.fault = ({ route }) => (route.includes('condition') ? { code: 7, msg: 'Cloud is full' } : undefined);
  const question = shown.mock.lastCall?.[0] as { buttons: AlertButton[] };
  act(() => question.buttons.at(-1)?.onPress?.());
  const message = expect.stringMatching(/^The upgrade did not start: Cloud is full\nThe planned upgrade is called off/);
  await waitFor(() => expect(shown).toHaveBeenCalledWith(expect.objectContaining({ message })), { timeout: 15000 });
  shown.mockRestore();
  line.mend();
}, 20000);

test('a failed upgrade is named where the next one begins', async () => {
  const network = networkOf(sim, 'harborview0001');
  const room = sim.world.devices.find(({ serialNumber }) => serialNumber === 'QKKIV00001019');
  Object.assign(room?.documents ?? {}, { firmware: 'kept' });
  expect(await withTenant(network, () => updateAllIn(network.nimboGroupId))).toMatchObject({ success: true });
  await sim.world.clock.wait(140 * 1000);
  render(
    <QueryClientProvider client={queryClient}>
      <UpgradeDeviceIntl
        route={{ key: 'b', name: 'UpgradeDevice', params: { network, fromNimbo: true, isScheduleJob: false } }}
      />
    </QueryClientProvider>,
  );
  expect(await screen.findByText('The last upgrade failed on 1 device.')).toBeTruthy();
});

test('once the user has seen an upgrade end, devices that go offline are not called updating', async () => {
  const counts = { onlineCount: 3, offlineCount: 0, totalCount: 3 };
  const network = {
    ...networkOf(sim, 'harborview0001'),
    layers: [],
    productTypeCountList: [{ productType: 'KIV', iconName: '', ...counts }],
  };
  const taskOfMissing = () => explainOffline(network, { onlineCount: 2, offlineCount: 1, totalCount: 3 }).task;
  await beginUpgrade(network, () => updateAllIn(network.nimboGroupId));
  expect(taskOfMissing()).toBe('updating');
  await sim.world.clock.wait(140 * 1000);
  const params = { network, fromNimbo: true, isScheduleUpgrade: false };
  render(
    <QueryClientProvider client={queryClient}>
      <Upgrading route={{ key: 'c', name: 'Upgrading', params }} />
    </QueryClientProvider>,
  );
  await waitFor(() => expect(taskOfMissing()).toBeUndefined(), { timeout: 10000 });
});
