import { QueryClientProvider } from '@tanstack/react-query';
import { renderHook, waitFor } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { queryClient } from '#/core/useRead';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { IpSegment } from '#/services/cloud/ipManagement';
import { useSimulator } from '#/testing/simulator';
import { itemsOf } from './ipRanges';
import { saveRanges } from './saveRanges';
import { useIpCells } from './useIpCells';

const sim = useSimulator({ speed: 50 });
const line = useFaultyLine(sim);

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

test('after ranges were saved, a range that was opened before shows no old addresses, but keeps them if the cloud refused', async () => {
  const network = networkOf(sim, 'maplestreet001');
  const site = sim.world.networks.find(({ lnid }) => lnid === network.lnid);
  const { serialNumber: sn } = sim.world.devices.find(({ networkId }) => networkId === network.lnid) ?? {};
  const pool = { name: 'LAN', desc: 'LAN', gwIpAddr: '192.168.1.1', mask: '255.255.255.0', vlanId: 1, sn };
  const ends = { startIp: '192.168.1.40', endIp: '192.168.1.49' };
  const range: IpSegment = { id: 8, vlan: 1, netSegment: pool.gwIpAddr, type: 'STATIC', remark: 'Tills', ...ends };
  Object.assign(site?.documents ?? {}, { ipRanges: [range] });
  const open = () => renderHook(() => useIpCells(network, range), { wrapper });
  const firstVisit = open();
  await waitFor(() => expect(firstVisit.result.current.query.data).toBeDefined(), { timeout: 10000 });
  firstVisit.unmount();
  const [item] = itemsOf([range], pool);
  if (!item) throw new Error('The form is empty.');
  const save = () => saveRanges(network, pool, [{ ...item, endIp: '192.168.1.45', isEdited: true }], [range]);
  line.fault = ({ method, route }) =>
    method === 'POST' && /ip_seg\//.test(route) ? { code: 9, msg: 'busy' } : undefined;
  await expect(save()).rejects.toThrow('busy');
  line.mend();
  const secondVisit = open();
  expect(secondVisit.result.current.query.data).toBeDefined();
  secondVisit.unmount();
  await save();
  const { result } = open();
  expect(result.current.query.data).toBeUndefined();
  await waitFor(() => expect(result.current.range.endIp).toBe('192.168.1.45'), { timeout: 10000 });
});
