import { store } from '#/core/store/store';
import { getPykDeviceStatus } from '#/services/cloud/deviceCare';

/** Returns whether the bridge is online in the cloud. `msg` says if another user has it. */
export const isBridgeConnectNimbo = async (sn: string): Promise<{ isConnect: boolean; msg: string }> => {
  if (!store.getState().app.nimboAuth) return { isConnect: false, msg: '' };
  const { success, online, netErr, msg } = await getPykDeviceStatus(sn);
  if (success) return { isConnect: online === 1, msg: '' };
  return netErr ? { isConnect: false, msg: '' } : { isConnect: true, msg };
};
