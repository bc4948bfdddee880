import { QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { queryClient } from '#/core/useRead';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { networkOf, signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import { useLoopSwitches } from './useLoopSwitches';

jest.mock('@react-navigation/native', () => ({
  ...jest.requireActual('@react-navigation/native'),
  useIsFocused: () => true,
}));

const sim = useSimulator({ speed: 100 });
const line = useFaultyLine(sim, '/');

beforeAll(async () => {
  for (const level of ['log', 'debug'] as const) jest.spyOn(console, level).mockImplementation(() => {});
  await signIn();
});
afterAll(() => queryClient.clear());

test('where no switch takes the guard, the programme stays open and its list says why', async () => {
  const onChanged = jest.fn();
  const params = { network: networkOf(sim, 'harborview0001') };
  const { result } = renderHook(() => useLoopSwitches(params, true, onChanged), {
    wrapper: ({ children }: { children: ReactNode }) => (
      <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
    ),
  });
  await waitFor(() => expect(result.current.isRead).toBe(true), { timeout: 20000 });
  const turnOn = async () => {
    act(() => result.current.set(result.current.eligible, true, true));
    await waitFor(() => expect(result.current.isBusy).toBe(true));
    await waitFor(() => expect(result.current.isBusy).toBe(false), { timeout: 20000 });
  };
  line.fault = ({ method, route }) =>
    method !== 'GET' && /loop/.test(route) ? { code: 5, msg: 'For reading only' } : undefined;
  await turnOn();
  expect(result.current.switches.every(({ errorMsg }) => errorMsg)).toBe(true);
  expect(onChanged).not.toHaveBeenCalled();
  line.mend();
  await turnOn();
  expect(onChanged).toHaveBeenCalledWith(true);
}, 60000);
