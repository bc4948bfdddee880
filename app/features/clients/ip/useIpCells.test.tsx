import { QueryClientProvider } from '@tanstack/react-query';
import { renderHook, waitFor } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { queryClient } from '#/core/useRead';
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { IpSegment } from '#/services/cloud/ipManagement';
import { useSimulator } from '#/testing/simulator';
import { useIpCells } from './useIpCells';

const sim = useSimulator({ speed: 50 });

beforeAll(async () => {
  for (const level of ['log', 'debug'] as const) jest.spyOn(console, level).mockImplementation(() => {});
  await signIn();
});
afterAll(() => queryClient.clear());

const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
);

test('a range that has changed since it was listed opens with its present addresses', async () => {
  const network = networkOf(sim, 'maplestreet001');
  const documents = sim.world.networks.find(({ lnid }) => lnid === network.lnid)?.documents ?? {};
  const listedRange: IpSegment = {
    id: 7,
    vlan: 1,
    netSegment: '192.168.1.1',
    type: 'STATIC',
    startIp: '192.168.1.40',
    endIp: '192.168.1.49',
    remark: 'Printers',
  };
  documents.ipRanges = [{ ...listedRange, startIp: '192.168.1.60', endIp: '192.168.1.61', remark: 'Scanners' }];
  const { result } = renderHook(() => useIpCells(network, listedRange), { wrapper });
  await waitFor(() => expect(result.current.query.data).toBeDefined(), { timeout: 10000 });
  const { range, query } = result.current;
  expect(range.remark).toBe('Scanners');
  const addresses = query.data?.data.filter(({ isGw }) => !isGw).map(({ ip }) => ip);
  expect(addresses).toEqual(['192.168.1.60', '192.168.1.61']);
});
