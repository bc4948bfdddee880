import type { Ssid } from '#/services/device/wireless';
import type { Flag } from '#/services/Flag';
import { formatHomeWifiConfig } from './wirelessConfigApi';

const ssid = (wlanId: number | string, relatedRadio: string, enable: Flag = 'true'): Ssid => ({
  ssidName: `${wlanId}`,
  wlanId,
  relatedRadio,
  enable,
});

test('the SSIDs of a home make three groups', () => {
  const shapeOf = (...list: Ssid[]) =>
    formatHomeWifiConfig(list).map(({ type, isOpen, isDualfrequency, isNeedAdd, ssidList }) => [
      type,
      [isOpen && 'open', isDualfrequency && 'both', isNeedAdd && 'add'].filter(Boolean).join(),
      ssidList.map(({ wlanId, relatedRadio }) => `${wlanId} on ${relatedRadio}`).join(),
    ]);
  const none = (type: string) => [type, 'both,add', ''];
  expect(shapeOf(ssid(2, '1,2'), ssid(1, '1, 2'), ssid('7', '2', 'false'), ssid(5, '1'))).toEqual([
    ['master', 'open,both', '1 on 1,2'],
    ['guest', 'add', '7 on 2'],
    none('smart'),
  ]);
  expect(shapeOf(ssid(1, '1'), ssid(2, '1'), ssid(8, '1'), ssid(7, '2'))).toEqual([
    ['master', 'open', '1 on 1,2 on 2'],
    ['guest', 'open', '8 on 1,7 on 2'],
    none('smart'),
  ]);
});
