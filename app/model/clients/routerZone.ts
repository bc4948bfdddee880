import type { QueryKey } from '@tanstack/react-query';
import { Constant } from '#/core/constants/Constant';
import { queryClient } from '#/core/useRead';
import { askByRelay } from '#/model/cloud/relay';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import { keyOfNetwork } from '#/model/readKeys';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkIdOf } from '#/services/device/deviceNetwork';

const READ_COMMAND = 'ac_config get -m timezone';
const ANSWER_TIMEOUT_MS = 15000;

/** Another user may change the router's time zone. */
const ZONE_MAX_AGE_MS = 3600000;
const RETRY_PAUSE_MS = 60000;

/** The `timezoneConfigId` of a router that has answered that it has no zone of its own. */
const NO_ZONE = 0;

type RouterZone = { zone?: string };

const zoneKey = keyOfNetwork('routerZone');

/** Reads the zone of the router's clock. In the home editions it is stored with the home, too. */
const readAtRouter = async (network: NetworkRecord, sn: string): Promise<RouterZone> => {
  const [answer] = await askByRelay(network, sn, [READ_COMMAND], ANSWER_TIMEOUT_MS);
  const { networkId, zonename, configId } = answer?.rsp ?? {};
  // The router may still have the zone of its factory, or of its last network.
  const zone = networkId === networkIdOf(network) ? zonename : undefined;
  if (Constant.isHomeApp()) {
    const fields: Partial<NetworkRecord> = zone
      ? { timezone: zone, timezoneConfigId: Number(configId) }
      : { timezoneConfigId: NO_ZONE };
    await keepOnRecord(network, fields, true);
  }
  return { zone };
};

/** Returns the zone of the router's clock, if it is known. Timed settings follow this clock. */
export const zoneOf = (network: NetworkRecord): string | undefined =>
  queryClient.getQueryData<RouterZone>(zoneKey(network))?.zone ?? network.timezone;

/** Whether a home's router has ever told its zone, or that it has none. */
export const hasToldZone = ({ timezoneConfigId }: NetworkRecord): boolean => timezoneConfigId !== undefined;

/**
 * Asks the router for its zone, which the cloud doesn't know. Returns the network's zone if the router has none. Throws
 * if a home's router has never told its zone and doesn't answer now.
 */
export const readZone = async (network: NetworkRecord): Promise<string | undefined> => {
  const sn = network.mainDeviceSn || network.masterList?.[0]?.serialNumber;
  if (!sn) return zoneOf(network);
  const queryFn = () => readAtRouter(network, sn);
  const lifetime = { staleTime: ZONE_MAX_AGE_MS, gcTime: Number.POSITIVE_INFINITY };
  await queryClient.fetchQuery({ queryKey: zoneKey(network), queryFn, ...lifetime }).catch((error) => {
    if (Constant.isHomeApp() && !hasToldZone(network)) throw error;
  });
  return zoneOf(network);
};

/**
 * For reads that don't wait for the router's zone: if the router tells a new one, renews the reads under `queryKey`.
 */
export const refreshZone = async (network: NetworkRecord, queryKey: QueryKey): Promise<void> => {
  const { errorUpdatedAt = 0 } = queryClient.getQueryState(zoneKey(network)) ?? {};
  if (Date.now() - errorUpdatedAt < RETRY_PAUSE_MS) return;
  const currentState = () => `${zoneOf(network)} ${hasToldZone(network)}`;
  const before = currentState();
  await readZone(network).catch(() => {});
  if (currentState() !== before) await queryClient.invalidateQueries({ queryKey });
};
