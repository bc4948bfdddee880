import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { Provider } from 'react-redux';
import { beBusy } from '#/components/kit/beBusy.fixture';
import { Press } from '#/components/kit/Press';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { usePrograms } from './programs';
import { ScenePrograms } from './ScenePrograms';

const network = { lnid: 'hotel', nimboGroupId: 1 } as unknown as NetworkRecord;
const shownPages: string[] = [];
const startedPrograms: string[] = [];

/** Shows a button for the chosen programme, as its page does. */
function Page() {
  const name = usePrograms(network)?.find(({ isChecked }) => isChecked)?.name ?? '';
  if (shownPages.at(-1) !== name) shownPages.push(name);
  return (
    <Press key={name} onPress={() => startedPrograms.push(name)}>
      <Text>{`Start ${name}`}</Text>
    </Press>
  );
}

beforeAll(() => void jest.useFakeTimers());
afterAll(() => void jest.useRealTimers());

const pass = (ms: number) => act(() => jest.advanceTimersByTime(ms));
const pressAt = (name: string, pageY: number, pageX = 100) =>
  fireEvent.press(screen.getByText(name), { nativeEvent: { timestamp: performance.now(), pageX, pageY } });

test('only the last of several tabs is opened, and a press meant for the page before does nothing there', () => {
  const rows = ['Network', 'Routes', 'Cameras'].map((name, index) => ({
    lnid: 'hotel',
    name,
    key: name,
    isChecked: !index,
  }));
  store.dispatch(appActions.setSmartSceneArray(rows));
  render(
    <Provider store={store}>
      <ScenePrograms network={network} />
      <Page />
    </Provider>,
  );
  pass(5000);
  pressAt('Routes', 50);
  pressAt('Cameras', 50, 180);
  // A slow phone has drawn the tab, and needs a while for its page.
  act(() => jest.advanceTimersToNextTimer());
  beBusy(1000);
  pass(20);
  expect(shownPages).toEqual(['Network', 'Cameras']);
  pressAt('Start Cameras', 500);
  expect(startedPrograms).toEqual([]);
  pass(1000);
  pressAt('Start Cameras', 500);
  expect(startedPrograms).toEqual(['Cameras']);
});
