import { QueryClientProvider } from '@tanstack/react-query';
import { fireEvent, render, screen } from '@testing-library/react-native';
import { queryClient } from '#/core/useRead';
import { type BridgeLink, getWirelessBridgeQuality } from '#/model/devices/bridgeQuality';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDeviceInfo } from '#/model/devices/getDevicesList';
import { atDevice } from '#/model/onSite/deviceSession';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { DeviceError } from '#/services/device/DeviceError';
import { DevDetailMeshLink } from './DevDetailMeshLink';
import { DevDetailRadio } from './DevDetailRadio';

jest.mock('#/model/devices/bridgeQuality');
jest.mock('#/model/devices/getDevicesList');
jest.mock('#/model/onSite/deviceSession');
const look = jest.mocked(getWirelessBridgeQuality);
afterEach(() => queryClient.clear());

const linkOf = (ssid: string, rxrate: number, aliasName: string) =>
  ({
    bridgeData: { ssid, rxrate, flowup: 0, flowdown: 0 },
    rootAp: { aliasName, serialNumber: 'ROOT1' },
  }) as BridgeLink;
const item = { serialNumber: 'NODE1', ...linkOf('Hotel', 300, 'tolvar') } as DeviceRecord & BridgeLink;

const show = (device: typeof item) =>
  render(
    <QueryClientProvider client={queryClient}>
      <DevDetailMeshLink network={{ lnid: 'hotel' } as NetworkRecord} item={device} />
    </QueryClientProvider>,
  );

const open = (connStatus: string) => {
  const found = { ...item, ...linkOf('@Tolvar-Repeater', 866, 'Lobby'), connStatus };
  look.mockResolvedValue({ code: 0, deviceList: [found] });
  show(item);
};

test('a link shows its last figures until the present ones are read', async () => {
  open('1');
  screen.getByText('Linked to ROOT1');
  screen.getByText('Mesh link');
  await screen.findByText('Linked to Lobby');
  screen.getByText('Repeater link');
  screen.getByText('866 Mbps');
});

test('the other end of a link is shown by its name, even if only its serial number is returned', async () => {
  const root = { serialNumber: 'ROOT1', aliasName: 'Lobby' } as DeviceRecord;
  jest.mocked(getDeviceInfo).mockResolvedValue({ code: 0, msg: '', data: { ...root, success: true, msg: '' } });
  look.mockResolvedValue({
    code: 0,
    deviceList: [{ ...item, ...linkOf('Hotel', 866, ''), connStatus: '1' }],
  });
  show({ serialNumber: 'NODE1' } as typeof item);
  await screen.findByText('866 Mbps');
  screen.getByText('Linked to Lobby');
});

test('a link that is down keeps its last figures', async () => {
  open('0');
  await look.mock.results.at(-1)?.value;
  await screen.findByText('300 Mbps');
  screen.getByText('Linked to ROOT1');
});

test('the radios of a device with its own password are read after a press', async () => {
  const known = { channel24: '6', channel5: '44', txpower24: '100', txpower5: '100' };
  const ask = jest.mocked(atDevice).mockImplementation(async (_, __, mayAsk) => {
    if (!mayAsk) throw new DeviceError('Wrong password', 401);
    return known as never;
  });
  render(
    <QueryClientProvider client={queryClient}>
      <DevDetailRadio
        network={{ lnid: 'hotel' } as NetworkRecord}
        fromNimbo={false}
        item={{ serialNumber: 'POINT1' } as DeviceRecord}
        deviceInfo={{ devType: 'AP', online: 'ON' }}
      />
    </QueryClientProvider>,
  );
  fireEvent.press(await screen.findByText('The device has a password of its own'));
  await screen.findByText('2.4G: 6, 5G: 44');
  expect(ask).toHaveBeenCalledTimes(2);
});
