/*
 * Renders the DHCP snooping screen with the app's store and query client on a simulated network,
 * and follows one switch from the first press to the saved setting. Turning it on without a
 * trusted port has to bring a warning and leave the switch unchanged. Choosing a port and saving
 * writes to the simulator, and deselecting that port brings the warning back.
 */
import { QueryClientProvider } from '@tanstack/react-query';
import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { Provider } from 'react-redux';
import { store } from '#/core/store/store';
import { queryClient } from '#/core/useRead';
import { networkOf, signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import { switchSettingsOf } from '../../../../simulator/site/switches';
import type { Device } from '../../../../simulator/world';
import DhcpSnooping from './DhcpSnooping';

jest.mock('#/components/header/useHeader', () => ({ useHeader: () => {} }));
jest.mock('#/components/screen/useWayBack', () => ({ useWayBack: () => () => {} }));
jest.mock('./useLeaveWhenCanceled', () => ({ useLeaveWhenCanceled: () => {} }));

// Shortens waits by the speed of the simulated clock.
jest.mock('#/core/helpers/time', () => ({
  ...jest.requireActual('#/core/helpers/time'),
  commonDelay: (ms: number) => new Promise((resolve) => setTimeout(resolve, ms / 100)),
}));

const sim = useSimulator({ speed: 100 });

beforeAll(async () => {
  for (const level of ['log', 'debug'] as const) jest.spyOn(console, level).mockImplementation(() => {});
  await signIn();
});
// The client is shared by the app's modules; clearing it drops cached queries and their timers,
// which could keep jest from ending.
afterAll(() => queryClient.clear());

test('below all switches the user reads which one trusts no port, also if he has just deselected the last', async () => {
  const device = sim.world.devices.find(({ hostName }) => hostName === 'Floor 1 switch') as Device;
  device.parentSn = '';
  const { snooping } = switchSettingsOf(device);
  const params = { network: networkOf(sim, 'harborview0001'), fromNimbo: true };
  render(
    <Provider store={store}>
      <QueryClientProvider client={queryClient}>
        <DhcpSnooping route={{ key: 'snooping', name: 'DhcpSnooping', params }} />
      </QueryClientProvider>
    </Provider>,
  );
  // Reads and saves go through the simulator and may outlast the library's short default. The
  // test's own limit of 60 s leaves room for several such waits.
  const patience = { timeout: 20000 };
  const control = await screen.findByRole('switch', { name: 'Floor 1 switch' }, patience);
  await waitFor(() => expect(screen.getAllByRole('switch')).toHaveLength(5), patience);
  fireEvent.press(control);
  const warning = /^No port is trusted at Floor 1 switch/;
  await screen.findByText(warning, {}, patience);
  // Among the switches it would push away those below.
  const texts = screen.getAllByText(/^Floor 3 switch$|^No port is trusted/).map(({ props }) => props.children);
  // Matches come in the order of the tree, so the warning stands below the last switch although it
  // is about Floor 1.
  expect(texts).toEqual(['Floor 3 switch', expect.stringMatching(warning)]);
  expect(snooping.enable).toBe(false);

  const pressPort = () => fireEvent.press(screen.getByRole('checkbox', { name: /^3,/ }));
  pressPort();
  fireEvent.press(await screen.findByText('Save'));
  await waitFor(() => expect(screen.queryByText(warning)).not.toBeOnTheScreen(), patience);
  // Until it is saved, ports can't be pressed.
  await waitFor(() => expect(control).not.toBeBusy(), patience);
  // Ports count from 0 at the switch: the one labelled 3 is saved as 2.
  expect(switchSettingsOf(device).snooping).toMatchObject({ enable: true, ports: [2] });
  // The second press deselects the only trusted port, and the warning must return before anything
  // is saved.
  pressPort();
  await screen.findByText(warning, {}, patience);
}, 60000);
