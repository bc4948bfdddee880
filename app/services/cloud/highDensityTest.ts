import { type CloudRequest, cloudCall, failText, route } from '#/services/cloud/cloudCall';

// An access point tries out how many phones it can serve at once, on a 5 GHz SSID made for that.

const trigger = (sn: string) => route`/service/api/highdensitywifi/test/trigger?sn=${sn}&access_token=`;

export const highDensityWifiTestTrigger = cloudCall(
  (sn: string, data: object) => ({
    method: 'POST',
    route: trigger(sn),
    data,
    failure: failText('utils.wifiTestFail'),
  }),
  ({ code, msg }) => ({ code, msg }),
);

/** How far the test is. */
export const getHighDensityWifiTestTrigger = cloudCall(
  (sn: string): CloudRequest<{ data: Record<string, unknown> }> => ({
    method: 'GET',
    route: trigger(sn),
    failure: failText('utils.wifiTestFail'),
  }),
  ({ code, msg, data }) => ({ code, msg, data: data ?? {} }),
);

/** The phones that take part. */
export const getHighDensityWifiTestSTA = cloudCall(
  (sn: string): CloudRequest<{ data: Record<string, unknown>[] }> => ({
    method: 'GET',
    route: route`/service/api/highdensitywifi/test/sta?sn=${sn}&access_token=`,
    failure: failText('utils.wifiTestFail'),
  }),
  ({ code, msg, data }) => ({ code, msg, data: data ?? [] }),
);

const ssid = (sn: string) => route`/service/api/highdensitywifi/test/config/ssid?sn=${sn}&access_token=`;

/** `data` is the name of the test's SSID, empty when there is none. */
export const getHds5gSsid = cloudCall(
  (sn: string): CloudRequest<{ data: string }> => ({ method: 'GET', route: ssid(sn), data: {} }),
);

/** Makes the SSID; `data` is its name. */
export const setHds5gSsid = cloudCall(
  (sn: string): CloudRequest<{ data: string }> => ({ method: 'POST', route: ssid(sn), data: {} }),
);
