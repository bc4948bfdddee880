import { store } from '#/core/store/store';
import { getPykDeviceStatus } from '#/services/cloud/deviceCare';

/** Whether the cloud hears a bridge. `msg` says who else has it. */
export const isBridgeConnectNimbo = async (sn: string): Promise<{ isConnect: boolean; msg: string }> => {
  if (!store.getState().app.nimboAuth) return { isConnect: false, msg: '' };
  const { success, online, netErr, msg } = await getPykDeviceStatus(sn);
  if (success) return { isConnect: online === 1, msg: '' };
  return netErr ? { isConnect: false, msg: '' } : { isConnect: true, msg };
};
