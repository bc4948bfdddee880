import { Urls } from '#/core/constants/Urls';
import { store } from '#/core/store/store';
import { type CloudNetwork, cloudCall, failText, type Row, route } from '#/services/cloud/cloudCall';

type Id = string | number;

/** Renames several devices of a network. */
export const setMultDeviceName = cloudCall(
  (groupId: Id, data: object) => ({
    method: 'POST',
    route: route`/service/api/maint/${groupId}/devices_info?access_token=`,
    data,
    failure: failText('utils.batchModDevNameFail'),
  }),
  ({ code, msg }) => ({ code, msg, data: null }),
);

/** Gives the rooms of a hotel their own network names. */
export const updateHotelSsidName = cloudCall(
  (templateId: Id, ssidId: Id): Row<{ numsAdd: number; numsRefresh: number }> => ({
    method: 'PUT',
    route: route`/domin/api/conf/template/${templateId}/ssid/${ssidId}/apartment_dev_ssids`,
    data: {},
    failure: failText('utils.batchApartmentSsidFail'),
  }),
  ({ code, msg, numsAdd, numsRefresh }) => ({ code, msg, data: { numsAdd, numsRefresh } }),
);

export const addDevicesMulti = cloudCall(
  (data: { groupId: Id; deviceList: object[] }): Row<{ snList: string[]; count: number }> => ({
    method: 'POST',
    route: Urls.nimboPath.addDevicesMulti,
    data,
    failure: failText('utils.importDevFail'),
  }),
  ({ code, msg, snList, count }) => ({ code, msg, data: snList, count }),
);

/** How many devices of each model a network has, and how many of them are online. */
export const getProductClassStatisticFromNimbo = cloudCall(
  ({ nimboGroupId }: CloudNetwork): Row<Record<string, unknown>> => ({
    method: 'GET',
    route: route`/service/api/maint/productclass/onlineinfo?group_id=${nimboGroupId}&access_token=`,
  }),
  (reply) => reply,
);

/**
 * `online` is 1 for a wireless bridge that the cloud reaches. `code` 4018: `accountInfo` names the other account that
 * holds it. `netErr`: the cloud was not reached.
 */
export const getPykDeviceStatus = cloudCall(
  (sn: string): Row<{ online: number; accountInfo: string; netErr: boolean }> => {
    const { nimboAuth, defaultTenantId } = store.getState().app;
    return {
      via: 'nimbo4',
      method: 'GET',
      route: Urls.nimbo4Path.getPykDeviceStatus(nimboAuth?.userFlag, nimboAuth?.key, defaultTenantId ?? -1, sn),
      wait: 10000,
      failure: { netErr: true },
    };
  },
);

const reboot = (snList: string[]) =>
  ({ method: 'POST', route: '/service/api/maint/device/reboot?access_token=', data: { snList } }) as const;

export const rebootSpecifiedDevice = cloudCall(reboot);
export const rebootKUMADevice = cloudCall(
  (snList: string[]) => ({ ...reboot(snList), timeout: 8000 }),
  () => ({}),
);
