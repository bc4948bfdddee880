/*
 * Runs the real search for new devices against the simulator, with a gateway whose firmware is
 * older than the one in the firmware list, and renders the result. The test passes if the extra
 * switch appears in the topology and a press on it reaches `onHiddenSwitch`.
 */
import { QueryClientProvider } from '@tanstack/react-query';
import { fireEvent, render, screen } from '@testing-library/react-native';
import { Urls } from '#/core/constants/Urls';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { queryClient } from '#/core/useRead';
import { perpareCreateNetData } from '#/model/create/perpareCreateNetData';
import type { NewDevices } from '#/model/create/types';
import { useSimulator } from '#/testing/simulator';
import { FoundDevices } from './FoundDevices';

const sim = useSimulator();
const WIFI = '@Tolvar-m7F3A';
// The query client is shared with the app code, so its cached reads would otherwise outlive the
// tests.
afterAll(() => queryClient.clear());

test('a switch that the old gateway does not list is drawn, and can be pressed', async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  sim.world.newPhone.ssid = WIFI;
  const gateway = sim.world.devices.find(({ lanId, role }) => lanId === 'new' && role === 'master');
  Object.assign(gateway ?? {}, { software: 'VU_3.0(1)B11P55, Release(06181507)' });
  const versionCode = 'VU_3.0(1)B62P99, Release(09181507)';
  const newer = { devType: 'VU', supportPids: 'VU32::1.xx', versionCode, fileName: 'vu.bin', fileSize: 1 };
  // This has to be in the store before the render, because the look for the switch starts when the
  // component mounts.
  store.dispatch(appActions.setDevFirmwareList([newer]));
  const found = (await perpareCreateNetData(Urls.kestro, 'pelvo', 'pelvo', WIFI)) as NewDevices;
  const onHiddenSwitch = jest.fn();
  render(
    <QueryClientProvider client={queryClient}>
      <FoundDevices newDevices={found} onConflicts={jest.fn()} onHiddenSwitch={onHiddenSwitch} hasHelp={false} />
    </QueryClientProvider>,
  );
  // The first drawing comes without the switch, which is added once an asynchronous read has
  // answered, so the test has to wait for its label.
  fireEvent.press(await screen.findByText(I18n.t('NetInfoDetail.smartMonitorSw')));
  expect(onHiddenSwitch).toHaveBeenCalled();
});
