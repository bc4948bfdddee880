import { LocalJsonStore } from '#/core/storage/LocalJsonStore';
import { store } from '#/core/store/store';
import type { BridgeDevice } from './BridgeProject';

type Counted = Omit<BridgeDevice, 'pswd'> & { userFlag: string; timestamp: number };

const counted = new LocalJsonStore<Counted>('BridgeStore');

/** Counts a bridge once for this phone, with the user. */
export const addDevice = async ({ pswd: _, ...device }: BridgeDevice): Promise<void> => {
  const { nimboAuth } = store.getState().app;
  if (!nimboAuth) return console.log('目前未登录，暂时无法添加设备');
  await counted.load();
  if (counted.query({ filter: ({ sn }) => sn === device.sn }).length) return console.log('该设备已统计到缓存中');
  counted.push({ ...device, userFlag: nimboAuth.userFlag ?? '', timestamp: Date.now() });
};
