import { QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { queryClient } from '#/core/useRead';
import { networkStore } from '#/model/store/networkStore';
import { syncNetworks } from '#/model/sync/syncNetworks';
import { useHomes } from './useHomes';

jest.mock('#/model/sync/syncNetworks', () => ({ syncNetworks: jest.fn(async () => {}) }));
jest.mock('#/services/cloud/cloudCall', () => ({
  ...jest.requireActual('#/services/cloud/cloudCall'),
  demand: async () => ({}),
}));
jest.mock('@react-navigation/native', () => ({
  ...jest.requireActual('@react-navigation/native'),
  useIsFocused: () => true,
}));

const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
);

test('a home that was set up without Internet is handed to the cloud while the page stands', async () => {
  const account = 'owner@example.com';
  await networkStore.createNetwork({ lnid: 'offline', nimboUserId: account, syncNimboStatus: 'NOSYNC' });
  jest.useFakeTimers();
  const { unmount } = renderHook(() => useHomes(account), { wrapper });
  await act(() => jest.advanceTimersByTimeAsync(1000));
  const before = jest.mocked(syncNetworks).mock.calls.length;
  await act(() => jest.advanceTimersByTimeAsync(60000));
  expect(jest.mocked(syncNetworks).mock.calls.length).toBeGreaterThan(before);
  unmount();
  queryClient.clear();
  jest.useRealTimers();
});
