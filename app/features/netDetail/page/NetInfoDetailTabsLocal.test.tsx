/*
 * Renders the on-site page against a simulated network whose line is cut, and checks that the page
 * opens by itself once the line is mended. The restart is noted while the line still works. Then
 * the test passes through the stages in order: the text about the restart, the reason for the
 * failure, a further attempt under way, and the open page. The limits are long because the page
 * asks again in real time.
 */
import { QueryClientProvider } from '@tanstack/react-query';
import { render, screen, waitFor } from '@testing-library/react-native';
import { queryClient } from '#/core/useRead';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { onSite, signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import NetInfoDetailTabsLocal from './NetInfoDetailTabsLocal';
import { followRestart } from './restarts';

/**
 * Being called is the sign that the phone was let in. The arrow in the mock reads this constant
 * only when the page is drawn, as Jest lifts the mock above it.
 */
const mockOpened = jest.fn(() => null);
jest.mock('./NetworkPage', () => ({ NetworkPage: () => mockOpened() }));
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

test('whoever waits for a restart is let in once the main device answers', async () => {
  const network = await onSite(sim, 'maplestreet001');
  await followRestart(network);
  line.fault = () => 'cut';
  const params = { network, localOnly: true, fromNimbo: false };
  render(
    <QueryClientProvider client={queryClient}>
      <NetInfoDetailTabsLocal route={{ key: 'a', name: 'NetInfoDetailTabsLocal', params }} />
    </QueryClientProvider>,
  );
  await screen.findByText(/^The devices are restarting/, {}, { timeout: 10000 });
  expect(mockOpened).not.toHaveBeenCalled();
  // While it is looked again the page stays as it is.
  const reason = /^The phone can't reach the device/;
  await screen.findByText(reason);
  // More requests than this prove that a new attempt has begun without a press on the button.
  const { length } = line.asked;
  // Failing only after a second keeps that attempt open long enough to look at the page meanwhile.
  line.fault = () => new Promise((resolve) => setTimeout(resolve, 1000, 'cut'));
  await waitFor(() => expect(line.asked.length).toBeGreaterThan(length), { timeout: 10000 });
  screen.getByText(reason);
  line.mend();
  await waitFor(() => expect(mockOpened).toHaveBeenCalled(), { timeout: 15000 });
}, 30000);
