import { Urls } from '#/core/constants/Urls';
import { store } from '#/core/store/store';
import { type CloudRequest, cloudCall, failText } from '#/services/cloud/cloudCall';

type Id = string | number;

export const addDevicesMulti = cloudCall(
  (data: { groupId: Id; deviceList: object[] }): CloudRequest<{ snList: string[]; count: number }> => ({
    method: 'POST',
    route: Urls.nimboPath.addDevicesMulti,
    data,
    failure: failText('utils.importDevFail'),
  }),
  ({ code, msg, snList, count }) => ({ code, msg, data: snList, count }),
);

/**
 * `online` is 1 for a wireless bridge that the cloud reaches. `code` 4018: `accountInfo` names the other account that
 * holds it. `netErr`: the cloud was not reached.
 */
export const getPykDeviceStatus = cloudCall(
  (sn: string): CloudRequest<{ online: number; accountInfo: string; netErr: boolean }> => {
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

export const rebootRow = (snList: string[]) =>
  ({ method: 'POST', route: '/service/api/maint/device/reboot?access_token=', data: { snList } }) as const;

export const rebootSpecifiedDevice = cloudCall(rebootRow);
