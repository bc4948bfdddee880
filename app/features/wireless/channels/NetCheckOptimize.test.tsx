/*
 * Renders the report page against a simulator, presses one entry and checks which page opens and
 * with what parameters. Navigation is replaced by a recorder, so no other screen is rendered.
 */
import { QueryClientProvider } from '@tanstack/react-query';
import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { queryClient } from '#/core/useRead';
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { useSimulator } from '#/testing/simulator';
import NetCheckOptimize from './NetCheckOptimize';

/**
 * Each call is kept as its list of arguments: the page's name first, then its parameters.
 */
const openedRoutes: unknown[][] = [];
const mockOpen = (...route: unknown[]) => openedRoutes.push(route);
// Jest hoists this call above the constants. The arrow functions look up `mockOpen` only when they
// are called, and its `mock` prefix is what Jest demands of outside variables used in a factory.
jest.mock('#/core/navigation', () => ({
  ...jest.requireActual('#/core/navigation'),
  navigate: (...route: unknown[]) => mockOpen(...route),
  navigateByName: (...route: unknown[]) => mockOpen(...route),
}));
jest.mock('#/components/header/useHeader', () => ({ useHeader: () => {} }));

const sim = useSimulator();

beforeAll(async () => {
  for (const name of ['log', 'debug'] as const) jest.spyOn(console, name).mockImplementation();
  await signIn();
});

test.each([
  ['New firmware is available', 'UpgradeDevice', { deviceList: { length: 3 } }],
  // Each family of access points has its own way to better channels.
  ['2 access points on busy channels', 'MixOptimizeHome', { fromNimbo: true }],
])('an entry in the report of a walk opens its tool: %s', async (row, page, pageParams) => {
  // The list outlives a single case, so it is emptied first.
  openedRoutes.length = 0;
  const mixSceneData = { kumaApOnline: 1, vanloApOnline: 1 } as NetworkRecord['mixSceneData'];
  const network = { ...networkOf(sim, 'harborview0001'), mixSceneData };
  const params = { network, upgradeInfo: { status: 'NEEDUPDATE' }, channelObj: { show: true, count: 2 } };
  render(
    <QueryClientProvider client={queryClient}>
      <NetCheckOptimize route={{ key: 'a', name: 'NetCheckOptimize', params }} />
    </QueryClientProvider>,
  );
  fireEvent.press(screen.getByText(row));
  // Both tools open only after asynchronous work, hence the wait. The outer list must match in
  // length, which rules out a second navigation.
  await waitFor(() => expect(openedRoutes).toMatchObject([[page, pageParams]]));
});
