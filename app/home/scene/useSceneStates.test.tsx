import { QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { queryClient } from '#/core/useRead';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { networkOf, signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import { prepareHome } from '../project/homes/prepareHome';
import { useSceneStates } from './useSceneStates';

const sim = useSimulator({ speed: 100 });
const line = useFaultyLine(sim);
beforeAll(async () => {
  for (const method of ['log', 'debug', 'warn'] as const) jest.spyOn(console, method).mockImplementation(() => {});
  await signIn('owner@example.com');
});
afterEach(() => queryClient.clear());

const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
);

test('a refresh finds the children’s limits once the router is online again', async () => {
  const home = networkOf(sim, 'birchroad00007');
  const routers = sim.world.devices.filter(({ lanId }) => lanId === 'home');
  for (const router of routers) router.status = 'OFF';
  await prepareHome(home);
  const { result } = renderHook(() => useSceneStates(home), { wrapper });
  await waitFor(() => expect(result.current.states.online_guard.isFailed).toBe(true));
  // The Wi-Fi's hours come from the cloud, even if the router has never reported its time zone.
  await waitFor(() => expect(result.current.states.health).toEqual({ isOpen: false }));
  for (const router of routers) router.status = 'ON';
  act(() => result.current.refetch());
  await waitFor(() => expect(result.current.states.online_guard.isOpen).toBe(false), { timeout: 10000 });
});

test('Wi-Fis that the cloud leaves out are unknown, not off', async () => {
  line.fault = ({ route }) => (/\/wifi$/.test(route) ? { code: 0 } : undefined);
  const home = networkOf(sim, 'birchroad00007');
  await prepareHome(home);
  const { result } = renderHook(() => useSceneStates(home), { wrapper });
  await waitFor(() => expect(result.current.states.guest_ssid).toEqual({ isFailed: true }));
  line.mend();
  act(() => result.current.refetch());
  await waitFor(() => expect(result.current.states.guest_ssid.isOpen).toBe(true));
});

test('the last known state of the Wi-Fis is no longer shown once the cloud can’t be reached', async () => {
  const home = networkOf(sim, 'birchroad00007');
  await prepareHome(home);
  line.fault = () => 'cut';
  const { result } = renderHook(() => useSceneStates(home), { wrapper });
  expect(result.current.states.guest_ssid.isOpen).toBe(true);
  // Their form could show an outdated password.
  expect(result.current.groups).toBeUndefined();
  await waitFor(() => expect(result.current.states.guest_ssid).toEqual({ isFailed: true }), { timeout: 10000 });
  line.mend();
});

test('a failed refresh is reported, because the states may be out of date', async () => {
  const home = networkOf(sim, 'birchroad00007');
  await prepareHome(home);
  const { result } = renderHook(() => useSceneStates(home), { wrapper });
  await waitFor(() => expect(result.current.groups).toBeDefined());
  expect(result.current.error).toBeUndefined();
  line.fault = () => 'cut';
  act(() => result.current.refetch());
  await waitFor(() => expect(result.current.error).toBeTruthy(), { timeout: 10000 });
  line.mend();
  act(() => result.current.refetch());
  await waitFor(() => expect(result.current.error).toBeUndefined(), { timeout: 10000 });
});

test('while the router is away, nobody knows how many devices are on a Wi-Fi; once it is back, they are counted', async () => {
  const home = networkOf(sim, 'birchroad00007');
  const routers = sim.world.devices.filter(({ lanId }) => lanId === 'home');
  for (const router of routers) router.status = 'OFF';
  await prepareHome(home);
  const { result, rerender } = renderHook(() => useSceneStates(home), { wrapper });
  await waitFor(() => expect(queryClient.isFetching()).toBe(0));
  expect(result.current.states.guest_ssid).toEqual({ isOpen: true });
  for (const router of routers) router.status = 'ON';
  await prepareHome(home);
  rerender({});
  expect(result.current.states.guest_ssid).toEqual({ isOpen: true });
  await waitFor(() => expect(result.current.states.guest_ssid.subTips).toBe('1 device'), { timeout: 10000 });
});
