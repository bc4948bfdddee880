import { NavigationContext } from '@react-navigation/native';
import { QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { commonDelay } from './helpers/time';
import { InFrontProvider, useWhenInFront } from './inFront';
import { usePages } from './usePages';
import { noteChange, queryClient, readAhead, useRead } from './useRead';

const navigation = { isFocused: () => true, addListener: () => () => {} };
const Screen = ({ children }: { children: ReactNode }) => (
  <NavigationContext value={navigation as never}>
    <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
  </NavigationContext>
);

const read = jest.fn(async () => ({ count: 7 }));
/** Draws a part of a screen, and waits for its data. */
const draw = async () => {
  const { result, unmount } = renderHook(() => useRead(['clients'], read), { wrapper: Screen });
  await waitFor(() => expect(result.current).toMatchObject({ data: { count: 7 }, isFetching: false }));
  return unmount;
};

beforeAll(() => jest.useFakeTimers());
afterAll(() => jest.useRealTimers());

test('all parts of a screen share one read, also one that was made ahead; a later visit reads again', async () => {
  const ahead = readAhead(['clients'], read);
  await jest.advanceTimersByTimeAsync(10);
  await ahead;
  const pieces = [await draw(), await draw()];
  expect(read).toHaveBeenCalledTimes(1);
  // After a change the next part reads again.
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

/** A page that other pages can cover. */
const coverable = () => {
  let isFocused = true;
  const listeners = new Set<() => void>();
  const covered = {
    isFocused: () => isFocused,
    addListener: (_: string, listener: () => void) => {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
  };
  const show = (isOn: boolean) =>
    act(async () => {
      isFocused = isOn;
      for (const tell of listeners) tell();
    });
  const wrapper = ({ children }: { children: ReactNode }) => (
    <Screen>
      <NavigationContext value={covered as never}>
        <InFrontProvider>{children}</InFrontProvider>
      </NavigationContext>
    </Screen>
  );
  return { wrapper, show };
};

test('a covered page keeps its data, however long it is covered', async () => {
  const { wrapper, show } = coverable();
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
  // Without data, a form would be drawn again and lose what was typed.
  read.mockReturnValueOnce(new Promise(() => {}));
  readPage.mockReturnValueOnce(new Promise(() => {}));
  await show(true);
  expect(result.current.data).toEqual({ count: 7 });
  expect(list.result.current.data).toEqual([{ id: 1 }]);
});

test('what opens a screen because of new data waits until the user returns', async () => {
  const { wrapper, show } = coverable();
  const open = jest.fn();
  let isOver = false;
  const page = renderHook(() => useWhenInFront(isOver, open), { wrapper });
  await show(false);
  isOver = true;
  page.rerender({});
  expect(open).not.toHaveBeenCalled();
  await show(true);
  expect(open).toHaveBeenCalledTimes(1);
});

describe('a page that comes back', () => {
  // These pages don't read again by themselves.
  queryClient.setQueryDefaults(['lasting'], { staleTime: Number.POSITIVE_INFINITY });
  let channel = 0;
  const readChannel = jest.fn(async () => {
    const readChannelNumber = channel;
    await commonDelay(100);
    return { channel: readChannelNumber };
  });
  const open = async (key: string) => {
    channel = 1;
    const page = coverable();
    const pieces = [1, 2].map(() => renderHook(() => useRead([key, 'page'], readChannel), page));
    await act(() => jest.advanceTimersByTimeAsync(200));
    const [{ result }] = pieces as [(typeof pieces)[0]];
    readChannel.mockClear();
    return { ...page, result };
  };

  test('shows a change that was made while it was covered', async () => {
    const { result, show } = await open('usual');
    await show(false);
    channel = 6;
    await show(true);
    await act(() => jest.advanceTimersByTimeAsync(200));
    expect(result.current).toMatchObject({ data: { channel: 6 }, isFetching: false });
    // One for all parts.
    expect(readChannel).toHaveBeenCalledTimes(1);
  });

  test('has got the new data of a refetch during which it was covered', async () => {
    const { result, show } = await open('lasting');
    channel = 6;
    const late = result.current.refetch();
    await show(false);
    await act(() => jest.advanceTimersByTimeAsync(200));
    expect(await late).toMatchObject({ data: { channel: 6 }, isSuccess: true });
    await show(true);
    expect(result.current).toMatchObject({ data: { channel: 6 }, isFetching: false });
    expect(readChannel).toHaveBeenCalledTimes(1);
  });

  test('joins the read of a page that is still open above it', async () => {
    const { show } = await open('usual');
    await show(false);
    renderHook(() => useRead(['usual', 'page'], readChannel), { wrapper: Screen });
    await act(() => jest.advanceTimersByTimeAsync(50));
    await show(true);
    await act(() => jest.advanceTimersByTimeAsync(200));
    expect(readChannel).toHaveBeenCalledTimes(1);
  });
});
