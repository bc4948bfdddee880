import { QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { ask } from '#/components/overlay/ask';
import { commonDelay } from '#/core/helpers/time';
import { toast } from '#/core/helpers/toast';
import { overlays } from '#/core/overlays';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { queryClient } from '#/core/useRead';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { syncNetworks } from '#/model/sync/syncNetworks';
import { useHomes } from './useHomes';
import { useSharingEnded } from './useSharingEnded';

jest.mock('#/model/sync/syncNetworks', () => ({ syncNetworks: jest.fn(async () => {}) }));
jest.mock('#/services/cloud/cloudCall', () => ({
  ...jest.requireActual('#/services/cloud/cloudCall'),
  demand: async () => ({}),
}));

const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
);

test('a home that was set up without Internet is sent to the cloud while the page is open', async () => {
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

test('an expired login hides the homes; only signing out deletes their passwords from the phone', async () => {
  const account = 'owner@example.com';
  const home: NetworkRecord = { lnid: 'linden', syncNimboStatus: 'SYNCOK', kestroPassword: 'flat white 7' };
  await networkStore.createNetwork({ ...home, nimboUserId: account });
  const storedHomes = () => networkStore.queryNetwork({ filter: ({ lnid }) => lnid === home.lnid });
  store.dispatch(appActions.setNimboAuth({ account, userFlag: 'u', key: 'k' }));
  for (const isSigningOut of [false, true]) {
    store.dispatch(appActions.clearAccount(isSigningOut));
    const { result, unmount } = renderHook(() => useHomes(''), { wrapper });
    await act(() => commonDelay(300));
    expect(result.current.homes).toEqual([]);
    expect(storedHomes()).toMatchObject(isSigningOut ? [] : [home]);
    unmount();
  }
  queryClient.clear();
});

type Props = { homes: NetworkRecord[]; account: string };

test('the user is told when a home is no longer shared with him, unless he signs out; questions about it are cancelled', () => {
  const shownTip = jest.spyOn(toast, 'showCenterTips').mockImplementation(() => {});
  const sharedHome: NetworkRecord = {
    lnid: 'mill',
    networkName: 'Mill Lane 12',
    syncNimboStatus: 'SYNCOK',
    isShared: true,
  };
  const ownNetwork: NetworkRecord = { lnid: 'birch', networkName: 'Birch Road 7', syncNimboStatus: 'SYNCOK' };
  const { rerender } = renderHook(({ homes, account }: Props) => useSharingEnded(homes[0], homes, account), {
    initialProps: { homes: [sharedHome, ownNetwork], account: 'owner@example.com' },
  });
  rerender({ homes: [], account: '' });
  rerender({ homes: [sharedHome, ownNetwork], account: 'owner@example.com' });
  rerender({ homes: [ownNetwork, sharedHome], account: 'owner@example.com' });
  expect(shownTip).not.toHaveBeenCalled();
  rerender({ homes: [sharedHome, ownNetwork], account: 'owner@example.com' });
  const cancel = jest.fn();
  ask({ message: 'Restart the router?', buttons: [{ text: 'No', onPress: cancel }, { text: 'Yes' }] });
  rerender({ homes: [ownNetwork], account: 'owner@example.com' });
  expect(shownTip.mock.lastCall?.[0]).toContain('Mill Lane 12');
  expect([cancel.mock.calls.length, overlays.list()]).toEqual([1, []]);
});
