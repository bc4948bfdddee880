import { NavigationContext } from '@react-navigation/native';
import { environmentManager, QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { Canceled } from '#/core/changes/Canceled';
import { overlays } from '#/core/overlays';
import { phoneRun, startRun } from '#/core/startRun';
import { queryClient } from '#/core/useRead';
import { useRun } from './useRun';

let mockAwake = 0;
jest.mock('#/platform/keepAwake', () => ({
  keepAwake: () => {
    mockAwake += 1;
    return () => {
      mockAwake -= 1;
    };
  },
}));

const navigation = { isFocused: () => true, addListener: () => () => {} };
const wrapper = ({ children }: { children: ReactNode }) => (
  <NavigationContext value={navigation as never}>
    <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
  </NavigationContext>
);

const KEY = ['channels', 7];
const pass = async (ms: number) => {
  // Changes from an answer are drawn in the second step.
  for (const step of [ms, 0]) await act(() => jest.advanceTimersByTimeAsync(step));
};
const renew = async () => {
  await act(() => queryClient.invalidateQueries({ queryKey: KEY }));
  await pass(0);
};

// Without a window the library takes this for a server, which never reads again by itself.
environmentManager.setIsServer(() => false);

beforeEach(() => jest.useFakeTimers());
afterEach(() => {
  queryClient.clear();
  for (const { id } of overlays.list()) overlays.close(id);
  jest.useRealTimers();
});

test('a run is followed to its end, also after a missing answer, while its screen is open', async () => {
  let state = { isRunning: false, percent: 0 };
  let reads = 0;
  const readState = async () => {
    reads += 1;
    if (state.percent === 50) throw new Error('no answer');
    return { ...state };
  };
  const onEnd = jest.fn();
  const follow = () => {
    const { data, error } = useRun(KEY, readState, 1000, onEnd);
    return { data, error };
  };
  const openScreen = () => renderHook(follow, { wrapper });

  const firstScreen = openScreen();
  await pass(5000);
  expect([reads, onEnd.mock.calls.length]).toEqual([1, 0]);

  state = { isRunning: true, percent: 10 };
  await renew();
  state = { isRunning: true, percent: 50 };
  await pass(2500);
  expect(firstScreen.result.current).toMatchObject({ data: { percent: 10 }, error: { message: 'no answer' } });
  state = { isRunning: true, percent: 60 };
  await pass(1000);
  expect(firstScreen.result.current).toMatchObject({ data: { percent: 60 }, error: null });

  firstScreen.unmount();
  const readsBefore = reads;
  await pass(5000);
  expect(reads).toBe(readsBefore);

  // It ended while no screen was open, so `onEnd` isn't called.
  state = { isRunning: false, percent: 100 };
  const secondScreen = openScreen();
  await pass(1000);
  expect(onEnd).not.toHaveBeenCalled();

  state = { isRunning: true, percent: 1 };
  await renew();
  state = { isRunning: false, percent: 100 };
  await pass(5000);
  expect(onEnd.mock.calls).toEqual([[state]]);
  secondScreen.unmount();
});

test.each([
  ['done', () => Promise.resolve(), { percent: 100 }],
  ['failed', () => Promise.reject(new Error('refused')), { fault: 'refused' }],
  ['canceled', () => Promise.reject(new Canceled()), { fault: undefined }],
])('a run that is %s says so to a page that opens later', async (result, work, details) => {
  const key = ['upgrade', result];
  await startRun(key, 'Upgrade', work);
  expect(await phoneRun(key)).toMatchObject({ isRunning: false, result, ...details });
});

test('startRun keeps the phone awake, continues if its screen closes, and reports its failure', async () => {
  const openScreen = () => renderHook(() => useRun(KEY, () => phoneRun(KEY), 500), { wrapper });
  let reportPercent = (_percent: number) => {};
  let fail = (_error: Error) => {};
  const begin = jest.fn((report: typeof reportPercent) => {
    reportPercent = report;
    return new Promise<void>((_, reject) => (fail = reject));
  });
  const firstScreen = openScreen();
  void startRun(KEY, 'Upgrade', begin);
  void startRun(KEY, 'Upgrade', begin);
  expect(begin).toHaveBeenCalledTimes(1);
  await pass(0);
  expect(firstScreen.result.current.data).toMatchObject({ isRunning: true, percent: 0 });
  firstScreen.unmount();

  reportPercent(40);
  const secondScreen = openScreen();
  await pass(500);
  expect(secondScreen.result.current.data).toMatchObject({ isRunning: true, percent: 40 });
  expect(mockAwake).toBe(1);
  fail(new Error('the device is gone'));
  await pass(500);
  expect(secondScreen.result.current.data).toMatchObject({ isRunning: false, fault: 'the device is gone' });
  expect([overlays.list(), mockAwake]).toEqual([[], 0]);
  secondScreen.unmount();

  void startRun(KEY, 'Upgrade', begin);
  fail(new Error('the device is gone'));
  await pass(0);
  expect(overlays.list()).toMatchObject([{ entry: { title: 'Upgrade', message: 'the device is gone' } }]);
});
