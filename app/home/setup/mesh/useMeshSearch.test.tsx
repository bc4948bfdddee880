import { act, renderHook } from '@testing-library/react-native';
import { findPairable, type PairableRouter } from './pairing';
import { useMeshSearch } from './useMeshSearch';

let mockIsInFront = true;
jest.mock('#/core/rememberScreen', () => ({ rememberScreen: () => () => mockIsInFront }));
jest.mock('#/model/onSite/mainDeviceSession', () => ({
  readAtMainDevice: (_: unknown, read: () => Promise<unknown>) => read(),
}));
jest.mock('./pairing', () => ({ findPairable: jest.fn() }));

test('a search that fails while a router is joining on the next page is no error', async () => {
  jest.useFakeTimers();
  const router: PairableRouter = { sn: 'A', mac: '00:11:22:33:44:55', deviceType: 'ZO-K1' };
  jest.mocked(findPairable).mockResolvedValue({ success: true, msg: '', routers: [router] });
  const { result } = renderHook(() => useMeshSearch({ lnid: 'home' } as never, async () => true));
  await act(() => jest.advanceTimersByTimeAsync(1000));
  mockIsInFront = false;
  jest.mocked(findPairable).mockResolvedValue({ success: false, msg: 'No answer', routers: [] });
  await act(() => jest.advanceTimersByTimeAsync(10000));
  expect(result.current).toMatchObject({ fault: undefined, isSearching: true, foundRouters: [router] });
  mockIsInFront = true;
  await act(() => jest.advanceTimersByTimeAsync(10000));
  expect(result.current).toMatchObject({ fault: 'No answer', isSearching: false });
  jest.useRealTimers();
});
