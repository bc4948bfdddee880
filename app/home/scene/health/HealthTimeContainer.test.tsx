import { QueryClientProvider } from '@tanstack/react-query';
import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { overlays } from '#/core/overlays';
import { queryClient } from '#/core/useRead';
import { networkOf, signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import HealthTimeContainer from './HealthTimeContainer';
import { getPowerIsOpen } from './healthModeApi';
import { setHealthTimes } from './healthTimes';
import { QUIET_HOURS } from './kinds';

jest.mock('#/components/header/useHeader', () => ({ useHeader: () => {} }));
jest.mock('#/components/screen/useWayBack', () => ({ useWayBack: () => () => {} }));

const sim = useSimulator();
afterAll(() => queryClient.clear());

test('hours that another user has changed stay, however often the button is pressed', async () => {
  for (const name of ['log', 'debug'] as const) jest.spyOn(console, name).mockImplementation();
  await signIn('owner@example.com');
  const network = networkOf(sim, 'birchroad00007');
  queryClient.setQueryData(['health', network.lnid, QUIET_HOURS], {});
  const ruleInfo = { type: 'cycle', time: { mon: [['06:00', '22:00']] } } as const;
  const params = { network, setType: QUIET_HOURS, ruleInfo } as never;
  render(
    <QueryClientProvider client={queryClient}>
      <HealthTimeContainer route={{ key: 'hours', name: 'HealthTimeContainer', params }} />
    </QueryClientProvider>,
  );
  const colleaguesTime = { sun: [['08:00', '21:30']] } satisfies { sun: [string, string][] };
  await setHealthTimes(network, QUIET_HOURS, colleaguesTime);
  for (let press = 0; press < 2; press++) {
    fireEvent.press(await screen.findByText('Use these hours'));
    await waitFor(() => expect(overlays.list()).toHaveLength(1));
    overlays.close(overlays.list()[0]?.id ?? 0);
  }
  expect(await getPowerIsOpen(network)).toEqual({ time: colleaguesTime });
});
