import { poll } from '#/core/helpers/poll';
import { atMainDevice } from '#/model/onSite/mainDeviceSession';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { kestroNetworkConnect } from '#/services/device/enrolment';

type Place = { network: NetworkRecord; fromNimbo?: boolean };

/**
 * Whether the network reaches the Internet by its new lines. From afar the phone has its answer by way of them. What is
 * unknown is not cut.
 */
export const comesOnline = async ({ network, fromNimbo }: Place): Promise<boolean> => {
  if (fromNimbo) return true;
  let connected: string | undefined;
  const look = async () => {
    const ask = atMainDevice(network, (host, sid) => kestroNetworkConnect(sid, false, host));
    connected = (await ask.catch(() => undefined))?.data?.connnected;
  };
  await poll(look, () => connected === 'true', { every: 2500, tries: 8 });
  return connected !== 'false';
};
