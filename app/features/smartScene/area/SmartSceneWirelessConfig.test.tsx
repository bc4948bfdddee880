import { QueryClientProvider } from '@tanstack/react-query';
import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { overlays } from '#/core/overlays';
import { queryClient } from '#/core/useRead';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { perpareCommonData } from '#/model/prepare/perpareCommonData';
import { readVlanPools } from '#/model/scene/smart/asking';
import { networkOf, signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import SmartSceneWirelessConfig from './SmartSceneWirelessConfig';
import { visitorWifi } from './visitorWifi';

const mockReplace = jest.fn();
jest.mock('#/core/navigation', () => ({
  ...jest.requireActual('#/core/navigation'),
  replace: (...route: unknown[]) => mockReplace(...route),
}));
jest.mock('#/components/header/useHeader', () => ({ useHeader: () => {} }));

const sim = useSimulator();
const line = useFaultyLine(sim);

beforeAll(async () => {
  for (const name of ['log', 'debug'] as const) jest.spyOn(console, name).mockImplementation();
  await signIn();
});
afterAll(() => queryClient.clear());

test('who wants the old name again after half a change can save that', async () => {
  const network = networkOf(sim, 'maplestreet001');
  await perpareCommonData(network, true, false);
  const form = await visitorWifi(network);
  if (!form) throw new Error('There is no Wi-Fi for visitors.');
  const shown = jest.spyOn(overlays, 'show').mockImplementation();
  const params = { ...form, network };
  render(
    <QueryClientProvider client={queryClient}>
      <SmartSceneWirelessConfig route={{ key: 'a', name: 'SmartSceneWirelessConfig', params }} />
    </QueryClientProvider>,
  );
  const nameOfVlan = async () => (await readVlanPools(network, true)).find(({ vlanId }) => vlanId === 30)?.desc;
  const { ssidName } = form.initState.wireCfg;
  fireEvent.changeText(screen.getByDisplayValue(ssidName), 'Lounge');
  line.fault = ({ method, route }) =>
    method === 'POST' && route.includes('network/ssid') ? { code: 9, msg: 'busy' } : undefined;
  fireEvent.press(screen.getByText('Save'));
  await waitFor(() => expect(shown.mock.calls).toMatchObject([[{ kind: 'alert', message: 'busy' }]]));
  expect(await nameOfVlan()).toBe('Lounge');

  line.mend();
  fireEvent.changeText(screen.getByDisplayValue('Lounge'), ssidName);
  fireEvent.press(await screen.findByText('Save'));
  // Somebody looks a moment later whether a colleague was there, too.
  await waitFor(() => expect(mockReplace).toHaveBeenCalled(), { timeout: 9000 });
  expect(await nameOfVlan()).toBe(ssidName);
}, 15000);
