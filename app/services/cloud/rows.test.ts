/*
 * Pins down the exact requests that the cloud services send. Two tables pair a call with its
 * expected method, route and body, and `testRows` turns them into tests with the shared `wire`.
 * The calls are wrapped in functions, so nothing is sent while the tables are built. The tests
 * after them cover what a table can't show well: the encoding of awkward text in routes, and calls
 * made while nobody is signed in.
 */
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import * as clients from './clients';
import * as relay from './commandRelay';
import * as bind from './customerBind';
import * as care from './deviceCare';
import * as devices from './devices';
import * as types from './deviceTypes';
import * as messages from './messages';
import * as monitor from './monitor';
import * as settings from './networkSettings';
import * as sharing from './networkSharing';
import * as spare from './spare';
import { getAppModuleConfig } from './spare';
import * as tunnels from './tunnels';
import * as web from './webTunnels';
import { type OtherRow, type ProxiedRow, testRows, useWire } from './wire.fixture';

const wire = useWire();
/**
 * Only the group id, 42, shows up in the expected routes and bodies. `lnid` and `tenantId` appear
 * in none of them, though the calls get the whole network.
 */
const net = { lnid: 'L1', nimboGroupId: 42, tenantId: 5 };
/**
 * The parameter stands last and without a value in the routes that have it, so the functions must
 * leave it open like this.
 */
const token = 'access_token=';
const user = 'userFlag=flag&accessKey=key';

/**
 * The routes are compared as text, so the order of the parameters counts too. The rows also fix
 * how missing values are sent: without a product type the device list asks for `ALL`, the class
 * `未知` is sent as an empty `product_class`, and an `onlineStatus` of null leaves its parameter
 * out. A device added without a name gets an empty one and the user name `admin`. Its password
 * `p'&` stays as it is, because it travels in the body, where a route's encoding would change it.
 */
