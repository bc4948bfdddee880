import { QueryClientProvider } from '@tanstack/react-query';
import { render, screen } from '@testing-library/react-native';
import { queryClient } from '#/core/useRead';
import { notePhoneUpgrade } from '#/model/devices/phoneUpgrades';
import { networkOf, signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import NetDevInfo from './NetDevInfo';

jest.mock('#/components/header/useHeader', () => ({ useHeader: () => {} }));
/** Without a layout, only the first rows would be drawn. */
jest.mock('#/components/screen/LongRows', () => ({
  LongRows: ({ data, renderRow }: { data: object[]; renderRow: (row: object) => unknown }) => data.map(renderRow),
}));

const sim = useSimulator();

test('devices that install firmware are not called offline, others are', async () => {
  jest.spyOn(console, 'log').mockImplementation();
  await signIn();
  const office = networkOf(sim, 'maplestreet001');
  const [updated, failed] = sim.world.devices.filter(({ networkId }) => networkId === office.lnid).slice(-2);
  for (const device of [updated, failed]) Object.assign(device ?? {}, { status: 'OFF' });
  notePhoneUpgrade(office.lnid, `${updated?.serialNumber}`);
  render(
    <QueryClientProvider client={queryClient}>
      <NetDevInfo route={{ key: 'a', name: 'NetDevInfo', params: { network: office, fromNimbo: true } }} />
    </QueryClientProvider>,
  );
  await screen.findByText(`Installing the new firmware: ${updated?.hostName}`);
  expect(screen.getByText(`Offline: ${failed?.hostName}`)).toBeTruthy();
  expect(screen.getAllByText('Updating')).toHaveLength(1);
  queryClient.clear();
});
