import { NavigationContext } from '@react-navigation/native';
import { QueryClientProvider } from '@tanstack/react-query';
import { renderHook, waitFor } from '@testing-library/react-native';
import type { ReactNode } from 'react';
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
