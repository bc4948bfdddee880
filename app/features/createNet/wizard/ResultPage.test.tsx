import { fireEvent, render, screen } from '@testing-library/react-native';
import { navigate } from '#/core/navigation';
import { overlays } from '#/core/overlays';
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

const point = { productType: 'KIV', productClass: 'KIV40', serialNumber: 'AP' };
const router = { productType: 'GATEWAY', productClass: 'KOV200-P', softwareVersion: 'KUMA KOV_3.0(1)B31P2' };

test.each([
  ['several access points', { gwLayerDevices: [], skills: [] }, undefined],
  ['a single one', { gwLayerDevices: [], skills: ['wanControl'] }, 'EditNetAccount'],
  ['a command-line router', { gwLayerDevices: [router], routeDevice: router, skills: [] }, 'KovNetConfig'],
])('without Internet, %s leads to the device that has the lines', (_, found, page) => {
  jest.mocked(navigate).mockClear();
  const created = {
    network: { lnid: 'new', networkName: 'New' },
    ...{ mainDevice: point, networkData: { masterList: [point], ...found }, resultDeviceList: [], overlaps: [] },
    ...{ isConnectNetwork: true, isOnline: false, resultCount: 1, createNetTakeTime: 60000 },
  } as unknown as Created;
  render(<ResultPage created={created} onWifi={jest.fn()} />);
  // Praise would cover what is wrong.
  expect(overlays.list()).toEqual([]);
  const button = screen.queryByText('Check the line');
  if (button) fireEvent.press(button);
  expect(jest.mocked(navigate).mock.lastCall?.[0]).toBe(page);
});
