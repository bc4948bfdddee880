import { AppState, type AppStateStatus, Platform } from 'react-native';
import { onceAllowed } from './onceAllowed';

test('a request that an iPhone refuses while it asks the user about local devices is sent again afterwards', async () => {
  jest.useFakeTimers();
  jest.replaceProperty(Platform, 'OS', 'ios');
  const listeners = new Set<(state: AppStateStatus) => void>();
  jest.spyOn(AppState, 'addEventListener').mockImplementation((_, listener) => {
    listeners.add(listener);
    return { remove: () => void listeners.delete(listener) };
  });
  const send = jest.fn<Promise<string>, []>();
  const outcome = async (state: AppStateStatus) => {
    AppState.currentState = state;
    const reply = onceAllowed(send).catch((error: Error) => error.message);
    await jest.advanceTimersByTimeAsync(1000);
    const before = send.mock.calls.length;
    for (const tell of listeners) tell('active');
    return [before, await reply, send.mock.calls.length];
  };
  send.mockRejectedValueOnce(new Error('offline'));
  expect(await outcome('active')).toEqual([1, 'offline', 1]);
  send.mockRejectedValueOnce(new Error('offline')).mockResolvedValueOnce('the device');
  expect(await outcome('inactive')).toEqual([2, 'the device', 3]);
  // Once a device has answered, a failure has another reason.
  send.mockRejectedValueOnce(new Error('no answer'));
  expect(await outcome('inactive')).toEqual([4, 'no answer', 4]);
});
