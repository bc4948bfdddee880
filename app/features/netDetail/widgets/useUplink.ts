import { useRead } from '#/core/useRead';
import { withTenant } from '#/services/cloud/tenants';
import { kestroNetworkConnect } from '#/services/device/enrolment';
import { RequestError } from '#/services/RequestError';
import type { DetailWidgetProps } from './DetailWidgetProps';

const UPLINK_INTERVAL_MS = 60000;

/** Returns why the cloud doesn't answer the phone. A refusal is an answer. */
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
 * On site: whether the main device has no Internet (`isCut`, false if unknown), and why the phone can't reach the cloud
 * (`cloudFault`). Pages then leave out what only the cloud knows.
 */
export const useUplink = (given: DetailWidgetProps) => {
  const { network, fromNimbo } = given;
  const key = ['uplink', network.lnid, `${fromNimbo}`];
  const { data, error } = useRead(key, () => look(given), fromNimbo ? undefined : UPLINK_INTERVAL_MS);
  const { isCut = false, cloudFault } = (!error && data) || {};
  return { isCut, cloudFault };
};
