import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { Provider } from 'react-redux';
import { beBusy } from '#/components/kit/beBusy.fixture';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { usePrograms } from './programs';
import { ScenePrograms } from './ScenePrograms';

const network = { lnid: 'hotel', nimboGroupId: 1 } as unknown as NetworkRecord;
const shownPages: string[] = [];

/** Stands for the page of the chosen programme. */
function Page() {
  const name = usePrograms(network)?.find(({ isChecked }) => isChecked)?.name ?? '';
  if (shownPages.at(-1) !== name) shownPages.push(name);
  return null;
}

beforeAll(() => void jest.useFakeTimers());
afterAll(() => void jest.useRealTimers());

const pass = (ms: number) => act(() => jest.advanceTimersByTime(ms));
const pressAt = (name: string, pageY: number, pageX = 100) =>
  fireEvent.press(screen.getByText(name), { nativeEvent: { timestamp: performance.now(), pageX, pageY } });

test('only the last of several tabs is opened', () => {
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
});
