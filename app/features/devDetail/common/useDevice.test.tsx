import { QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { overlays } from '#/core/overlays';
import { queryClient } from '#/core/useRead';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { networkOf, onSite, signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import { mainDeviceOf } from '../../../../simulator/air';
import type { Device, Lan } from '../../../../simulator/world';
import { useDevice } from './useDevice';

const sim = useSimulator();

beforeAll(async () => {
  for (const way of ['log', 'debug'] as const) jest.spyOn(console, way).mockImplementation(() => {});
  await signIn();
});
afterEach(() => queryClient.clear());

const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
);

/** Makes pages renew their data a hundred times as often. */
const hurry = () => {
  const every = globalThis.setInterval;
  return jest
    .spyOn(globalThis, 'setInterval')
    .mockImplementation(((run: () => void, ms = 0) => every(run, ms / 100)) as typeof setInterval);
};

test('an open page shows that its device has gone offline', async () => {
  const hurried = hurry();
  const device = sim.world.devices.find(({ hostName }) => hostName === 'Floor 1 lobby') as Device;
  const { serialNumber, productType, productClass } = device;
  const item = { serialNumber, productType, productClass, onlineStatus: 'ON' } as DeviceRecord;
  const page = { network: networkOf(sim, 'harborview0001'), item, fromNimbo: true };
  const { result } = renderHook(() => useDevice(page), { wrapper });
  await waitFor(() => expect(result.current.data?.onlineStatus).toBe('ON'));
  device.status = 'OFF';
  await waitFor(() => expect(result.current.data?.onlineStatus).toBe('OFF'), { timeout: 5000 });
  hurried.mockRestore();
});

test('if the user gives no password, only a refresh asks again, and the refused one is sent only once', async () => {
  const hurried = hurry();
  const asked = jest.spyOn(overlays, 'show').mockImplementation((entry) => {
    if (entry.kind === 'password') entry.answer(undefined);
    return {} as never;
  });
  const network = await onSite(sim, 'harborview0001');
  const gateway = mainDeviceOf(sim.world, sim.world.lans.find(({ id }) => id === 'hotel') as Lan) as Device;
  const { serialNumber, productType, productClass } = gateway;
  network.mainDeviceSn = serialNumber;
  const item = { serialNumber, productType, productClass, onlineStatus: 'ON' } as DeviceRecord;
  // Another user has changed the password.
  gateway.password = 'Changed-2027';
  gateway.sessions.clear();

  const { result } = renderHook(() => useDevice({ network, item, fromNimbo: false }), { wrapper });
  await waitFor(() => expect(result.current.error).toBeTruthy(), { timeout: 5000 });
  await act(() => new Promise((resolve) => setTimeout(resolve, 1500)));
  expect(asked).toHaveBeenCalledTimes(1);
  await act(() => result.current.refetch());
  expect(asked).toHaveBeenCalledTimes(2);
  expect(gateway.failedLogins).toBe(1);
  hurried.mockRestore();
});
