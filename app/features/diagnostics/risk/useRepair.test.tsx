import { QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { overlays } from '#/core/overlays';
import { queryClient } from '#/core/useRead';
import { type Fault, useFaultyLine } from '#/model/faultyLine.fixture';
import { networkOf, signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import { useRepair } from './useRepair';

const sim = useSimulator();
const line = useFaultyLine(sim);

const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
);

afterAll(() => queryClient.clear());

test('a repair is followed if its answer is lost, but not if the cloud refuses it', async () => {
  for (const level of ['log', 'debug'] as const) jest.spyOn(console, level).mockImplementation(() => {});
  await signIn();
  const riskChecks = [{ id: 'check', createTime: 0, starts: Number.NEGATIVE_INFINITY, repairs: [] }];
  Object.assign(sim.world.networks.find(({ lnid }) => lnid === 'harborview0001')?.documents ?? {}, { riskChecks });
  const { result } = renderHook(() => useRepair(networkOf(sim, 'harborview0001'), 'check', () => {}), { wrapper });
  const repair = async (fault: Fault) => {
    line.fault = ({ route }) => (route.endsWith('/fix') ? fault : undefined);
    act(() => result.current.run());
    expect(result.current.repairs).toBeUndefined();
    await waitFor(() => expect(result.current.repairs).toBeDefined());
    return [result.current.isRepairing, overlays.list().length];
  };
  expect(await repair({ code: 5, msg: 'Not now' })).toEqual([false, 1]);
  expect(await repair('lost')).toEqual([true, 1]);
});
