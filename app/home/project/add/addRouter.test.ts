import * as navigation from '#/core/navigation';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { gotoChooseUpstream } from './addRouter';

let mockSsid = '';
jest.mock('#/components/network/mayUseWifi', () => ({ mayUseWifi: async () => true }));
jest.mock('#/platform/wifi', () => ({ wifi: { getSSID: async () => mockSsid } }));

test.each([
  ['its Wi-Fi on 5 GHz', 'Attic_5G', 'Attic_5G'],
  ['another Wi-Fi, perhaps the one that gives the router its Internet', 'BirchRoad7', 'Attic'],
])('a router gets another Wi-Fi for its Internet while the phone is on %s', async (_, phoneSsid, SSID) => {
  mockSsid = phoneSsid;
  const navigate = jest.spyOn(navigation, 'navigate').mockReturnValue(undefined as never);
  const ssidList = [{ ssidName: 'Attic' }, { ssidName: 'Attic_5G' }];
  await gotoChooseUpstream({ lnid: 'attic', mainProductClass: 'ZO-M1', ssidList } as NetworkRecord);
  const selectProduct = expect.objectContaining({ name: 'ZO-M1' });
  expect(navigate.mock.lastCall).toEqual(['FindDeviceAndCheckNet', { SSID, selectProduct }]);
});
