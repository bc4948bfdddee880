import { useRead } from '#/core/useRead';
import { keyOfNetwork } from '#/model/readKeys';
import { withTenant } from '#/services/cloud/tenants';
import { kestroNetworkConnect } from '#/services/device/enrolment';
import { RequestError } from '#/services/RequestError';
import type { DetailWidgetProps } from './DetailWidgetProps';

const UPLINK_INTERVAL_MS = 60000;

export const uplinkKey = keyOfNetwork('uplink');

/** Returns why the cloud doesn't answer the phone. A refusal is an answer. */
const faultOfCloud = ({ network }: DetailWidgetProps) =>
  network.nimboGroupId
    ? withTenant(network, async () => undefined).catch((error) => (error instanceof RequestError ? error : undefined))
    : undefined;

const readUplink = async (target: DetailWidgetProps) => {
  if (target.fromNimbo) return {};
  const [cloudFault, { data }] = await Promise.all([
    faultOfCloud(target),
    kestroNetworkConnect(target.network.kestroUserToken, true),
  ]);
  return { cloudFault, isCut: data?.connnected === 'false' };
};

/**
 * On site: whether the main device has no Internet (`isCut`, false if unknown), and why the phone can't reach the cloud
 * (`cloudFault`). Pages then leave out what only the cloud knows.
 */
export const useUplink = (target: DetailWidgetProps) => {
  const { network, fromNimbo } = target;
  const key = uplinkKey(network, `${fromNimbo}`);
  const { data, error } = useRead(key, () => readUplink(target), fromNimbo ? undefined : UPLINK_INTERVAL_MS);
  const { isCut = false, cloudFault } = (!error && data) || {};
  return { isCut, cloudFault };
};
