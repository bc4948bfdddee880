import { queryClient } from '#/core/useRead';
import type { DevicePage } from '../common/devicePage';
import { deviceKey } from '../common/useDevice';
import type { SwitchState } from './session';

/** Whether the device whose Wi-Fi the phone uses is connected to this switch, as far as its open page knows. */
export const feedsPhone = (page: Pick<DevicePage, 'item' | 'fromNimbo'>): boolean => {
  const { devices = [], links = {} } =
    queryClient.getQueryData<SwitchState>([...deviceKey(page), 'panel'])?.details ?? {};
  const phoneDeviceSn = devices.find(({ isDirect }) => isDirect)?.serialNumber;
  // The uplink also lists devices that are connected elsewhere.
  return Object.values(links).some(
    ({ uplink, linkDevArray = [] }) =>
      !uplink && linkDevArray.some(({ serialNumber }) => serialNumber === phoneDeviceSn),
  );
};