const proxied: ProxiedRow[] = [
  [() => types.fetchOutdoorAPProductClass(), `GET /service/api/deviceclass/outdoor?${token}`, undefined, 8000],
  [
    () => devices.fetchOvraappDeviceList(net, { page: 2, perPage: 20 }),
    `GET /service/api/maint/ovraapp/devices?group_id=42&per_page=20&page=2&product_type=ALL&${token}`,
    undefined,
    30000,
  ],
  [
    () =>
      devices.fetchOvraappDeviceList(net, {
        page: 1,
        perPage: 20,
        status: 'ON',
        productType: 'KIV,VUX',
        productClass: '未知',
      }),
    `GET /service/api/maint/ovraapp/devices?group_id=42&per_page=20&page=1&status=ON&product_type=KIV,VUX&product_class=&${token}`,
    undefined,
    30000,
  ],
  [
    () => devices.fetchAcFitApList({ sn: 'A1', page: 1, apMac: '00:11:22:33:44:55', onlineStatus: null }),
    `GET /service/api/ac/fit_ap/list?sn=A1&page_index=1&page_size=300&ap_mac=00:11:22:33:44:55&${token}`,
    undefined,
    8000,
  ],
  [
    () => spare.getDeviceListFromNimbo(net, { page: 1, perPage: 50, common_type: 'AP' }),
    `GET /service/api/maint/devices?group_id=42&product_type=ALL&per_page=50&page=1&common_type=AP&${token}`,
  ],
  [
    () => devices.fetchDeviceListNoStaFromNimbo(net, { status: 'ON' }, 1, 10),
    `POST /service/api/maint/devices/list?page=1&per_page=10&${token}`,
    { status: 'ON' },
    30000,
  ],
  [() => devices.getMasterDev('G1'), `GET /service/api/maint/device/G1?${token}`],
  [() => devices._deleteDevFromNimbo(['G1', 'G2']), `DELETE /service/api/plan/building/devices?sn_list=G1,G2&${token}`],
  [
    () => devices.addDeviceToNet(net, { deviceSn: 'G1', deviceType: 'AP', password: "p'&" }, 'handy'),
    `POST /service/api/maint/device/add/handy?${token}`,
    { sn: 'G1', name: '', productType: 'AP', groupId: 42, userName: 'admin', userPassword: "p'&" },
    15000,
  ],
  [
    () => settings.fetchNetworkKvFromNimbo(net, { key: 'networkScene' }),
    `GET /service/api/ovra/app/network/kv?group_id=42&key=networkScene&${token}`,
  ],
  [
    () => settings.updateNetworkKvFromNimbo(net, { groupId: 42, list: [] }),
    `POST /service/api/ovra/app/network/kv?${token}`,
    { groupId: 42, list: [] },
  ],
  [
    () => settings._saveRadioChannelPower(net, { radioList: [] }),
    `PUT /service/api/conf/dev_confs/channel_power/group/42?${token}`,
    { radioList: [] },
  ],
  [() => settings._getRadioChannelPower(net, 'G1'), `GET /service/api/conf/dev_confs/channel_power/device/G1?${token}`],
  [
    () => relay.sendWebCliEcho(['G1'], ["dev_sta set -m x '{}'"]),
    `POST /service/api/maint/web_cli_echo?${token}`,
    { snList: ['G1'], command: ["dev_sta set -m x '{}'"] },
  ],
  [() => relay.getWebCliEchoList('J1'), `GET /service/api/maint/web_cli_echo/list?jobId=J1&${token}`],
  [() => tunnels.destroyTunnel('T1'), `POST /service/api/tunnel/destroy?${token}`, { tunnelId: 'T1' }],
  [() => tunnels.getKUMAWebTunnel('T1'), `POST /service/api/tunnel/web/get_tunnel?${token}`, { tunnelId: 'T1' }],
  [
    () => tunnels.getLastHostTunnel('G1', '192.168.1.9'),
    `POST /service/api/tunnel/transit/target/tunnel/list?${token}`,
    { remoteClient: 'G1', startCount: 0, length: 3, remoteHost: '192.168.1.9' },
  ],
  [() => web.getNetworkMasters(net), `GET /service/api/ovra/device/masters?group_id=42&${token}`],
  [() => sharing.cancelShareNet(42), `DELETE /service/api/network/cooperate/share/unfollow?group_id=42&${token}`],
  [() => sharing.getPrivilegeManage(42), `GET /service/api/group/privilege/42?${token}`],
  [
    () => sharing.editPrivilege(42, 7, 'READ'),
    `POST /service/api/group/privilege/operation?${token}`,
    { groupId: 42, userId: 7, operation: 'READ' },
  ],
  [() => sharing.delPrivilege(42, 7), `DELETE /service/api/group/privilege?user_id=7&group_id=42&${token}`],
  [() => sharing.getPrivilegeMode(42), `GET /service/api/group/privilege/state/42?${token}`],
  [() => spare.setMultDeviceName(42, { list: [] }), `POST /service/api/maint/42/devices_info?${token}`, { list: [] }],
  [() => spare.updateHotelSsidName(3, 4), 'PUT /domin/api/conf/template/3/ssid/4/apartment_dev_ssids', {}],
  [
    () => care.addDevicesMulti({ groupId: 42, deviceList: [] }),
    `POST /service/api/maint/devices/import?${token}`,
    { groupId: 42, deviceList: [] },
  ],
  [
    () => spare.getProductClassStatisticFromNimbo(net),
    `GET /service/api/maint/productclass/onlineinfo?group_id=42&${token}`,
  ],
  [() => spare.rebootKUMADevice(['G1']), `POST /service/api/maint/device/reboot?${token}`, { snList: ['G1'] }, 8000],
  [() => care.rebootSpecifiedDevice(['G1']), `POST /service/api/maint/device/reboot?${token}`, { snList: ['G1'] }],
  [() => clients.getStaInfoByDeviceSn(['G1', 'G2']), `GET /logbiz/api/sta/device/user/count?sn_list=G1,G2&${token}`],
  [
    () => clients.getAllCurrentUserListDetailFromNimbo(net),
    `GET /logbiz/api/network/current/user/detail/all?group_id=42&${token}`,
  ],
  [
    () => clients.getAcStaListPage({ sn: 'A1', page: 1, staIp: '10.0.0.1' }),
    `GET /service/api/ac/sta/list?sn=A1&page_index=1&page_size=300&ip=10.0.0.1&${token}`,
    undefined,
    8000,
  ],
  [
    () => monitor.getBandWidthConfig(net),
    `GET /service/api/smartscene/bandwidth/config?group_id=42&${token}`,
    {},
    30000,
  ],
  [() => monitor.updateGroupWarn(net, []), `POST /service/api/warn/42/config?${token}`, { cfgList: [] }],
];

/**
 * These rows also name the road that the request takes. `addDeviceToNet` goes `direct` here, while
 * with `handy` it is in the table above. Several rows separate zero and false from a missing
 * value: `setReadBindMsg(0)` sends `bindMsgId=0`, but without an argument the parameter is left
 * out, and `accept=false` is sent in full. For `getBindMsgList`, page 0 is sent, while -1 and a
 * limit of 0 drop both parameters. `page_size` is sent only together with `page_index`, so 20
 * alone has no effect on the route.
 */
