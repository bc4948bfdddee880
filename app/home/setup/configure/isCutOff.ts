import { accepted } from '#/core/accepted';
import { atMainDevice } from '#/model/onSite/mainDeviceSession';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { kestroNetworkConnect } from '#/services/device/enrolment';

/** Whether the home's router says, on its own Wi-Fi, that it has no Internet. */
export const isCutOff = async (home: NetworkRecord): Promise<boolean> => {
  const { data } = await atMainDevice(home, (host, sid) => accepted(kestroNetworkConnect(sid, true, host)));
  return data?.connnected === 'false';
};
