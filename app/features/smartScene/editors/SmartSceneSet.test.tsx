import { QueryClientProvider } from '@tanstack/react-query';
import { fireEvent, render, screen } from '@testing-library/react-native';
import { Provider } from 'react-redux';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { queryClient } from '#/core/useRead';
import { networkOf, signIn } from '#/model/signIn.fixture';
import { getSmartSceneInt } from '#/services/cloud/smartScene';
import { useSimulator } from '#/testing/simulator';
import SmartSceneSet from './SmartSceneSet';

jest.mock('#/core/navigation', () => ({ ...jest.requireActual('#/core/navigation'), back: jest.fn() }));
jest.mock('@react-navigation/native', () => ({
  ...jest.requireActual('@react-navigation/native'),
  useIsFocused: () => true,
}));
jest.mock('#/components/header/useHeader', () => ({ useHeader: () => {} }));

const sim = useSimulator();

beforeAll(async () => {
  for (const name of ['log', 'debug'] as const) jest.spyOn(console, name).mockImplementation();
  await signIn();
});
afterAll(() => queryClient.clear());

test('what a project is for changes only once another scene is chosen', async () => {
  const network = networkOf(sim, 'maplestreet001');
  const [own, other] = (await getSmartSceneInt(network)).data ?? [];
  store.dispatch(appActions.setSmartSceneArray([{ scene: own?.sceneType, lnid: network.lnid }] as never));
  const setCurrentScene = jest.fn();
  render(
    <Provider store={store}>
      <QueryClientProvider client={queryClient}>
        <SmartSceneSet route={{ key: 'set', name: 'SmartSceneSet', params: { network, setCurrentScene } }} />
      </QueryClientProvider>
    </Provider>,
  );
  fireEvent.press(await screen.findByText('Save'));
  expect(setCurrentScene).not.toHaveBeenCalled();
  fireEvent.press(screen.getAllByRole('radio')[1] as never);
  fireEvent.press(screen.getByText('Save'));
  expect(setCurrentScene).toHaveBeenCalledWith(expect.objectContaining({ key: other?.sceneType }));
});
