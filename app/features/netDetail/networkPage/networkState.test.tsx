import { QueryClientProvider } from '@tanstack/react-query';
import { renderHook, waitFor } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { queryClient, useRead } from '#/core/useRead';
import { getAddDeviceHistoryList, pushAddDeviceHistoryList } from '#/model/create/addDeviceHistory';
import { noteSentAway } from '#/model/devices/sentAway';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { useNetworkState, useRenewal } from './networkState';

const mockRead = jest.fn();
const mockScan = jest.fn();
let mockIsFocused = true;
jest.mock('./readNetwork', () => ({
  readNetwork: () => mockRead(),
  scanNotices: () => mockScan(),
  stateKey: () => ['network', 'inn', 'site'],
}));
jest.mock('#/core/inFront', () => ({ ...jest.requireActual('#/core/inFront'), useIsInFront: () => mockIsFocused }));
afterEach(() => queryClient.clear());

const withOnline = (onlineCount: number): NetworkRecord => ({
  lnid: 'inn',
  layers: [{ onlineCount, offlineCount: 5 - onlineCount, totalCount: 5, index: 0, name: 'gwLayer', members: [] }],
});
const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
);

test.each(['clients', 'interference'])('after a restart, %s that could not be read are read again', async (name) => {
  const network = withOnline(5);
  noteSentAway(network, 'restarting');
  const read = jest.fn().mockRejectedValueOnce(new Error('silent')).mockResolvedValue({ list: [] });
  mockRead.mockRejectedValueOnce(new Error('silent')).mockResolvedValue(network);
  const { result } = renderHook(
    () => {
      useRenewal(network, false);
      return useRead([name, 'inn'], read);
    },
    { wrapper },
  );
  await waitFor(() => expect(result.current.error).toBeTruthy());
  await queryClient.refetchQueries({ queryKey: ['network', 'inn'] });
  await waitFor(() => expect(result.current.data).toEqual({ list: [] }));
});

/** Does what the network's page does as long as it is open. */
const openPage = (network: NetworkRecord) =>
  renderHook(
    () => {
      useRenewal(network, true);
      return useNetworkState(network, true);
    },
    { wrapper },
  );

test('the notices are read again when devices come back', async () => {
  const network = withOnline(4);
  mockRead.mockImplementation(async () => ({ ...network }));
  const { result } = openPage(network);
  await waitFor(() => expect(result.current.counts).toMatchObject({ onlineCount: 4 }));
  mockScan.mockClear();
  network.layers = withOnline(5).layers;
  await queryClient.refetchQueries({ queryKey: ['network', 'inn'] });
  await waitFor(() => expect(result.current.counts).toMatchObject({ onlineCount: 5 }));
  expect(mockScan).toHaveBeenCalledTimes(1);
});

test('added devices are remembered until the page is in front again, however often it is read', async () => {
  const network = withOnline(5);
  mockRead.mockResolvedValue(network);
  const { rerender } = renderHook(() => useRenewal(network, true), { wrapper });
  const show = (isFocused: boolean) => {
    mockIsFocused = isFocused;
    rerender({});
  };
  show(false);
  pushAddDeviceHistoryList({ deviceType: 'AP', deviceModel: 'KIV24', deviceSn: 'G1R1', deviceMac: '', deviceName: '' });
  const { readNetwork } = jest.requireActual('./readNetwork');
  await readNetwork({}, true).catch(() => {});
  expect(getAddDeviceHistoryList()).toHaveLength(1);
  show(true);
  expect(getAddDeviceHistoryList()).toEqual([]);
});

test('devices that the cloud finds offline after more than a minute are still restarting', async () => {
  const network = withOnline(5);
  noteSentAway(network, 'restarting');
  const { now } = Date;
  const clock = jest.spyOn(Date, 'now').mockImplementation(() => now() + 65000);
  mockRead.mockImplementation(async () => ({ ...network }));
  const { result } = openPage(network);
  await waitFor(() => expect(result.current).toMatchObject({ counts: { onlineCount: 5 }, isRestarting: false }));
  await queryClient.refetchQueries({ queryKey: ['restart', 'inn'] });
  network.layers = withOnline(0).layers;
  await queryClient.refetchQueries({ queryKey: ['network', 'inn'] });
  await waitFor(() => expect(result.current).toMatchObject({ counts: { onlineCount: 0 }, isRestarting: true }));
  clock.mockRestore();
});
