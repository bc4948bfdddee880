import { NavigationContext } from '@react-navigation/native';
import { QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { queryClient } from '#/core/useRead';
import { usePages } from './usePages';

const navigation = { isFocused: () => true, addListener: () => () => {} };
const wrapper = ({ children }: { children: ReactNode }) => (
  <NavigationContext value={navigation as never}>
    <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
  </NavigationContext>
);

afterEach(() => queryClient.clear());

test.each([true, false])('each row is shown once, also after a failed page (total known: %s)', async (isCounted) => {
  let rows = ['a', 'b', 'c', 'd', 'e'];
  const readPages: number[] = [];
  let isBroken = false;
  const read = async (page: number, size: number) => {
    readPages.push(page);
    const total = isCounted ? { totalCount: rows.length } : {};
    return { success: !isBroken, msg: 'no line', data: rows.slice(page * size, page * size + size), ...total };
  };
  const { result } = await renderHook(() => usePages([`${isCounted}`], { size: 2, read, idOf: (row) => row }), {
    wrapper,
  });
  const scroll = () =>
    act(() => {
      result.current.readOn();
      result.current.readOn();
    });
  await waitFor(() => expect(result.current.data).toEqual(['a', 'b']));
  isBroken = true;
  await scroll();
  await waitFor(() => expect(result.current.error).toBeTruthy());
  expect(result.current.data).toEqual(['a', 'b']);
  // The list asks again while its end is in view, but a failed page waits for the user.
  await scroll();
  expect(readPages).toEqual([0, 1]);
  isBroken = false;
  // A new row moves all others.
  rows = ['new', ...rows];
  await act(() => result.current.readNext());
  await waitFor(() => expect(result.current.data).toEqual(['a', 'b', 'c']));
  await scroll();
  await waitFor(() => expect(result.current.data).toEqual(['a', 'b', 'c', 'd', 'e']));
  expect(readPages).toEqual([0, 1, 1, 2]);
});
