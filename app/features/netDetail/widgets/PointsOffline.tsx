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
import { explainOffline, isAnyRestarted, isRestarting } from '#/model/devices/sentAway';
import { readAtMainDevice } from '#/model/onSite/mainDeviceSession';
import { networkKey } from '#/model/readKeys';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { layerNameOf, layerOf } from '#/model/topology/layers';
import type { Counts } from '#/model/topology/TopoLayer';
import { useNetworkState } from '../networkPage/networkState';
import type { DetailWidgetProps } from './DetailWidgetProps';

const RESTARTING_INTERVAL_MS = 10000;

/**
 * If the user has restarted single devices, reads which devices are offline (`devices`): their number doesn't tell for
 * sure whether these are the restarted ones. Returns undefined until that is known, or can't be read.
 */
const useOffline = (
  { network, fromNimbo }: DetailWidgetProps,
  isAnyAway: boolean,
): { devices?: DeviceRecord[] } | undefined => {
  const isNeeded = isAnyAway && isAnyRestarted();
  const read = async (): Promise<{ devices?: DeviceRecord[] }> => {
    if (!isNeeded) return {};
    const readAll = () => getDevicesList(network, fromNimbo);
    const { success, msg, deviceList } = await (fromNimbo ? readAll() : readAtMainDevice(network, readAll));
    if (!success) throw new Error(msg);
    return { devices: deviceList.filter((device) => !isOnlineNow(device)) };
  };
  const key = networkKey(network, 'offline', fromNimbo ? 'cloud' : 'site', isNeeded ? 'read' : 'notNeeded');
  const { data, isFetched } = useRead(key, read, isNeeded ? RESTARTING_INTERVAL_MS : undefined);
  return data ?? (isFetched ? {} : undefined);
};

type PointStates = {
  /** How many access points are offline without a known reason. */
  offlineCount: number;
  /** A text about those that the user has restarted. */
  restartText?: string;
  isUpdating?: boolean;
};

const statesOf = (devices: DeviceRecord[]): PointStates => {
  const points = devices.filter(({ devMode }) => layerNameOf(devMode) === 'apLayer');
  const names = points.filter(isRestarting).map(getDeviceName);
  const restartText = names.length ? labelled(I18n.t('devDetail.restarting'), listed(names)) : undefined;
  return { offlineCount: points.length - names.length, restartText };
};

/** Returns what the numbers of devices tell. It isn't known which ones are offline. */
const statesByCounts = (network: NetworkRecord, counts: Counts): PointStates => {
  const { offlineCount: pointCount } = layerOf(network.layers, 'apLayer');
  const { missingCount, task } = explainOffline(network, counts);
  const offlineCount = Math.min(pointCount, missingCount);
  if (offlineCount === pointCount) return { offlineCount };
  return task === 'updating'
    ? { offlineCount, isUpdating: true }
    : { offlineCount, restartText: I18n.t('devDetail.restarting') };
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
  if (!isAnyAway || areAllRestarting || !offline) return null;
  const devices = installing?.missing ?? offline.devices;
  const { offlineCount, restartText, isUpdating } = devices ? statesOf(devices) : statesByCounts(network, counts);
  const params = fromNimbo ? ({ flag: 'FromNimbo', localOnly: false } as const) : { localOnly: true };
  return (
    <>
      {installing?.missing || isUpdating ? (
        <LateNotice tone="primary" icon="progress-clock" text={I18n.t('deviceUpdate.upgrading')} />
      ) : null}
      {installing && offlineCount ? (
        <LateNotice
          text={I18n.t('devDetail.pointsOffline', { count: offlineCount })}
          action={I18n.t('devDetail.why')}
          onAction={() => navigate('NetOffDevInfo', { network, ...params })}
        />
      ) : null}
      {restartText ? <LateNotice tone="primary" icon="restart" text={restartText} /> : null}
    </>
  );
}
