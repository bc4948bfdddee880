import { useRead } from '#/core/useRead';
import { withTenant } from '#/services/cloud/tenants';
import { kestroNetworkConnect } from '#/services/device/enrolment';
import { RequestError } from '#/services/RequestError';
import type { DetailWidgetProps } from './DetailWidgetProps';

const UPLINK_INTERVAL_MS = 60000;

/** Why the cloud doesn't answer the phone. One that answers and refuses is there. */
const askCloud = ({ network }: DetailWidgetProps) =>
  network.nimboGroupId
    ? withTenant(network, async () => undefined).catch((error) => (error instanceof RequestError ? error : undefined))
    : undefined;

const look = async (given: DetailWidgetProps) => {
  if (given.fromNimbo) return {};
  const [cloudFault, { data }] = await Promise.all([
    askCloud(given),
    kestroNetworkConnect(given.network.kestroUserToken, true),
  ]);
  return { cloudFault, isCut: data?.connnected === 'false' };
};

/**
 * On site: whether the network is cut off from the Internet, which its main device tells, and why the phone doesn't reach
 * the cloud. What only the cloud knows is then left out. What is unknown is not cut.
 */
export const useUplink = (given: DetailWidgetProps) => {
  const { network, fromNimbo } = given;
  const key = ['uplink', network.lnid, `${fromNimbo}`];
  const { data, error } = useRead(key, () => look(given), fromNimbo ? undefined : UPLINK_INTERVAL_MS);
  const { isCut = false, cloudFault } = (!error && data) || {};
  return { isCut, cloudFault };
};
