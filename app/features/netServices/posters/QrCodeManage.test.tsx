/*
 * Renders the poster list against the simulated cloud and checks that its save button follows the
 * age of what was read. The button is enabled once the first read is done, disabled as soon as the
 * list is invalidated, and enabled again when the next read has ended.
 */
import { QueryClientProvider } from '@tanstack/react-query';
import { act, render, screen, waitFor } from '@testing-library/react-native';
import { queryClient } from '#/core/useRead';
import { networkOf, signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import { ssidsOf } from '../../../../simulator/cloud/smartScene';
import { postersKey } from './posters';
import { QrCodeManage } from './QrCodeManage';

const sim = useSimulator();

beforeAll(async () => {
  for (const name of ['log', 'debug', 'warn'] as const) jest.spyOn(console, name).mockImplementation();
  await signIn();
});
afterAll(() => queryClient.clear());

test('a poster can’t be saved until its Wi-Fi, whose password may have changed, is read again', async () => {
  const network = networkOf(sim, 'maplestreet001');
  const site = sim.world.networks.find(({ lnid }) => lnid === network.lnid);
  const [wifi] = site ? ssidsOf(sim.world, site) : [];
  if (!site || !wifi) throw new Error('There is no Wi-Fi.');
  site.documents.posters = [{ wlanId: Number(wifi.wlanId), confTemplate: 'simple' }];
  render(
    <QueryClientProvider client={queryClient}>
      <QrCodeManage network={network} fromNimbo />
    </QueryClientProvider>,
  );
  const save = () => screen.getByRole('button', { name: 'Save picture' });
  await waitFor(() => expect(save()).toBeEnabled());

  wifi.password = 'Changed-2027';
  // The callback returns undefined instead of the refetch's promise, so `act` doesn't wait for the
  // new read to finish. Otherwise the button could already be enabled again when the next line
  // expects it to be disabled.
  await act(async () => void queryClient.invalidateQueries({ queryKey: postersKey(network) }));
  expect(save()).toBeDisabled();
  await waitFor(() => expect(save()).toBeEnabled());
});
