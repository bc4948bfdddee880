import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { atMainDevice } from '#/model/onSite/mainDeviceSession';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { kestroNetworkConnect } from '#/services/device/enrolment';
import { recallPassword } from '../../project/homes/prepareHome';

/** Whether the home's router says, on its own Wi-Fi, that it has no Internet. Never asks for its password. */
export const isCutOff = async (home: NetworkRecord): Promise<boolean> => {
  await recallPassword(home);
  const { data } = await atMainDevice(home, (host, sid) => ensureSuccess(kestroNetworkConnect(sid, true, host)), false);
  return data?.connnected === 'false';
};
