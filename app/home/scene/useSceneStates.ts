import { useEffect, useRef } from 'react';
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
import { onlineRouterOf } from '../shared/onlineRouterOf';
import { useHomeWifi } from '../shared/useHomeWifi';
import { useHealthTimes } from './health/healthTimes';
import { QUIET_HOURS, WIFI_HOURS } from './health/kinds';
import { readBlockedClients } from './readBlockedClients';
import type { SceneKey } from './sceneItems';

/** Whether an item of the family tab is on, with a note about it. `isOpen` is undefined until it has been read. */
export type SceneState = { isOpen?: boolean; subTips?: string; isFailed?: boolean };

type Query<T> = { data?: T; error: unknown; isFetching: boolean };

/** Returns an item's state, which `stateFor` derives from what has been read, or whether the reading has failed. */
const stateOf = <T>({ data, error, isFetching }: Query<T>, stateFor: (data: T) => SceneState): SceneState =>
  data === undefined ? { isFailed: !!error && !isFetching } : stateFor(data);

/** Returns whether the Wi-Fi of a group is on, and how many clients use it. */
const wifiStateOf = (groups: HomeWifiGroup[], type: HomeWifiGroup['type'], clients?: StaInfo[]): SceneState => {
  const { isOpen = false, ssidList = [] } = groups.find((group) => group.type === type) ?? {};
  const names = ssidList.map(({ ssidName }) => ssidName);
  const count = clients?.filter(({ ssid = '' }) => names.includes(ssid)).length;
  return { isOpen, subTips: isOpen && count !== undefined ? I18n.t('scene.smartTips', { count }) : undefined };
};

const isBoosted = ({ enable, xpressEnable }: Ssid) => `${enable}` === 'true' && `${xpressEnable}` === 'true';

/**
 * Returns whether there are hours at which the Wi-Fi is off or its radios are quiet. `queries`: the reads of both
 * schedules.
 */
const hoursStateOf = (queries: Query<{ time?: unknown }>[]): SceneState => {
  if (queries.some(({ data }) => data?.time)) return { isOpen: true };
  if (queries.every(({ data }) => data)) return { isOpen: false };
  return { isFailed: queries.some(({ error, isFetching }) => !!error && !isFetching) };
};

/**
 * Reads everything that the family tab shows. Returns for each item, such as the guest Wi-Fi, whether it is on, and the
 * Wi-Fis and clients that the items' pages need.
 */
export const useSceneStates = (network: NetworkRecord) => {
  const t = I18n.t;
  const home = useHomeState(network);
  const wifi = useHomeWifi(network);
  const clients = useClients(network, true);
  const guarded = useGuarded(network);
  const printers = useRead(printersKey(network), () => readPrinters(network));
  const blockedClients = useRead(staFilterKey(network, 'denied'), () => readBlockedClients(network));
  const wifiHours = useHealthTimes(network, WIFI_HOURS);
  const quietHours = useHealthTimes(network, QUIET_HOURS);

  const isRouterOnline = !!onlineRouterOf(network).router;
  /** The list that was read while the router was away. It is empty, though nobody knows who is on the Wi-Fi. */
  const listWithoutRouter = useRef<typeof clients.data>(undefined);
  if (!isRouterOnline) listWithoutRouter.current = clients.data;
  const isListOutdated = !!clients.data && clients.data === listWithoutRouter.current;
  // biome-ignore lint/correctness/useExhaustiveDependencies: a router that is back tells whom it guards, and who is there
  useEffect(() => {
    if (isRouterOnline && (guarded.error || isListOutdated)) void guarded.refetch();
  }, [isRouterOnline]);

  const { groups } = wifi;
  const onlineClients = isListOutdated ? undefined : clients.data?.staList;
  // Shows the last known Wi-Fis until they are read, but not after a failure.
  const readWifi = { ...wifi, data: wifi.data || !wifi.error ? groups : undefined };
  const hours = [wifiHours, quietHours];

  const states: Record<SceneKey, SceneState> = {
    online_guard: stateOf(guarded, ({ staList }) => {
      const aclCount = staList.filter(({ isConfigAcl }) => isConfigAcl).length;
      return { isOpen: aclCount > 0, subTips: t('scene.onlineGuardTip', { aclCount }) };
    }),
    smart_home: stateOf(readWifi, (allGroups) => wifiStateOf(allGroups, 'smart', onlineClients)),
    guest_ssid: stateOf(readWifi, (allGroups) => wifiStateOf(allGroups, 'guest', onlineClients)),
    game: stateOf(readWifi, () => ({ isOpen: !!wifi.gameWifis?.some(isBoosted) })),
    cloud_print: stateOf(printers, ({ length: count }) => ({
      isOpen: count > 0,
      subTips: t('scene.printTips', { count }),
    })),
    blacklist: stateOf(blockedClients, ({ length: count }) => ({
      isOpen: count > 0,
      subTips: t('scene.smartTips', { count }),
    })),
    health: hoursStateOf(hours),
  };
  const queries = [home, wifi, clients, guarded, printers, blockedClients, ...hours];
  return {
    states,
    /** Undefined until they have been read: their form could show an outdated password. */
    groups: wifi.data && groups,
    staList: guarded.data?.staList,
    /** Why it isn't known whether the router is online. */
    homeError: home.error,
    /** Why some of it may be out of date. */
    error: queries.find(({ data, error }) => data && error)?.error,
    isRefetching: queries.some(({ isRefetching }) => isRefetching),
    refetch: () => {
      for (const { refetch } of queries) void refetch();
    },
  };
};
