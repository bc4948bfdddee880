import { isCalledOff } from '#/core/changes/Canceled';
import { poll } from '#/core/helpers/poll';
import { atMainDevice } from '#/model/onSite/mainDeviceSession';
import type { NetworkParams } from '#/model/store/NetworkTarget';
import { kestroNetworkConnect } from '#/services/device/enrolment';

/** Each look takes long if the phone has lost the Wi-Fi. */
const ONLINE_TIMEOUT_MS = 20000;

/**
 * Waits up to 20 seconds until the gateway reaches the Internet after a change of its lines. Returns false if it says
 * at the end that it doesn't, and true if it says nothing. Through the cloud, returns true at once: the gateway's
 * answer came over these lines.
 */
export const comesOnline = async ({ network, fromNimbo }: NetworkParams): Promise<boolean> => {
  if (fromNimbo) return true;
  let connected: string | undefined;
  const stopFlag = { stop: false };
  const readConnection = async () => {
    const reading = atMainDevice(network, (host, sid) => kestroNetworkConnect(sid, false, host));
    const answer = await reading.catch((error) => {
      // If the user cancels the question for the password, don't ask again.
      stopFlag.stop = isCalledOff(error);
    });
    connected = answer?.data?.connnected;
  };
  await poll(readConnection, () => connected === 'true', {
    every: 2500,
    tries: 8,
    until: Date.now() + ONLINE_TIMEOUT_MS,
    stopFlag,
  });
  return connected !== 'false';
};