const others: OtherRow[] = [
  [() => types.fetchAllDeviceTypes(), 'GET /devices/types?accessKey=key', 'direct'],
  [() => settings.getNetScore2(net), 'GET /networks/42/score?accessKey=key', 'direct'],
  [
    () => devices.addDeviceToNet(net, { deviceSn: 'G1', deviceName: 'Hall', deviceType: 'AP' }),
    'POST /devices/add/qrcode?accessKey=key',
    'direct',
    { sn: 'G1', hostname: 'Hall', type: 'AP', productClass: '', mac: '', groupId: 42 },
  ],
  [
    () => monitor.getWarnLog({ page: 1, perPage: 10 }),
    'POST /networks/warnings?accessKey=key',
    'direct',
    { page: 1, perPage: 10 },
  ],
  [() => getAppModuleConfig({ a: 1 }), 'POST /ovraapp/app2/moduleConfig/getConfig', 'nimbo4', { a: 1 }],
  [() => care.getPykDeviceStatus('B1'), `GET /ovraapp/bridge/status?${user}&tenantId=-1&sn=B1`, 'nimbo4'],
  [() => spare.getUnreadMsgNums('flag'), 'GET /appMsg/unreadnum?accountCode=flag&accessKey=key', 'nimbo4'],
  [
    () => messages.getMsgModuleInfolist({ accountCode: 'flag', messageType: 'SCORE', page_size: 20 }),
    'GET /appMsg/module/infolist?accountCode=flag&messageType=SCORE&accessKey=key',
    'nimbo4',
  ],
  [
    () => messages.getMsgModuleInfolist({ accountCode: 'flag', messageType: 'SCORE', page_size: 20, page_index: 1 }),
    'GET /appMsg/module/infolist?accountCode=flag&messageType=SCORE&page_size=20&page_index=1&accessKey=key',
    'nimbo4',
  ],
  [
    () => messages.updateSingleMsgReaded('flag', 9),
    'POST /appMsg/message/flag/9?accountCode=flag&accessKey=key',
    'nimbo4',
    {},
  ],
  [
    () => bind.addCustomerBind('P1'),
    `POST /bind/customer/add?${user}&provider=P1&fullName=ann@example.com`,
    'nimbo4AI',
    {},
  ],
  [() => bind.getBindMsgList(0, 20), `GET /bind/messages?${user}&pageIndex=0&limit=20`, 'nimbo4AI'],
  [() => bind.getBindMsgList(-1, 0), `GET /bind/messages?${user}`, 'nimbo4AI'],
  [() => bind.setReadBindMsg(0), `POST /bind/messages/read?${user}&bindMsgId=0`, 'nimbo4AI', {}],
  [() => bind.setReadBindMsg(), `POST /bind/messages/read?${user}`, 'nimbo4AI', {}],
  [
    () => bind.verifyCustomerBindTeam(3, false),
    `POST /bind/team/verify?${user}&bindMsgId=3&accept=false`,
    'nimbo4AI',
    {},
  ],
  [() => bind.checkCustomerBindProvider('+86 1'), 'GET /bind/provider/check?phone=%2B86%201', 'nimbo4AI'],
];

/** Calls that throw, or that report success for any answer of the cloud. */
const exceptions =
  /account.switch|channel_power|plan.building|tunnel.destroy|user.detail|[^p]_ap.list|ac.sta.list|outdoor/;

// The dots in `exceptions` match one character of whatever kind, so `ac.sta.list` fits
// `/ac/sta/list`. A new call that throws, or that reports success for a refusal, needs its route
// added there.
testRows(wire, proxied, others, exceptions);

test('a text in a route stays one value', async () => {
  // Holds the characters that would end a value or start another one in a route, both kinds of
  // quotes, a space, a line break, and a plus and a percent sign, which decoding could change.
  const text = `a&b#c/d?e'f"g h\n+%=i`;
  // `encodeURIComponent` alone leaves an apostrophe as it is, so the `%27` needs a further step.
  // The percent sign becomes `%25` once; encoding twice would give `%2525`.
  const encoded = 'a%26b%23c%2Fd%3Fe%27f%22g%20h%0A%2B%25%3Di';
  // The three calls cover a value within the path, a single parameter, and several in a row, where
  // a loose `&` would shift the later ones.
  await devices.getMasterDev(text);
  await relay.getWebCliEchoList(text);
  await bind.addCustomerBind(text, text, text);
  expect(wire.requests.map(({ route }) => route)).toEqual([
    `/service/api/maint/device/${encoded}?${token}`,
    `/service/api/maint/web_cli_echo/list?jobId=${encoded}&${token}`,
    `/bind/customer/add?${user}&provider=${encoded}&fullName=${encoded}&phone=${encoded}`,
  ]);
});

test('calls that need a login send nothing if nobody is signed in', async () => {
  store.dispatch(appActions.clearAccount());
  // The two calls answer differently without a login: this one returns a failed result, the next
  // one undefined. The empty list of requests shows that both stop before sending, not that the
  // cloud refused them.
  expect(await bind.getCustomerBind()).toMatchObject({ success: false });
  expect(await bind.checkCustomerBindProviderAuth()).toBeUndefined();
  expect(wire.requests).toEqual([]);
});
