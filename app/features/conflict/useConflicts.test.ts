import { act, renderHook } from '@testing-library/react-native';
import { Urls } from '#/core/constants/Urls';
import { perpareCreateNetData } from '#/model/create/perpareCreateNetData';
import { useSimulator } from '#/testing/simulator';
import { joinWifi } from '../../../simulator/air';
import type { Device } from '../../../simulator/world';
import { remainingDevices, useConflicts } from './useConflicts';

const sim = useSimulator();
jest.mock('#/model/onSite/askDevicePassword', () => ({
  passwordScreen: () => ({
    setState: ({ onInputPwdConfirm }: { onInputPwdConfirm?: (password: string) => void }) =>
      onInputPwdConfirm?.('Network-2026'),
  }),
}));

test('on site, after the session has ended, the user is asked for the network’s password, and the device gets it', async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  sim.world.newPhone.ssid = 'MapleStreet';
  const device = sim.world.devices.find(({ hostName }) => hostName === 'Old branch') as Device;
  const { serialNumber: sn, productClass: deviceType, networkId } = device;
  const network = { lnid: 'maplestreet001', networkName: 'Maple Street Office' };
  const conflictList = [{ sn, deviceType, networkId, toNetworkId: network.lnid }];
  // A device that can't be found. The other one is added all the same.
  const gone = { sn: 'gone', deviceType: 'KIV', networkId, toNetworkId: network.lnid };
  const { result } = renderHook(() =>
    useConflicts({ network, conflictList: [...conflictList, gone], kestroSid: 'ended' }),
  );
  act(() => result.current.changeEntry(networkId, { onInput: device.password }));
  await act(async () => result.current.onAddDevice?.(result.current.entries[0] as never));
  expect(result.current.entries).toMatchObject([{ state: 'fail', joined: [sn] }]);
  expect(result.current.entries.flatMap(remainingDevices)).toEqual([gone]);
  expect(device).toMatchObject({ networkId: network.lnid, password: 'Network-2026' });
});

test('from afar nothing is added, because another device near the phone may have the same address', () => {
  const conflictList = [{ sn: 'QKKIV00001018', deviceType: 'KIV', networkId: 'oldbranch00001', ip: '192.168.110.6' }];
  const { result } = renderHook(() => useConflicts({ conflictList, mainDeviceUrl: 'http://10.200.0.1:20101' }));
  expect(result.current.onAddDevice).toBeUndefined();
});

test('a router that has left its old network is found without asking for its password again', async () => {
  const wifi = '@Tolvar-m4D7E';
  sim.world.newPhone.ssid = wifi;
  for (const phone of sim.world.phones.values()) joinWifi(sim.world, phone, wifi);
  const router = sim.world.devices.find(({ lanId }) => lanId === 'new-kov') as Device;
  Object.assign(router, { networkId: 'oldclinic00001', networkName: 'Old clinic', password: 'Clinic-2026' });
  const discover = (password: string) => perpareCreateNetData(Urls.kestro, 'pelvo', password, wifi);
  const foundResult = await discover('pelvo');
  if (foundResult.error || foundResult.isPykDevice || !foundResult.isNewNetwork)
    throw new Error('Nothing new was found.');
  const onRouterFree = jest.fn();
  const { conflictList, kestroSid } = foundResult;
  const renewSid = async () => kestroSid;
  const { result } = renderHook(() => useConflicts({ conflictList, kestroSid: 'ended', renewSid, onRouterFree }));
  act(() => result.current.changeEntry('oldclinic00001', { onInput: 'Clinic-2026' }));
  await act(async () => result.current.onAddDevice?.(result.current.entries[0] as never));
  expect(onRouterFree).toHaveBeenCalledWith('Clinic-2026');
  expect(await discover(onRouterFree.mock.calls[0][0])).toMatchObject({ isNewNetwork: true, conflictCount: 0 });
});
