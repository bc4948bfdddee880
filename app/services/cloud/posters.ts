import { Urls } from '#/core/constants/Urls';
import { type CloudRequest, cloudCall, type GroupId } from './cloudCall';

const urls = Urls.customizeQrCode;
const slow = { timeout: 30000, wait: 30000 };

/** A Wi-Fi with a poster, and the poster's layout. */
export type PosterEntry = { wlanId: number | string; confTemplate: string };

/** Which Wi-Fis of a network have posters. */
export type ScanWifiConf = { groupId?: GroupId; qrcodeEnable: boolean; paramsReq: PosterEntry[] };

/** `confType`: the key of the scene programme that makes the change. */
export const setScanWifi = cloudCall(
  ({ nimboGroupId }: { nimboGroupId?: number }, { qrcodeEnable, paramsReq }: ScanWifiConf, confType?: string) => ({
    method: 'POST',
    route: urls
      .setScanWifiConf()
      .replace('access_token=', (token) =>
        confType ? `smartscene_conf_type=${encodeURIComponent(confType)}&${token}` : token,
      ),
    data: { groupId: nimboGroupId, qrcodeEnable, paramsReq } satisfies ScanWifiConf,
    ...slow,
  }),
);

/** Without `data` the network has never had a poster. */
export const getScanWifi = cloudCall(
  ({ nimboGroupId }: { nimboGroupId?: number }): CloudRequest<{ data: ScanWifiConf | null }> => ({
    method: 'GET',
    route: urls.getScanWifiConf(nimboGroupId),
    mayLack: ['data'],
    ...slow,
  }),
);
