/*
 * Checks that a new name given on one page reaches the cached client list that other pages show.
 * It replaces `navigate` to catch the parameters of the opened page, then calls their rename
 * callback itself.
 */
import { renderHook, waitFor } from '@testing-library/react-native';
import { act } from 'react';
import type { Routes } from '#/core/navigation';
import { queryClient } from '#/core/useRead';
import type { AclStaInfo } from '#/model/clients/aclClients';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { firstTabClients, firstTabClientsKey } from '../../guard/useGuarded';
import { useGuardEntry } from './useGuardEntry';

const opened: Routes['AclRuleList'][] = [];
/**
 * Jest moves `jest.mock` above the other code and lets its factory use outer variables only if
 * their names start with `mock`.
 */
const mockOpen = (params: Routes['AclRuleList']) => opened.push(params);
jest.mock('#/core/navigation', () => ({
  ...jest.requireActual('#/core/navigation'),
  navigate: (_: string, params: Routes['AclRuleList']) => mockOpen(params),
}));

test('a client that is renamed on the page of its times has the new name on the pages below, too', async () => {
  // An older router, which only stores offline times.
  const router = { productType: 'WIM', softwareVersion: 'X60', onlineStatus: 'ON', devMode: 'ROUTER' };
  const network = { lnid: 'home', masterList: [router] } as unknown as NetworkRecord;
  // Both clients start with the same alias, so the last check also proves that only the one with
  // the matching MAC is renamed.
  const staList = ['3a62.0c00.0563', '3a62.0c00.0564'].map((mac) => ({ mac, alias: 'Tablet' })) as AclStaInfo[];
  queryClient.setQueryData(firstTabClientsKey(network), { staList });
  const { result } = renderHook(() => useGuardEntry({ network, fromNimbo: true }));
  act(() => result.current.openLimits(staList[1] as AclStaInfo));
  await waitFor(() => expect(opened).toHaveLength(1));
  opened[0]?.editStaNameCb?.('Leo');
  expect(firstTabClients(network)?.staList).toMatchObject([{ alias: 'Tablet' }, { alias: 'Leo' }]);
});
