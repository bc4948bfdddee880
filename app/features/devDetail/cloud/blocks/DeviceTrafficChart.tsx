import type { DevicePage } from '../../common/devicePage';
import { deviceKey } from '../../common/useDevice';
import { readDeviceTraffic } from './readDeviceTraffic';
import { TrafficCard } from './TrafficCard';

/** The device's traffic during the last day. */
export const DeviceTrafficChart = ({ page, title }: { page: DevicePage; title: string }) => (
  <TrafficCard
    title={title}
    readKey={[...deviceKey(page), 'traffic']}
    read={() => readDeviceTraffic(page)}
    timezone={page.network.timezone}
  />
);
