import { QueryClientProvider } from '@tanstack/react-query';
import { act, render, screen } from '@testing-library/react-native';
import type { ReactElement } from 'react';
import { queryClient } from '#/core/useRead';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { networkOf, signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import type { Device } from '../../../../../simulator/world';
import { SwitchPortPanel } from '../../blocks/SwitchPortPanel';
import { deviceKey } from '../../common/useDevice';
import { DeviceSummary } from './DeviceSummary';

// Reading a switch's ports takes longer than these tests.
jest.mock('../../switch/findFeed', () => ({ findParent: async () => undefined, findUplink: async () => undefined }));

const sim = useSimulator({ site: 'kuma' });

beforeAll(async () => {
  for (const way of ['log', 'debug'] as const) jest.spyOn(console, way).mockImplementation(() => {});
  await signIn();
});
afterEach(() => queryClient.clear());

const open = (hostName: string) => {
  const device = sim.world.devices.find((otherDevice) => otherDevice.hostName === hostName) as Device;
  const { serialNumber, productType, productClass } = device;
  const item = { serialNumber, productType, productClass, onlineStatus: 'ON', staNums: 99 } as DeviceRecord;
  const page = { network: networkOf(sim, 'sciencemuseum1'), item, fromNimbo: true };
  const show = (element: ReactElement) =>
    render(<QueryClientProvider client={queryClient}>{element}</QueryClientProvider>);
  return { device, page, show, renew: () => act(() => queryClient.invalidateQueries({ queryKey: deviceKey(page) })) };
};

test('a page that is renewed shows the ports as they are now', async () => {
  const { device, page, show, renew } = open('Gallery switch');
  show(<SwitchPortPanel page={page} model={device.productClass} />);
  await screen.findAllByLabelText(/Linked/);
  for (const port of device.ports) port.enabled = false;
  await renew();
  await screen.findAllByLabelText(/Switched off/);
  expect(screen.queryAllByLabelText(/Linked/)).toHaveLength(0);
});

test('a page that is renewed shows how many clients an access point has now', async () => {
  const { device, page, show, renew } = open('Entrance hall');
  const clients = sim.world.clients.filter(({ parentSn }) => parentSn === device.serialNumber);
  show(<DeviceSummary page={page} device={page.item} isRestarting={false} />);
  await screen.findByText(`${clients.filter(({ online }) => online).length}`);
  for (const client of clients) client.online = false;
  await renew();
  await screen.findByText('0');
});
