import { fireEvent, render, screen } from '@testing-library/react-native';
import { PartsInFront } from '#/core/inFront';
import { navigate } from '#/core/navigation';
import { overlays } from '#/core/overlays';
import { checkNewNetwork } from '#/model/create/checkNewNetwork';
import type { Created } from '../routes';
import { ResultPage } from './ResultPage';

jest.mock('#/core/navigation', () => ({
  ...jest.requireActual('#/core/navigation'),
  navigate: jest.fn(),
  useBackButton: jest.fn(),
}));
jest.mock('#/components/header/useHeader', () => ({ useHeader: jest.fn() }));
jest.mock('./afterCreation', () => ({ tellCloud: jest.fn(), whyNotInCloud: () => '' }));
jest.mock('../start/PassOn', () => ({ PassOn: () => null }));
jest.mock('./useSpeedTest', () => ({ useSpeedTest: () => ({ speeds: { downs: [], ups: [] }, start: jest.fn() }) }));
jest.mock('#/model/create/checkNewNetwork', () => ({ checkNewNetwork: jest.fn() }));
jest.mock('#/services/device/phoneWifi', () => ({ checkWifiConnect: async () => ({ success: true }) }));

const point = { productType: 'KIV', productClass: 'KIV40', serialNumber: 'AP' };
const router = { productType: 'GATEWAY', productClass: 'KOV200-P', softwareVersion: 'KUMA KOV_3.0(1)B31P2' };

/** Returns a new network without Internet. */
const offlineNetwork = (networkData: object) =>
  ({
    network: { lnid: 'new', networkName: 'New' },
    ...{ mainDevice: point, networkData: { masterList: [point], ...networkData }, resultDeviceList: [], overlaps: [] },
    ...{ isConnectNetwork: true, isOnline: false, resultCount: 1, createNetTakeTime: 60000 },
  }) as unknown as Created;

test.each([
  ['several access points', { gwLayerDevices: [], skills: [] }, undefined],
  ['a single one', { gwLayerDevices: [], skills: ['wanControl'] }, 'EditNetAccount'],
  ['a command-line router', { gwLayerDevices: [router], routeDevice: router, skills: [] }, 'KovNetConfig'],
])('without Internet, %s leads to the device that has the lines', (_, found, page) => {
  jest.mocked(navigate).mockClear();
  render(<ResultPage created={offlineNetwork(found)} onWifi={jest.fn()} />);
  // Praise would cover what is wrong.
  expect(overlays.list()).toEqual([]);
  const button = screen.queryByText('Check the line');
  if (button) fireEvent.press(button);
  expect(jest.mocked(navigate).mock.lastCall?.[0]).toBe(page);
});

test('after a visit to its Internet lines, the network is checked again', async () => {
  const check = { isOnWifi: true, isConnectNetwork: true, isRefused: false, isOnline: true };
  jest.mocked(checkNewNetwork).mockResolvedValue(check);
  const created = offlineNetwork({ gwLayerDevices: [], skills: ['wanControl'] });
  const page = (isFocused: boolean) => (
    <PartsInFront isFocused={isFocused}>
      <ResultPage created={created} onWifi={jest.fn()} />
    </PartsInFront>
  );
  const { rerender } = render(page(true));
  fireEvent.press(screen.getByText('Check the line'));
  rerender(page(false));
  expect(checkNewNetwork).not.toHaveBeenCalled();
  rerender(page(true));
  expect(await screen.findByText('Measure again')).toBeOnTheScreen();
  expect(screen.queryByText('Check the line')).not.toBeOnTheScreen();
});
