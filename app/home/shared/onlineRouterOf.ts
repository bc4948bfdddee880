import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

type RouterOrReason = { router: DeviceRecord; reason?: undefined } | { router?: undefined; reason: string };

/** Returns the home's main router if exactly one is online, or else the reason why none can be asked. */
export const onlineRouterOf = ({ masterList = [] }: NetworkRecord): RouterOrReason => {
  const [router, ...otherRouters] = masterList.filter(isOnlineNow);
  if (!router) return { reason: I18n.t('NetInfoDetail.mainDeviceOfflineNotice') };
  return otherRouters.length ? { reason: I18n.t('NetInfoDetail.tooManyMainDeviceNotice') } : { router };
};
