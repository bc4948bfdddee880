/*
 * Runs the hook against a simulated network and checks what the user is asked before a restart.
 * `overlays.show` is mocked, so a question is only recorded: nobody presses its button, and no
 * restart follows. The first test takes an offline device through the search for its port, the
 * second an online switch to the direct question. Both use the application's query client, and
 * clear it at the end so that reads don't carry over.
 */
import { QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { deviceNamed } from '#/components/switch/openedSwitch.fixture';
import { overlays } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';
import { queryClient } from '#/core/useRead';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { networkOf, signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import type { Device } from '../../../../simulator/world';
import { useDeviceActions } from './useDeviceActions';

const sim = useSimulator({ speed: 100 });

/**
 * It has to be the application's own client: `useDevice` asks `queryClient` directly for the state
 * of its read, and would find nothing there if the hook ran on another one.
 */
const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
);

test('the user is warned before he cuts the power of a device that installs firmware', async () => {
  for (const way of ['log', 'debug'] as const) jest.spyOn(console, way).mockImplementation(() => {});
  await signIn();
  const device = sim.world.devices.find(({ hostName }) => hostName === 'Floor 1 room 101') as Device;
  // Being offline sends `restart` to the search for the port instead of straight to the question.
  device.status = 'OFF';
  const now = Date.now();
  const job = { jobUniqueId: 'job', beginDate: now, startInterval: new Date(now).toISOString(), createTime: now };
  // The job has no end, so it is still running however long the search takes.
  const upgradeJobs = [{ ...job, ends: Number.POSITIVE_INFINITY, devices: [{ device, wanted: 'newer' }] }];
  const hotel = sim.world.networks.find(({ lnid }) => lnid === device.networkId);
  Object.assign(hotel?.documents ?? {}, { upgradeJobs });
  const shown = jest.spyOn(overlays, 'show').mockReturnValue({} as never);

  const { serialNumber, productType, productClass } = device;
  const item = { serialNumber, productType, productClass, onlineStatus: 'OFF' } as DeviceRecord;
  const page = { network: networkOf(sim, 'harborview0001'), item, fromNimbo: true };
  const { result } = renderHook(() => useDeviceActions(page), { wrapper });
  await act(() => result.current.restart());
  // The question waits for both the search and the firmware check, and the check alone is given up
  // to 15 seconds. So this waits up to 20, within the 30 of the whole test.
  await waitFor(() => expect(shown).toHaveBeenCalled(), { timeout: 20000 });
  // The port has to come first and the warning after it, as `sentences` gets them in that order.
  const message = expect.stringMatching(new RegExp(`port .*${I18n.t('deviceUpdate.keepPower')}`));
  expect(shown).toHaveBeenCalledWith(expect.objectContaining({ message }));
  queryClient.clear();
}, 30000);

test('pressing "Restart" twice asks only once', async () => {
  const { serialNumber, productType, productClass } = deviceNamed(sim, 'Floor 1 switch');
  const item = { serialNumber, productType, productClass, onlineStatus: 'ON' } as DeviceRecord;
  const page = { network: networkOf(sim, 'harborview0001'), item, fromNimbo: true };
  const shown = jest.spyOn(overlays, 'show').mockReturnValue({} as never);
  // Spying on a method that is already mocked returns the same mock, so the call from the first
  // test could be counted here, too.
  shown.mockClear();
  const { result } = renderHook(() => useDeviceActions(page), { wrapper });
  // The second call starts before the first has got past its `await`, and without a render in
  // between, as with two quick presses.
  await act(() => Promise.all([result.current.restart(), result.current.restart()]));
  expect(shown).toHaveBeenCalledTimes(1);
  queryClient.clear();
});
