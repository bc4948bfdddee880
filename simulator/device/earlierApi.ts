/*
 * Answers three POST pages on simulated devices that have the web API. The login page compares the
 * password and hands out a token; the other two expect that token in their path and then read the
 * serial number or replace the Wi-Fis of the device's LAN.
 */
import { lanOf } from '../air';
import { hasWebApi } from '../models';
import { Answer, devicePages, type SimulatedDeviceRequest } from '../routes';
import type { Doc, SsidEntry } from '../world';
import { setWireless } from './config';

// Those parts of the earlier gateways' web interface that the application still uses.

const page = devicePages(({ productType }) => hasWebApi(productType));

/**
 * It is computed afresh for each request, so no session is kept. Serial number G1 with an
 * eight-character password gives `stokG18`.
 */
const tokenOf = ({ device }: SimulatedDeviceRequest) => `stok${device.serialNumber}${device.password.length}`;
const sentDataOf = ({ raw }: SimulatedDeviceRequest): Doc => JSON.parse(`${raw}` || '{}');

page('POST', '/cgi-bin/luci/admin/api/login', (request) =>
  sentDataOf(request).password === request.device.password
    ? { code: 0, data: { stok: tokenOf(request) } }
    : { code: -1 },
);

const withToken = (answer: (request: SimulatedDeviceRequest) => unknown) => (request: SimulatedDeviceRequest) =>
  request.params.token === tokenOf(request) ? answer(request) : new Answer({ code: 401 }, 401);

page(
  'POST',
  '/cgi-bin/luci/:token/admin/api/deviceinfo',
  withToken(({ device }) => ({ code: 0, data: { serialNumber: device.serialNumber } })),
);

page(
  'POST',
  '/cgi-bin/luci/:token/admin/api/set_wireless',
  withToken((request) => {
    const lan = lanOf(request.world, request.device);
    // `cmdline` is JSON text inside the JSON body, so it takes a second parse.
    const { ssidList } = JSON.parse(sentDataOf(request).cmdline);
    // The other wireless settings stay, but Wi-Fis that were not sent drop out of the list.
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
