/*
 * Checks what useRenewal does after a restart: a read that failed while the devices were away is
 * repeated once the network answers, and the note of the restart is removed. Both reads are mocks
 * that fail once and then succeed. The order matters: the failure must have been seen, and noted
 * as an absence, before the network is read again.
 */
import { QueryClientProvider } from '@tanstack/react-query';
import { renderHook, waitFor } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { queryClient, useRead } from '#/core/useRead';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { useRenewal } from './networkState';
import { followRestart, readRestart } from './restarts';

/**
 * Stands for the reading of the network, so the test decides when the devices are silent and when
 * they are back.
 */
const mockRead = jest.fn();
jest.mock('./readNetwork', () => ({
  readNetwork: () => mockRead(),
  scanNotices: () => {},
  stateKey: () => ['network', 'inn', 'site'],
}));
jest.mock('@react-navigation/native', () => ({
  ...jest.requireActual('@react-navigation/native'),
  useIsFocused: () => true,
}));
afterAll(() => queryClient.clear());

test('after a restart the devices are back, and what could not be read meanwhile is read again', async () => {
  const network: NetworkRecord = {
    lnid: 'inn',
    layers: [{ onlineCount: 5, offlineCount: 0, totalCount: 5, index: 0, name: 'gwLayer', members: [] }],
  };
  await followRestart(network);
  // Nothing in the test asks for the clients a second time, so their data can only arrive if the
  // hook has the read repeated.
  const clients = jest.fn().mockRejectedValueOnce(new Error('silent')).mockResolvedValue({ staList: [] });
  mockRead.mockRejectedValueOnce(new Error('silent')).mockResolvedValue(network);
  const wrapper = ({ children }: { children: ReactNode }) => (
    <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
  );
  const { result } = renderHook(
    () => {
      useRenewal(network, false);
      return useRead(['clients', 'inn'], clients);
    },
    { wrapper },
  );
  await waitFor(() => expect(result.current.error).toBeTruthy());
  // Without this wait the network could answer before its absence is on record, and there would be
  // no return to notice.
  await waitFor(async () => expect((await readRestart('inn')).restart).toMatchObject({ wasAway: true }));
  // These two parts are the beginning of the mocked stateKey, so this repeats the reading of the
  // network but not that of the clients.
  await queryClient.refetchQueries({ queryKey: ['network', 'inn'] });
  await waitFor(() => expect(result.current.data).toEqual({ staList: [] }));
  await waitFor(async () => expect((await readRestart('inn')).restart).toBeUndefined());
});
