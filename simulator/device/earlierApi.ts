import { lanOf } from '../air';
import { hasWebApi } from '../models';
import { Answer, devicePages, type SimulatedDeviceRequest } from '../routes';
import type { Doc, SsidEntry } from '../world';
import { setWireless } from './config';

// Those parts of the earlier gateways' web interface that the application still uses.

const page = devicePages(({ productType }) => hasWebApi(productType));

const tokenOf = ({ device }: SimulatedDeviceRequest) => `stok${device.serialNumber}${device.password.length}`;
const given = ({ raw }: SimulatedDeviceRequest): Doc => JSON.parse(`${raw}` || '{}');

page('POST', '/cgi-bin/luci/admin/api/login', (request) =>
  given(request).password === request.device.password ? { code: 0, data: { stok: tokenOf(request) } } : { code: -1 },
);

const guarded = (answer: (request: SimulatedDeviceRequest) => unknown) => (request: SimulatedDeviceRequest) =>
  request.params.token === tokenOf(request) ? answer(request) : new Answer({ code: 401 }, 401);

page(
  'POST',
  '/cgi-bin/luci/:token/admin/api/deviceinfo',
  guarded(({ device }) => ({ code: 0, data: { serialNumber: device.serialNumber } })),
);

page(
  'POST',
  '/cgi-bin/luci/:token/admin/api/set_wireless',
  guarded((request) => {
    const lan = lanOf(request.world, request.device);
    const { ssidList } = JSON.parse(given(request).cmdline);
    setWireless(request.world, lan, {
      ...lan.documents.wireless,
      ssidList: ssidList.map((ssid: SsidEntry) => ({
        ...ssid,
        wlanId: `${ssid.wlanId}`,
        enable: 'true',
        ishidden: 'false',
      })),
    });
    return { code: 0 };
  }),
);
