import { LocalJsonStore } from '#/core/storage/LocalJsonStore';
import { store } from '#/core/store/store';
import type { BridgeDevice } from './BridgeProject';

type CountedBridge = Omit<BridgeDevice, 'pswd'> & { userFlag: string; timestamp: number };

const countedBridges = new LocalJsonStore<CountedBridge>('BridgeStore');

/** Counts a bridge once for this phone, with the user. */
export const addDevice = async ({ pswd: _, ...device }: BridgeDevice): Promise<void> => {
  const { nimboAuth } = store.getState().app;
  if (!nimboAuth) return console.log('目前未登录，暂时无法添加设备');
  await countedBridges.load();
  if (countedBridges.query({ filter: ({ sn }) => sn === device.sn }).length) return console.log('该设备已统计到缓存中');
  countedBridges.push({ ...device, userFlag: nimboAuth.userFlag ?? '', timestamp: Date.now() });
};
