import { lanOf } from '../air';
import { hasWebApi } from '../models';
import { Answer, type DeviceAsk, devicePages } from '../routes';
import type { Doc } from '../world';
import { setWireless } from './config';

// Those parts of the earlier gateways' web interface that the application still uses.

const page = devicePages(({ productType }) => hasWebApi(productType));

const tokenOf = ({ device }: DeviceAsk) => `stok${device.serialNumber}${device.password.length}`;
const given = ({ raw }: DeviceAsk): Doc => JSON.parse(`${raw}` || '{}');

page('POST', '/cgi-bin/luci/admin/api/login', (ask) =>
  given(ask).password === ask.device.password ? { code: 0, data: { stok: tokenOf(ask) } } : { code: -1 },
);

const guarded = (answer: (ask: DeviceAsk) => unknown) => (ask: DeviceAsk) =>
  ask.params.token === tokenOf(ask) ? answer(ask) : new Answer({ code: 401 }, 401);

page(
  'POST',
  '/cgi-bin/luci/:token/admin/api/deviceinfo',
  guarded(({ device }) => ({ code: 0, data: { serialNumber: device.serialNumber } })),
);

page(
  'POST',
  '/cgi-bin/luci/:token/admin/api/set_wireless',
  guarded((ask) => {
    const lan = lanOf(ask.world, ask.device);
    const { ssidList } = JSON.parse(given(ask).cmdline);
    setWireless(ask.world, lan, {
      ...lan.documents.wireless,
      ssidList: ssidList.map((ssid: Doc) => ({ ...ssid, wlanId: `${ssid.wlanId}`, enable: 'true', ishidden: 'false' })),
    });
    return { code: 0 };
  }),
);
