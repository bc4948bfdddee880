import { LateNotice } from '#/components/screen/LateNotice';
import { getDeviceName } from '#/core/helpers/deviceInfo';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { labelled, listed } from '#/core/text/phrases';
import { useRead } from '#/core/useRead';
import { useInstalling } from '#/features/upgrade';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import { isAnyRestarted, isRestarting } from '#/model/devices/sentAway';
import { readAtMainDevice } from '#/model/onSite/mainDeviceSession';
import { networkKey } from '#/model/readKeys';
import { layerNameOf, layerOf } from '#/model/topology/layers';
import { useNetworkState } from '../networkPage/networkState';
import type { DetailWidgetProps } from './DetailWidgetProps';

const RESTARTING_INTERVAL_MS = 10000;

/**
 * If the user has restarted single devices, reads which devices are offline (`devices`): their number doesn't tell
 * whether these are the restarted ones. Returns undefined until that is known.
 */
const useOffline = ({ network, fromNimbo }: DetailWidgetProps, isAnyAway: boolean) => {
  const isNeeded = isAnyAway && isAnyRestarted();
  const read = async (): Promise<{ devices?: DeviceRecord[] }> => {
    if (!isNeeded) return {};
    const readAll = () => getDevicesList(network, fromNimbo);
    const { success, msg, deviceList } = await (fromNimbo ? readAll() : readAtMainDevice(network, readAll));
    if (!success) throw new Error(msg);
    return { devices: deviceList.filter((device) => !isOnlineNow(device)) };
  };
  const key = networkKey(network, 'offline', fromNimbo ? 'cloud' : 'site', isNeeded ? 'read' : 'notNeeded');
  return useRead(key, read, isNeeded ? RESTARTING_INTERVAL_MS : undefined).data;
};

/**
 * Says how many access points are offline, with a button that opens the reasons. Those that install firmware or were
 * restarted only get a note about that, so nothing is shown until it is known whether there are any.
 */
export function PointsOffline(target: DetailWidgetProps) {
  const { network, fromNimbo } = target;
  const { counts, isRestarting: areAllRestarting } = useNetworkState(network, fromNimbo);
  const isAnyAway = !!counts?.offlineCount;
  const installing = useInstalling(network, fromNimbo && isAnyAway);
  const offline = useOffline(target, isAnyAway);
  if (areAllRestarting) return null;
  const missingPoints = (installing?.missing ?? offline?.devices)?.filter(
    ({ devMode }) => layerNameOf(devMode) === 'apLayer',
  );
  const restartedPoints = missingPoints?.filter(isRestarting) ?? [];
  const offlineCount =
    (missingPoints?.length ?? layerOf(network.layers, 'apLayer').offlineCount) - restartedPoints.length;
  const params = fromNimbo ? ({ flag: 'FromNimbo', localOnly: false } as const) : { localOnly: true };
  return (
    <>
      {installing?.missing ? (
        <LateNotice tone="primary" icon="progress-clock" text={I18n.t('deviceUpdate.upgrading')} />
      ) : null}
      {counts && installing && offline && offlineCount ? (
        <LateNotice
          text={I18n.t('devDetail.pointsOffline', { count: offlineCount })}
          action={I18n.t('devDetail.why')}
          onAction={() => navigate('NetOffDevInfo', { network, ...params })}
        />
      ) : null}
      {restartedPoints.length ? (
        <LateNotice
          tone="primary"
          icon="restart"
          text={labelled(I18n.t('devDetail.restarting'), listed(restartedPoints.map(getDeviceName)))}
        />
      ) : null}
    </>
  );
}
