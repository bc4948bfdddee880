import { QueryClientProvider } from '@tanstack/react-query';
import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { queryClient } from '#/core/useRead';
import { wifiKey } from '#/model/readKeys';
import { formatHomeWifiConfig, type HomeWifiGroup } from '#/model/settings/wirelessConfigApi';
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { Ssid } from '#/services/device/wireless';
import { useSimulator } from '#/testing/simulator';
import { readWifi } from './changeWifis';
import HomeWifiConfig from './HomeWifiConfig';

jest.mock('#/components/header/useHeader', () => ({ useHeader: () => {} }));
jest.mock('#/components/screen/useWayBack', () => ({ useWayBack: () => undefined }));
const mockLeave = jest.fn();
jest.mock('./leaveWifi', () => ({ leaveWifi: () => mockLeave() }));

const sim = useSimulator({ edition: 'homeIntl', speed: 20 });
afterAll(() => queryClient.clear());

test('the form shows what another user has changed meanwhile, until it is edited', async () => {
  for (const name of ['log', 'debug'] as const) jest.spyOn(console, name).mockImplementation();
  await signIn('owner@example.com');
  const network = networkOf(sim, 'birchroad00007');
  const ssidConfigList = formatHomeWifiConfig(await readWifi(network, true));
  const [ssidConfig] = ssidConfigList as [HomeWifiGroup];
  const storedSsid = (): Ssid =>
    sim.world.lans
      .find(({ id }) => id === 'home')
      ?.documents.wireless.ssidList.find(({ wlanId }: Ssid) => `${wlanId}` === '1');

  storedSsid().password = 'Sofia-2026';
  const params = { network, fromNimbo: true, ssidConfig, ssidConfigList };
  render(
    <QueryClientProvider client={queryClient}>
      <HomeWifiConfig route={{ key: 'form', name: 'HomeWifiConfig', params }} />
    </QueryClientProvider>,
  );
  await screen.findByDisplayValue('Sofia-2026');

  fireEvent.changeText(screen.getByDisplayValue('BirchRoad7'), 'Birchwood');
  storedSsid().password = 'Sofia-2027';
  await queryClient.invalidateQueries({ queryKey: wifiKey(network) });
  fireEvent.press(screen.getByText('Save'));
  await waitFor(() => expect(mockLeave).toHaveBeenCalled(), { timeout: 9000 });
  expect(storedSsid()).toMatchObject({ ssidName: 'Birchwood', password: 'Sofia-2027' });
}, 20000);
