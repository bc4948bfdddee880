import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

type Found = { router: DeviceRecord; reason?: undefined } | { router?: undefined; reason: string };

/** Returns the home's main router if exactly one is online, or else the reason why none can be asked. */
export const onlineRouter = ({ masterList = [] }: NetworkRecord): Found => {
  const [router, ...more] = masterList.filter(isOnlineNow);
  if (!router) return { reason: I18n.t('NetInfoDetail.mainDeviceOfflineNotice') };
  return more.length ? { reason: I18n.t('NetInfoDetail.tooManyMainDeviceNotice') } : { router };
};
