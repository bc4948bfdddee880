import { QueryClientProvider } from '@tanstack/react-query';
import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { overlays } from '#/core/overlays';
import { queryClient } from '#/core/useRead';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { onSite, signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import NetIPTVSet from './NetIPTVSet';

jest.mock('@react-navigation/native', () => ({
  ...jest.requireActual('@react-navigation/native'),
  useIsFocused: () => true,
}));
jest.mock('#/components/header/useHeader', () => ({ useHeader: () => {} }));

const sim = useSimulator();
const line = useFaultyLine(sim, '/lan');

beforeAll(async () => {
  for (const name of ['log', 'debug'] as const) jest.spyOn(console, name).mockImplementation();
  sim.world.newPhone.ssid = 'MapleStreet';
  await signIn();
});
afterAll(() => queryClient.clear());

test('a save that fails is told also to who has left the page', async () => {
  const network = await onSite(sim, 'maplestreet001');
  const show = jest.spyOn(overlays, 'show').mockImplementation();
  const page = render(
    <QueryClientProvider client={queryClient}>
      <NetIPTVSet route={{ key: 'a', name: 'NetIPTVSet', params: { network } }} />
    </QueryClientProvider>,
  );
  const save = await screen.findByText('Save');
  line.fault = () => 'cut';
  fireEvent.press(save);
  page.unmount();
  await waitFor(() => expect(show.mock.calls).toMatchObject([[{ kind: 'alert', title: 'Not saved' }]]));
});
