import { NavigationContext } from '@react-navigation/native';
import { QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { usePages } from './usePages';
import { noteChange, queryClient, readAhead, useRead } from './useRead';

const navigation = { isFocused: () => true, addListener: () => () => {} };
const Screen = ({ children }: { children: ReactNode }) => (
  <NavigationContext value={navigation as never}>
    <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
  </NavigationContext>
);

const read = jest.fn(async () => ({ count: 7 }));
/** A piece of a screen, drawn and with what it shows. */
const draw = async () => {
  const { result, unmount } = renderHook(() => useRead(['clients'], read), { wrapper: Screen });
  await waitFor(() => expect(result.current).toMatchObject({ data: { count: 7 }, isFetching: false }));
  return unmount;
};

beforeAll(() => jest.useFakeTimers());
afterAll(() => jest.useRealTimers());

test('all pieces of a screen share one read, also one that was made ahead; who comes back reads anew', async () => {
  const ahead = readAhead(['clients'], read);
  await jest.advanceTimersByTimeAsync(10);
  await ahead;
  const pieces = [await draw(), await draw()];
  expect(read).toHaveBeenCalledTimes(1);
  // A change counts at once.
  await queryClient.invalidateQueries({ queryKey: ['clients'], refetchType: 'none' });
  pieces.push(await draw());
  expect(read).toHaveBeenCalledTimes(2);
  noteChange();
  pieces.push(await draw());
  expect(read).toHaveBeenCalledTimes(3);

  for (const close of pieces) close();
  await jest.advanceTimersByTimeAsync(10000);
  await draw();
  expect(read).toHaveBeenCalledTimes(4);
});

test('a covered page keeps what it has read, however long that lasts', async () => {
  let isFocused = true;
  const listeners = new Set<() => void>();
  const covered = {
    isFocused: () => isFocused,
    addListener: (_: string, listener: () => void) => {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
  };
  const show = (now: boolean) =>
    act(async () => {
      isFocused = now;
      for (const tell of listeners) tell();
    });
  const wrapper = ({ children }: { children: ReactNode }) => (
    <Screen>
      <NavigationContext value={covered as never}>{children}</NavigationContext>
    </Screen>
  );
  const { result } = renderHook(() => useRead(['form'], read), { wrapper });
  const readPage = jest.fn(async () => ({ success: true, data: [{ id: 1 }] }));
  const list = renderHook(() => usePages(['list'], { size: 10, read: readPage, idOf: ({ id }) => id }), { wrapper });
  await waitFor(() => expect(result.current.data && list.result.current.data).toBeTruthy());
  await show(false);
  // The page above it reads for itself.
  const reads = read.mock.calls.length;
  const above = renderHook(() => useRead(['form'], read), { wrapper: Screen });
  await waitFor(() => expect(read).toHaveBeenCalledTimes(reads + 1));
  above.unmount();
  await act(() => jest.advanceTimersByTimeAsync(10 * 60000));
  // A form would be made anew, without what was typed there.
  read.mockReturnValueOnce(new Promise(() => {}));
  readPage.mockReturnValueOnce(new Promise(() => {}));
  await show(true);
  expect(result.current.data).toEqual({ count: 7 });
  expect(list.result.current.data).toEqual([{ id: 1 }]);
});
