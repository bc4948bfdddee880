import { useMemo } from 'react';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import { CloudDeviceFrame } from './blocks/CloudDeviceFrame';
import { ConnectivityTimeline } from './blocks/ConnectivityTimeline';
import { DeviceLogBlock } from './blocks/DeviceLogBlock';
import { DeviceSummary } from './blocks/DeviceSummary';
import { DeviceTrafficChart } from './blocks/DeviceTrafficChart';
import { PerformanceChart } from './blocks/PerformanceChart';

/**
 * The page of an enterprise device, mostly an access point, from the cloud's data: how busy it is, when it was online,
 * its traffic and its log.
 */
export default function DevDetailInfoEn({ route }: ScreenProps<'DevDetailInfoEn'>) {
  const page = useMemo(() => ({ ...route.params, fromNimbo: true }), [route.params]);
  return (
    <CloudDeviceFrame
      page={page}
      head={(device, isRestarting, isUpdating) => <DeviceSummary {...{ page, device, isRestarting, isUpdating }} />}
    >
      {(device) => {
        const isOnline = isOnlineNow(device);
        return (
          <>
            <PerformanceChart page={page} isOnline={isOnline} />
            <ConnectivityTimeline page={page} state={device.onlineStatus} />
            <DeviceTrafficChart page={page} title={I18n.t('devDetailIntl.trafficSummary')} />
            <DeviceLogBlock page={page} />
          </>
        );
      }}
    </CloudDeviceFrame>
  );
}
