import { messageOf } from './DeviceError';
import type { Sid } from './deviceCommand';
import { kestroApList } from './deviceLists';
import type { SystemInfo } from './systemInfo';

/** Which port editors may be offered for a main device. */
export const isLanWanSetCheck = async (sid: Sid, info: Partial<SystemInfo>, oldFirmware: boolean) => {
  const offered = { wanEnable: true, lanEnable: !oldFirmware };
  const none = { wanEnable: false, lanEnable: false };
  const kind = `${info.productType}`.toLowerCase();
  if (kind === 'vux') return info.vuEnable === 'true' ? offered : none;
  if (kind !== 'kiv') return none;
  try {
    const { total, list } = await kestroApList(sid, { page: 1, size: 3 });
    return Number(total ?? list.length) === 1 ? offered : none;
  } catch (error) {
    console.log(`no port editors, the access points are not known: ${messageOf(error)}`);
    return none;
  }
};
