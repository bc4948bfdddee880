/*
 * Renders the scene page with the real store and query client against the simulated cloud. `open`
 * puts one programme with a given scene into the store and returns the mocked callback, so that
 * each test can see what "Save" hands over. Header, naming dialog and going back are replaced,
 * because the page is rendered alone, outside any navigation.
 */
import { QueryClientProvider } from '@tanstack/react-query';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { Provider } from 'react-redux';
import { askName } from '#/components/overlay/askName';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { queryClient } from '#/core/useRead';
import { networkOf, signIn } from '#/model/signIn.fixture';
import { getSmartSceneInt } from '#/services/cloud/smartScene';
import { useSimulator } from '#/testing/simulator';
import SmartSceneSet from './SmartSceneSet';

jest.mock('#/core/navigation', () => ({ ...jest.requireActual('#/core/navigation'), back: jest.fn() }));
jest.mock('#/components/header/useHeader', () => ({ useHeader: () => {} }));
// No dialog appears in the tests. They take the options the page passed to this mock and call
// `onConfirm` themselves, as the user would.
jest.mock('#/components/overlay/askName', () => ({ askName: jest.fn() }));

const sim = useSimulator();

beforeAll(async () => {
  for (const name of ['log', 'debug'] as const) jest.spyOn(console, name).mockImplementation();
  await signIn();
});
afterAll(() => queryClient.clear());

const open = (scene?: string) => {
  const network = networkOf(sim, 'maplestreet001');
  store.dispatch(appActions.setSmartSceneArray([{ scene, lnid: network.lnid }] as never));
  const setCurrentScene = jest.fn();
  render(
    <Provider store={store}>
      <QueryClientProvider client={queryClient}>
        <SmartSceneSet route={{ key: 'set', name: 'SmartSceneSet', params: { network, setCurrentScene } }} />
      </QueryClientProvider>
    </Provider>,
  );
  return setCurrentScene;
};

test('the type of a project changes only if another scene is chosen', async () => {
  // Takes the scenes from the same service as the page, so the order matches that of the radio
  // buttons, and index 1 below is `otherScene`.
  const [ownScene, otherScene] = (await getSmartSceneInt(networkOf(sim, 'maplestreet001'))).data ?? [];
  const setCurrentScene = open(ownScene?.sceneType);
  fireEvent.press(await screen.findByText('Save'));
  expect(setCurrentScene).not.toHaveBeenCalled();
  fireEvent.press(screen.getAllByRole('radio')[1] as never);
  fireEvent.press(screen.getByText('Save'));
  expect(setCurrentScene).toHaveBeenCalledWith(expect.objectContaining({ key: otherScene?.sceneType }));
});

test('after renaming "General", "Save" sets the scene that is still chosen', async () => {
  const office = sim.world.networks.find(({ lnid }) => lnid === 'maplestreet001');
  const setCurrentScene = open('SMB');
  fireEvent.press(await screen.findByText('General'));
  // `lastCall` is the dialog opened by the press just before. The write changes the page's state,
  // so it has to be awaited within `act`.
  await act(async () => jest.mocked(askName).mock.lastCall?.[0].onConfirm('Harbour'));
  // The simulated cloud now has the general scene, while the page must still have "SMB" chosen.
  // The two differ, which is what enables "Save".
  await waitFor(() => expect(office).toMatchObject({ sceneType: 'COMMON' }));
  await screen.findByText('Harbour');
  fireEvent.press(screen.getByText('Save'));
  expect(setCurrentScene).toHaveBeenCalledWith(expect.objectContaining({ key: 'SMB' }));
});
