import { QueryClientProvider } from '@tanstack/react-query';
import { renderHook, waitFor } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { queryClient } from '#/core/useRead';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { guardKey } from '../../guard/useGuarded';
import { useHomeClients } from './useHomeClients';

const staList = [
  { mac: '3a62.0c00.0563', alias: 'Leo', isConfigAcl: true },
  { mac: '3a62.0c00.0564', alias: 'Mia' },
];
const mockRead = jest.fn();
jest.mock('#/model/clients/aclClients', () => ({ getAclStaInfoList: () => mockRead() }));
let mockCloudList = {};
jest.mock('#/services/cloud/tenants', () => ({ callInTenant: async () => mockCloudList }));
afterEach(() => queryClient.clear());

const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
);

test.each([
  ['is where the pages of the guard begin', {}, { staList: staList.slice(0, 1) }],
  ['whose guards could not be read tells them nothing', { isUnmarked: true }, undefined],
])('the list of clients at home %s', async (_, marks, guarded) => {
  mockRead.mockResolvedValue({ success: true, msg: '', staList, ...marks });
  const home = { lnid: 'home', masterList: [{ onlineStatus: 'ON' }] } as unknown as NetworkRecord;
  const { result } = renderHook(() => useHomeClients(home), { wrapper });
  await waitFor(() => expect(result.current.query.data?.staList).toHaveLength(2));
  expect(queryClient.getQueryData(guardKey(home))).toEqual(guarded);
});

test('clients stand in the order of their names, whether the cloud or the router lists them', async () => {
  const [leo, mia] = staList;
  mockCloudList = { success: true, list: [mia, leo] };
  let answer = (_: object) => {};
  mockRead.mockReturnValue(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  const home = { lnid: 'home', masterList: [{ onlineStatus: 'ON' }] } as unknown as NetworkRecord;
  const { result } = renderHook(() => useHomeClients(home), { wrapper });
  const names = () => result.current.staList.map(({ alias }) => alias);
  await waitFor(() => expect(names()).toEqual(['Leo', 'Mia']));
  answer({ success: true, msg: '', staList: [mia, { mac: '3a62.0c00.0565', alias: 'Anna' }, leo] });
  await waitFor(() => expect(names()).toEqual(['Anna', 'Leo', 'Mia']));
});
