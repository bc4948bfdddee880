import { useEffect } from 'react';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { useClients } from '#/features/clients';
import { printersKey, readPrinters } from '#/features/netServices';
import type { StaInfo } from '#/model/clients/getStaInfoList';
import { staFilterKey } from '#/model/readKeys';
import type { HomeWifiGroup } from '#/model/settings/wirelessConfigApi';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Ssid } from '#/services/device/wireless';
import { useGuarded } from '../guard/useGuarded';
import { useHomeState } from '../project/homes/useHomeState';
import { onlineRouter } from '../shared/onlineRouter';
import { useHomeWifi } from '../shared/useHomeWifi';
import { useHealthTimes } from './health/healthTimes';
import { readDenied } from './readDenied';
import type { SceneKey } from './sceneItems';

/** Whether an item is on, with a note about it. `isOpen` is undefined until it has been read. */
export type SceneState = { isOpen?: boolean; subTips?: string; isFailed?: boolean };

type Read<T> = { data?: T; error: unknown; isFetching: boolean };

const stateOf = <T>({ data, error, isFetching }: Read<T>, state: (data: T) => SceneState): SceneState =>
  data === undefined ? { isFailed: !!error && !isFetching } : state(data);

const wifiState = (groups: HomeWifiGroup[], type: HomeWifiGroup['type'], clients?: StaInfo[]): SceneState => {
  const { isOpen = false, ssidList = [] } = groups.find((group) => group.type === type) ?? {};
  const names = ssidList.map(({ ssidName }) => ssidName);
  const count = clients?.filter(({ ssid = '' }) => names.includes(ssid)).length;
  return { isOpen, subTips: isOpen && count !== undefined ? I18n.t('scene.smartTips', { count }) : undefined };
};

const isBoosted = ({ enable, xpressEnable }: Ssid) => `${enable}` === 'true' && `${xpressEnable}` === 'true';

export const useSceneStates = (network: NetworkRecord) => {
  const t = I18n.t;
  const home = useHomeState(network);
  const wifi = useHomeWifi(network);
  const clients = useClients(network, true);
  const guarded = useGuarded(network);
  const printers = useRead(printersKey(network), () => readPrinters(network));
  const denied = useRead(staFilterKey(network, 'denied'), () => readDenied(network));
  const wifiHours = useHealthTimes(network, 0);
  const quietHours = useHealthTimes(network, 1);

  const isLed = !!onlineRouter(network).router;
  // biome-ignore lint/correctness/useExhaustiveDependencies: a router that is back tells whom it guards
  useEffect(() => {
    if (isLed && guarded.error) void guarded.refetch();
  }, [isLed]);

  const { groups } = wifi;
  const online = clients.data?.staList;
  // Shows the last known Wi-Fis until they are read, but not after a failure.
  const readWifi = { ...wifi, data: wifi.data || !wifi.error ? groups : undefined };
  const hours = [wifiHours, quietHours];
  const isTimed = hours.some(({ data }) => data?.time);
  const states: Record<SceneKey, SceneState> = {
    online_guard: stateOf(guarded, ({ staList }) => {
      const aclCount = staList.filter(({ isConfigAcl }) => isConfigAcl).length;
      return { isOpen: aclCount > 0, subTips: t('scene.onlineGuardTip', { aclCount }) };
    }),
    smart_home: stateOf(readWifi, (allGroups) => wifiState(allGroups, 'smart', online)),
    guest_ssid: stateOf(readWifi, (allGroups) => wifiState(allGroups, 'guest', online)),
    game: stateOf(readWifi, () => ({ isOpen: !!wifi.gameWifis?.some(isBoosted) })),
    cloud_print: stateOf(printers, ({ length: count }) => ({
      isOpen: count > 0,
      subTips: t('scene.printTips', { count }),
    })),
    blacklist: stateOf(denied, ({ length: count }) => ({
      isOpen: count > 0,
      subTips: t('scene.smartTips', { count }),
    })),
    health:
      isTimed || hours.every(({ data }) => data)
        ? { isOpen: isTimed }
        : { isFailed: hours.some(({ error, isFetching }) => !!error && !isFetching) },
  };
  const reads = [home, wifi, clients, guarded, printers, denied, ...hours];
  return {
    states,
    /** Undefined until they have been read: their form could show an outdated password. */
    groups: wifi.data && groups,
    staList: guarded.data?.staList,
    /** Why some of it may be out of date. */
    error: reads.find(({ data, error }) => data && error)?.error,
    isRefetching: reads.some(({ isRefetching }) => isRefetching),
    refetch: () => {
      for (const { refetch } of reads) void refetch();
    },
  };
};
