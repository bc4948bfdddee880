/*
 * Drives the store's real fetching flag around `noteStart`, to show that `isSending` needs both
 * the flag and the mark.
 */
import { act, renderHook } from '@testing-library/react-native';
import type { PropsWithChildren } from 'react';
import { Provider } from 'react-redux';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { useSending } from './useSending';

test('the form is locked while the feedback is sent, but not while something else is read', () => {
  const wrapper = ({ children }: PropsWithChildren) => <Provider store={store}>{children}</Provider>;
  // `void` drops what `dispatch` returns, so `act` sees a plain synchronous callback.
  const fetch = (isFetching: boolean) => act(() => void store.dispatch(appActions.setFetching(isFetching)));
  const { result } = renderHook(useSending, { wrapper });
  // The flag alone stands for another task's reading, before `noteStart` was called.
  fetch(true);
  expect(result.current.isSending).toBe(false);
  act(() => result.current.noteStart());
  expect(result.current.isSending).toBe(true);
  fetch(false);
  expect(result.current.isSending).toBe(false);
});
