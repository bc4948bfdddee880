/*
 * Follows the deletion of a VLAN from the header's menu to the plan that is read afterwards,
 * against the simulator. The header and the question are mocked, so the test takes the menu button
 * from the last call of `useHeader` and confirms by calling the function that `askBefore` was
 * given.
 */
import { QueryClientProvider } from '@tanstack/react-query';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { Provider } from 'react-redux';
import { useHeader } from '#/components/header/useHeader';
import { askBefore } from '#/components/overlay/askBefore';
import { OverlayHost } from '#/components/overlay/OverlayHost';
import { push } from '#/core/navigation';
import { store } from '#/core/store/store';
import { queryClient } from '#/core/useRead';
import { perpareCommonData } from '#/model/prepare/perpareCommonData';
import { networkOf, signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import { readPlan } from '../area/readPlan';
import SmartSceneBusinessTopo from './SmartSceneBusinessTopo';

// Only `push` is replaced; the rest of the module stays real.
jest.mock('#/core/navigation', () => ({ ...jest.requireActual('#/core/navigation'), push: jest.fn() }));
jest.mock('#/components/header/useHeader', () => ({ useHeader: jest.fn() }));
jest.mock('#/components/screen/useWayBack', () => ({ useWayBack: jest.fn() }));
jest.mock('#/components/overlay/askBefore', () => ({ askBefore: jest.fn() }));
jest.mock('#/components/web/TopologyPage', () => ({ TopologyPage: () => null }));

const sim = useSimulator({ speed: 50 });
const VISITORS_VLAN = 30;

beforeAll(async () => {
  for (const name of ['log', 'debug'] as const) jest.spyOn(console, name).mockImplementation();
  await signIn();
});
// The client is shared by the app's modules, so its cached reads are dropped at the end.
afterAll(() => queryClient.clear());

test('the menu of a VLAN deletes it once the user has confirmed that', async () => {
  const network = networkOf(sim, 'maplestreet001');
  await perpareCommonData(network, true, false);
  render(
    <Provider store={store}>
      <QueryClientProvider client={queryClient}>
        <OverlayHost>
          <SmartSceneBusinessTopo
            route={
              { key: 'map', name: 'SmartSceneBusinessTopo', params: { network, initVlan: `${VISITORS_VLAN}` } } as never
            }
          />
        </OverlayHost>
      </QueryClientProvider>
    </Provider>,
  );
  // Looks at the latest render each time, because the button is missing until the plan has been
  // read.
  const menuButton = () => jest.mocked(useHeader).mock.lastCall?.[0].right as { onPress: () => void } | undefined;
  await waitFor(() => expect(menuButton()).toBeTruthy(), { timeout: 20000 });
  act(() => menuButton()?.onPress());
  fireEvent.press(await screen.findByText('Delete'));
  // The second argument is what runs after a confirmation. Until it is called, nothing is deleted.
  await act(async () => jest.mocked(askBefore).mock.lastCall?.[1]());
  // The page opens this screen from the callback of the removal.
  await waitFor(() => expect(push).toHaveBeenCalledWith('SmartSceneSetProcess', expect.anything()), { timeout: 20000 });
  screen.unmount();
  // Reads the plan directly and not through the query cache, so an old result can't pass. Without
  // `Number`, a remaining '30' would go unnoticed, because it isn't equal to 30.
  expect((await readPlan(network)).vlans.map(({ vlanId }) => Number(vlanId))).not.toContain(VISITORS_VLAN);
}, 60000);
