/*
 * Pins down the exact request that a call to a cloud service sends: method, route, body and
 * timeout, and the road it takes. Two tables hold a call and the request expected from it;
 * `proxied` is for calls through the proxy and `others` for the remaining ones, and `testRows`
 * turns both into tests on the shared `wire`, which catches requests in `wire.requests`. Requests
 * that depend on the clock are checked by hand after the tables. The last tests call the exported
 * functions of the listed modules with awkward text, to prove that it stays inside its place in
 * the route, and check two reads that repeat themselves.
 */
import * as access from './accessControl';
import * as account from './accountInfo';
import * as agreements from './agreements';
import * as cameras from './cameras';
import * as guard from './childGuard';
import * as templates from './configTemplates';
import * as custom from './customTunnels';
import * as clients from './deviceClients';
import * as devices from './devices';
import * as types from './deviceTypes';
import * as verify from './deviceVerify';
import * as gateway from './gateway';
import * as density from './highDensityTest';
import * as led from './led';
import * as balance from './loadBalance';
import * as filter from './macFilter';
import * as shared from './networkSharing';
import * as zar from './optimisation';
import * as printers from './printers';
import * as published from './publishedContent';
import * as router from './routerClients';
import * as scene from './sceneConfig';
import * as probe from './sceneProbe';
import * as schemes from './schemes';
import * as spare from './spare';
import * as topology from './topology';
import * as vpn from './vpn';
import * as wechat from './wechat';
import { type CaughtRequest, type OtherRow, type ProxiedRow, testRows, useWire } from './wire.fixture';

const wire = useWire();
/**
 * Services that take a whole network get this one; the group id in their routes comes from
 * `nimboGroupId`, as in `groupId=42` for the custom tunnels.
 */
const net = { lnid: 'L1', nimboGroupId: 42 };
/**
 * The proxied routes end with this parameter and no value: a service doesn't write the key itself.
 * A new parameter therefore belongs before it, or its row no longer matches.
 */
const token = 'access_token=';
/**
 * `never` is assignable to any parameter type, so one small object serves for bodies of different
 * shapes. The rows expect it back unchanged, so a service that reads or converts fields of its
 * body needs a real document instead.
 */
const config = { any: 'document' } as never;
/**
 * The form with colons, which the cloud is sent. The row for getAccessCtrl passes 0011.2233.4455
 * and expects this text. In a route its colons stay as they are, and so does the comma between two
 * MACs.
 */
const mac = '00:11:22:33:44:55';
/**
 * Three rows send it as the body and expect it unchanged, whether the filter is for the group or
 * for one `conf_template`.
 */
const deny: filter.MacFilter = { group_id: 42, type: 'deny', macList: [{ mac, name: 'Tablet' }] };
/**
 * These beginnings of routes are written out here rather than taken from the services; otherwise a
 * wrong route there would change the expected text too.
 */
const conf = '/service/api/sceneconfv2';
const guards = '/service/api/wim/conf/child_guard';
const policy = `${guards}/audit_policy`;
/**
 * Contains the serial number, so a row that uses it has to call its service with 'G1'.
 */
const device = '/service/api/gateway/conf/device/G1';
/**
 * What adding and changing a recorder have in common. addNvr gets a manufacturer and a password on
 * top, updateNvr the `id`. `as const` keeps 'SMART' a literal type instead of a plain string.
 */
const recorder = { groupId: 42, nvrIp: '10.0.0.9', nvrUser: 'u', nvrName: 'Hall', ipcUplinkSw: 'SMART' } as const;
const tunnel = { groupId: 42, ip: '10.0.0.7', port: 80, name: 'Till', icon: 'pc', type: 'UNKOWN' } as const;

/**
 * The third entry is the body, or undefined where only a timeout follows; the fourth is the
 * `timeout`, not the `wait`, which is why getSceneTopoAbility has none. The arguments are chosen
 * for the edges: a `page` of 0 stays as `lastid=0`, but a `startTime` of 0 leaves its parameter
 * out; an empty operation id stays as `ops_id=`; a missing alias is left out, and "My café & bar"
 * is sent as `My%20caf%C3%A9%20%26%20bar`. Lists are joined with commas, so ['G1', 'G2'] gives
 * `sn=G1,G2`.
 */
const proxied: ProxiedRow[] = [
  // scenes
  [
    () => scene.setSceneConfig(42, 'HOTEL', 'o1', config),
    `POST ${conf}/42/sceneconf/quick?scene_type=HOTEL&ops_id=o1&${token}`,
    config,
  ],
  [
    () => spare.setSceneConfig2(42, 'HOTEL', '', config),
    `POST ${conf}/reconf/updconf?group_id=42&scene_type=HOTEL&ops_id=&${token}`,
    config,
  ],
  [
    () => scene.setNoneGwSceneConfig(42, 'HOTEL', 'o1', [config]),
    `POST ${conf}/42/sceneconf/withoutgw/quick?scene_type=HOTEL&ops_id=o1&${token}`,
    [config],
  ],
  [
    () => scene.getDevConfigState(42, { page: 0, perPage: 100, startTime: 0 }),
    `GET /service/api/conf/log/exec_device_log/42?lastid=0&limit=100&${token}`,
  ],
  [
    () => scene.getDevConfigState(42, { page: 0, perPage: 100, sn: 'G1', startTime: 5, endTime: 9 }),
    `GET /service/api/conf/log/exec_device_log/42?lastid=0&limit=100&dev_sn=G1&time_range_start=5&time_range_end=9&${token}`,
  ],
  [() => scene.reTryNimboCmd('G1', { confs: [] }), `POST /service/api/conf/device/G1/trigger?${token}`, { confs: [] }],
  [
    () => scene.setPersistentconnect(42, ['G1', 'G2']),
    `POST ${conf}/42/persistentconnect/config?sn=G1,G2&${token}`,
    {},
    30000,
  ],
  [() => scene.getSceneConfig2(42), `GET ${conf}/reconf/conf_detail?group_id=42&${token}`, {}, 30000],
  [() => spare.getSceneConfigFromNimbo(42), `GET ${conf}/42/lastscene/config?${token}`],
  [() => scene.getSceneSupportInfo(42), `GET ${conf}/reconf/check?group_id=42&${token}`, {}, 30000],
  [() => scene.getSceneDefaultItem(42, 'HOTEL'), `GET ${conf}/42/preconf/swvlandhcps?scene_type=HOTEL&${token}`],
  [
    () => scene.getSceneTopoAbility('HOTEL', [{ deviceRole: 'GW', productType: 'VUX' }]),
    `POST ${conf}/scene_ability/HOTEL?${token}`,
    [{ deviceRole: 'GW', productType: 'VUX' }],
  ],
  [() => scene.setNimboScene(42, 'HOTEL'), `POST ${conf}/reconf/updscene?group_id=42&scene=HOTEL&${token}`, {}, 30000],
  [
    () => scene.setNimboScene(42, 'COMMON', 'My café & bar'),
    `POST ${conf}/reconf/updscene?group_id=42&scene=COMMON&alias=My%20caf%C3%A9%20%26%20bar&${token}`,
    {},
    30000,
  ],
  [() => probe.getGwPortStatus('G1'), `GET /service/api/gateway/intf/info/G1?${token}`],
  [() => probe.getEdgeSwitch(42), `GET /service/api/topology/info/42/accesssws?${token}`],
  [
    () => probe.triggerTaz('G1', { arpList: [], dhcpList: [] }),
    `POST ${conf}/probe/G1?${token}`,
    { arpList: [], dhcpList: [] },
    15000,
  ],
  [() => probe.sendNeighborInfo('S', 'T', config), `POST ${conf}/neibor/S/T/S?${token}`, config, 30000],
  [
    () => probe.getMeasureId('L1', 'G1', 'VUX'),
    `GET ${conf}/measure/opsid?ln_id=L1&up_sn=G1&dev_type=VUX&ops_type=sceneapp&${token}`,
    {},
    30000,
  ],
  [() => spare.isFinishTopo(42, 'o1'), `GET ${conf}/42/isfinishtopo?ops_id=o1&${token}`, {}, 30000],
  [() => probe.endMeasure('o1'), `POST ${conf}/measure/ops/finishconf/o1?${token}`, {}, 30000],
  [() => spare.bindDevToNet('o1'), `POST ${conf}/measure/ops/bindovra/o1?${token}`, {}, 30000],

  // cameras
  [() => cameras.getNvr(42), `GET /service/api/tlview/nvr/list?groupId=42&${token}`],
  [
    () => cameras.addNvr({ ...recorder, nvrManufacturer: 3, nvrPwd: 'p' }),
    `POST /service/api/tlview/nvr/add?${token}`,
    { ...recorder, nvrManufacturer: 3, nvrPwd: 'p' },
  ],
  [
    () => cameras.updateNvr({ ...recorder, id: 7 }),
    `POST /service/api/tlview/nvr/update?${token}`,
    { ...recorder, id: 7 },
  ],
  [() => cameras.deleteNvr(42, 7), `DELETE /service/api/tlview/nvr/delete?id=7&groupId=42&${token}`],
  [() => cameras.getSupportedNvrManu(), `GET /service/api/tlview/nvr/nvr_manu?${token}`],
  [
    () => cameras.loginNvrByTunnel(42, '10.0.0.9'),
    `GET /service/api/itmgt/nvr/login_by_tunnel?groupId=42&nvr_ip=10.0.0.9&${token}`,
  ],
  [() => cameras.getNvrStatus(42, '10.0.0.9'), `GET /logbiz/api/tlview/nvr_status?groupId=42&nvrIp=10.0.0.9&${token}`],
  [() => cameras.getIpcByFlow(42), `GET /service/api/itmgt/terminal/ipc?groupId=42&${token}`],
  [() => cameras.getIpcByNvr(42), `GET /service/api/itmgt/terminal/nvr_ipc?groupId=42&${token}`],
  [
    () => cameras.deleteIpc(42, [mac, 'b']),
    `DELETE /service/api/itmgt/terminal/del_ipc?groupId=42&macs=${mac},b&${token}`,
  ],
  [
    () => cameras.triggerRecognizeIpcByFlow(42),
    `POST /pyservice/api/recognizer/camera/building?group_id=42&${token}`,
    {},
  ],
  [() => cameras.getRecognizeIpcByFlow(42), `GET /pyservice/api/recognizer/camera/building?group_id=42&${token}`],
  [() => cameras.isUserAgreeNvrUserAgreement(42), `GET /service/api/tlview/config/agreement?groupId=42&${token}`],
  [
    () => cameras.setUserAgreeNvrUserAgreement(42, true),
    `POST /service/api/tlview/config/agreement?${token}`,
    { groupId: 42, agreement: true },
  ],

  // remote access, printers, tunnels of the user's own
  [() => vpn.getVpnAccountMaxNum(net, 'G1'), `GET ${device}/vpdn/user/maxlimit?${token}`, undefined, 30000],
  [() => vpn.getVpnUser(net, 'G1'), `GET ${device}/vpdn/user?${token}`, undefined, 30000],
  [
    () => vpn.addVpnUser(net, 'G1', [{ userName: 'ann', password: 'p' }]),
    `POST ${device}/vpdn/user/batch?${token}`,
    [{ userName: 'ann', password: 'p' }],
    30000,
  ],
  [
    () => vpn.updateVpnUser(net, 'G1', 'ann', 'p'),
    `PUT ${device}/vpdn/user?${token}`,
    { userName: 'ann', password: 'p' },
    30000,
  ],
  [() => vpn.deleteVpnUser(net, 'G1', 'ann'), `DELETE ${device}/vpdn/user?${token}`, { userName: 'ann' }, 30000],
  [() => vpn.getVpnConfig(net, 'G1'), `GET ${device}/l2tp/over/ipsec/vpn?${token}`, undefined, 30000],
  [
    () => vpn.setVpnConfig(net, 'G1', { vpdnEnalbe: false }, ''),
    `POST ${device}/l2tp/over/ipsec/vpn?${token}`,
    { vpdnEnalbe: false },
    30000,
  ],
  [
    () => vpn.setVpnConfig(net, 'G1', { vpdnEnalbe: true }, 'office'),
    `POST ${device}/l2tp/over/ipsec/vpn?smartscene_conf_type=office&${token}`,
    { vpdnEnalbe: true },
    30000,
  ],
  [() => printers.getAllManuList(), `GET /service/api/cloud/print/printer/model/list?${token}`, {}, 30000],
  [() => printers.getPrinterList(42), `GET /service/api/cloud/print/printer/list?group_id=42&${token}`, {}, 30000],
  [() => spare.getPrinterInfo(7, 42), `GET /service/api/cloud/print/printer/7?group_id=42&${token}`, {}, 30000],
  [() => printers.addEditPrinter(config), `POST /service/api/cloud/print/printer?${token}`, config, 30000],
  [
    () => printers.addEditPrinter(config, 'print'),
    `POST /service/api/cloud/print/printer?smartscene_conf_type=print&${token}`,
    config,
    30000,
  ],
  [
    () => printers.deletePrinter(7, 42, config),
    `DELETE /service/api/cloud/print/printer/7?group_id=42&${token}`,
    config,
    30000,
  ],
  [
    () => printers.openPrinterShareUrl({ groupId: 42 }),
    `POST /service/api/cloud/print/share/enable?${token}`,
    { groupId: 42 },
    30000,
  ],
  [
    () => printers.getTestPrinterPage(7, 42),
    `GET /service/api/cloud/print/test/file?printer_id=7&group_id=42&${token}`,
    {},
    30000,
  ],
  [() => printers.startPrint(config), `POST /service/api/cloud/print/test/execute?${token}`, config, 30000],
  [() => printers.getPrintJobInfo(5, 42), `GET /service/api/cloud/print/job/queue/5?group_id=42&${token}`, {}, 30000],
  [
    () => custom.getCustomTunnelList(net),
    `GET /service/api/tunnel/custom_terminal/list?groupId=42&pag=1&size=1000&${token}`,
    {},
    30000,
  ],
  [
    () => custom.addCustomTunnel(net, tunnel),
    `POST /service/api/tunnel/custom_terminal/upsert?${token}`,
    tunnel,
    30000,
  ],
  [
    () => custom.deleteCustomTunnel(net, 7),
    `DELETE /service/api/tunnel/custom_terminal/del?groupId=42&id=7&${token}`,
    undefined,
    30000,
  ],

  // home routers
  [() => router.triggerWimNetworkUser(42), `GET /service/api/wim/trigger_network_user?groupId=42&${token}`],
  [
    () => router.triggerWimNetworkUser(42, false, 'W1'),
    `GET /service/api/wim/trigger_network_user?groupId=42&type=delayed&sn=W1&${token}`,
  ],
  [() => router.getWimNetworkUser(42), `GET /service/api/wim/network_user?groupId=42&${token}`],
  [
    () => spare.getAccessCtrlOverview(42),
    `POST /service/api/ovra/conf/group/42/accessCtrl/overview?${token}`,
    { macList: [] },
  ],
  [
    () => access.getAccessCtrl(42, ['0011.2233.4455', 'b']),
    `POST /service/api/ovra/conf/group/42/accessCtrl?${token}`,
    { macList: [mac, 'b'] },
  ],
  [
    () => access.setAccessCtrl(42, { version: '1' }),
    `PUT /service/api/ovra/conf/group/42/accessCtrl?${token}`,
    { version: '1' },
  ],
  [() => guard.getGuardDetail(42), `GET ${guards}/guard_detail/group/42?${token}`, {}],
  [() => guard.addGuard(mac, 'W1'), `POST ${guards}/action/init?mac=${mac}&sn=W1&${token}`, {}],
  [() => guard.delGuard([mac], 'W1', [mac]), `DELETE ${guards}/action/del_user?sn=W1&${token}`, { list: [mac] }],
  [
    () => guard.setGuardAlias(mac, 'W1', 'Tim'),
    `POST ${guards}/user/names?sn=W1&${token}`,
    { list: [{ mac, name: 'Tim' }] },
  ],
  [
    () => guard.setGuardOneKey(mac, 'W1', true, false),
    `PUT ${guards}/action/pause_or_disconnect?mac=${mac}&disconnect=false&pause=true&sn=W1&disconnect_time=0&${token}`,
    {},
  ],
  [
    () => guard.setGuardAppEnable(mac, 'W1', true, 'games'),
    `PUT ${policy}/app_switch?app=games&enable=true&mac=${mac}&sn=W1&${token}`,
    {},
  ],
  [
    () => guard.setGuardUrlSwitch(mac, 'W1', false),
    `PUT ${policy}/url_fbt_switch?enable=false&mac=${mac}&sn=W1&${token}`,
    {},
  ],
  [
    () => guard.addWebsiteUrl(mac, 'W1', 'a.example/?b&c', config),
    `POST ${policy}/url?mac=${mac}&sn=W1&url=a.example%2F%3Fb%26c&${token}`,
    config,
  ],
  [
    () => guard.delWebsiteUrl(mac, 'W1', 'a.example'),
    `DELETE ${policy}/url?mac=${mac}&sn=W1&url=a.example&${token}`,
    {},
  ],
  [
    () => guard.triggerUserAppInfo('W1'),
    `POST /service/api/device/trigger/entry?sn=W1&type=USER_APP_INFO&${token}`,
    {},
  ],
  [
    () => guard.getUserAppInfoTriggerState('W1'),
    `GET /service/api/device/trigger/entry/status?sn=W1&type=USER_APP_INFO&${token}`,
    {},
  ],
  [() => guard.getUserAppInfoEntry('W1'), `GET /service/api/device/entry/user_app_info?sn=W1&${token}`, {}],

  // account and shared networks
  [() => account.getAccountInfo(), `GET /service/api/org/account/detail?${token}`],
  [
    () => account.upDataeAccountInfo({ userName: 'Ann' }),
    `PUT /service/api/org/account/detail?${token}`,
    { userName: 'Ann' },
  ],
  [() => account.getVerifyCodeForBindPhone('199'), `GET /service/api/org/account/info/tel/199?${token}`],
  [
    () => account.bindPhoneToAccount('199', '1234'),
    `PUT /service/api/org/account/info/tel/bind?${token}`,
    { tel: '199', captcha: '1234' },
  ],
  [() => shared.sendNetToOther(config), `POST /service/api/network/cooperate/transfer?${token}`, config],
  [() => shared.getShareNetworkList(), `GET /service/api/network/cooperate/share/list?${token}`],
  [() => agreements.getUserAgreementStatus(), `GET /service/api/agreement/latest_version/status?type=USER&${token}`],
  [
    () => agreements.assignUserAgreement(true, '1.2'),
    `POST /service/api/agreement/action/assign?type=USER&agree=true&version=1.2&${token}`,
    {},
  ],

  // wireless
  [() => spare.getWirelessMacFilter(42), `GET /service/api/ovra/conf/group/42/mac_filter?${token}`],
  [() => spare.setWirelessMacFilter(42, deny), `PUT /service/api/ovra/conf/group/42/mac_filter?${token}`, deny],
  [
    () => filter.getGlobalMacFilterList(42),
    `GET /service/api/ovra/conf/group/42/mac_filter?${token}`,
    undefined,
    30000,
  ],
  [() => filter.setMacFilterList(42, deny), `PUT /service/api/ovra/conf/group/42/mac_filter?${token}`, deny],
  [
    () => filter.getSsidMacFilterList(42),
    `GET /service/api/ovra/conf/group/42/wlan_mac_filter?${token}`,
    undefined,
    30000,
  ],
  [
    () => filter.setSsidMacFilterList(42, 3, deny),
    `PUT /service/api/ovra/conf/group/42/conf_template/3/wlan_mac_filter?${token}`,
    deny,
  ],
  [() => templates.getGroupTemplatesInfo(42), `GET /service/api/conf/group/42/templates?${token}`, undefined, 30000],
  [
    () => templates.setGroupRadioConfig(3, { id: 8, radioId: 1 }),
    `PUT /service/api/conf/template/3/radio/8?${token}`,
    { tempId: 3, radioConfEntity: { id: 8, radioId: 1 } },
  ],
  [
    () => templates.setGroupRadioConfig(3, { radioId: 1 }),
    `POST /service/api/conf/template/3/radio?${token}`,
    { tempId: 3, radioConfEntity: { radioId: 1 } },
  ],
  [
    () => balance.deleteStaLoadBalanceGroup(42, ['a', 'b']),
    `DELETE /service/api/hov/ap_lb/conf?group_id=42&${token}`,
    { groupNameList: ['a', 'b'] },
  ],
  [() => zar.getZarEnableSn(42), `GET /service/api/ovra/zar/master?groupId=42&${token}`, {}],
  [() => zar.getZarStatus(42, 'G1'), `GET /service/api/ovra/zar/state?groupId=42&sn=G1&${token}`, {}],
  [() => zar.getZarLastResult(42, 'G1'), `GET /service/api/ovra/zar/result?groupId=42&sn=G1&${token}`, {}],
  [() => zar.setStartZar(42, 'G1'), `POST /service/api/ovra/zar/start?groupId=42&sn=G1&${token}`, {}],
  [() => zar.getZarTime(42, 'G1'), `GET /service/api/zartime/G1?groupId=42&${token}`, {}],
  [
    () => zar.setZarTime(42, 'G1', { enable: 1, week: 7, time: '03:00' }),
    `POST /service/api/zartime/G1?groupId=42&${token}`,
    { enable: 1, week: 7, time: '03:00' },
  ],
  [
    () => zar.getApChnlutiHistory({ sn: 'A1', radio_id: 2, start_time: 5, end_time: 9 }),
    `GET /service/api/chnluti/dev/A1/channel/nodes?radio_id=2&start_time=5&end_time=9&${token}`,
    {},
    15000,
  ],
  [
    () => density.highDensityWifiTestTrigger('A1', config),
    `POST /service/api/highdensitywifi/test/trigger?sn=A1&${token}`,
    config,
  ],
  [() => density.getHighDensityWifiTestTrigger('A1'), `GET /service/api/highdensitywifi/test/trigger?sn=A1&${token}`],
  [() => density.getHighDensityWifiTestSTA('A1'), `GET /service/api/highdensitywifi/test/sta?sn=A1&${token}`],
  [() => density.getHds5gSsid('A1'), `GET /service/api/highdensitywifi/test/config/ssid?sn=A1&${token}`, {}],
  [() => density.setHds5gSsid('A1'), `POST /service/api/highdensitywifi/test/config/ssid?sn=A1&${token}`, {}],

  // gateways, topology, lists
  [() => gateway.triggerGwIntfInfo('G1'), `POST /service/api/vux/device/intf/info/G1/trigger?${token}`, {}],
  [
    () => gateway.getKovFlowtrend('G1', { intfShort: 'Di1Di', start: 5, end: 9, type: 'day' }),
    `GET /logbiz/api/vu/flowtrend?sn=G1&intfShort=di1Di&start=5&end=9&type=day&${token}`,
    {},
    30000,
  ],
  [() => gateway.getVuPortInfo('G1'), `GET /service/api/smartscene/network/vu/portinfo?sn=G1&${token}`, {}, 15000],
  [() => gateway.getWanPortConfig('G1'), `GET /service/api/ovra/conf/device/G1/wan?${token}`, {}, 15000],
  [
    () => gateway.canAddVlanDhcp(42, ['7']),
    `POST /service/api/smartscene/network/action/check_allow_vlan_add?group_id=42&${token}`,
    ['7'],
  ],
  [
    () => verify.getGwVerifyList(42, { pageIndex: 1, pageSize: 100 }),
    `GET /service/api/device_verify/list?group_id=42&page_size=100&page_index=1&${token}`,
    {},
    30000,
  ],
  [
    () => verify.reEnterVerifyPassword({ sn: 'G1' }),
    `PUT /service/api/device_verify?${token}`,
    { sn: 'G1', userName: 'admin', userPassword: '' },
    30000,
  ],
  [
    () => spare.setStaTypeByMacList({ list: [] }),
    `POST /service/api/itmgt/terminal/changetype?${token}`,
    { list: [] },
    30000,
  ],
  [() => spare.deleteVerifyDevice('G1'), `DELETE /service/api/device_verify?sn=G1&${token}`, {}, 30000],
  [() => topology.getRealTopoDataCloud(42), `GET /service/api/topology/info/42?${token}`],
  [() => topology.getVirtualDevList(42), `GET /service/api/topology/nodes?group_id=42&${token}`, {}, 15000],
  [() => led.getLedConfig(42), `GET /service/api/ovra/conf/group/42/led?${token}`],
  [
    () => devices.getRecommendUpgradeList(42),
    `GET /service/api/recommendUpgrade/devices?group_id=42&page=1&per_page=1000&${token}`,
  ],
  [() => clients.getOfflineStaOui(), `GET /logbiz/api/terminal/alias/oui?mac_list=&${token}`],
  [() => clients.getOfflineStaOui([mac, 'b']), `GET /logbiz/api/terminal/alias/oui?mac_list=${mac},b&${token}`],
  [() => clients.getDevCurrentStaList('A1'), `GET /logbiz/api/sta/device/currentuser?sn=A1&${token}`, undefined, 15000],
  [
    () => clients.getDevCurrentStaCount('A1'),
    `GET /logbiz/api/sta/device/currentuser/ratecount?sn=A1&low_rate_limit=80&${token}`,
    undefined,
    15000,
  ],
  [() => clients.editStaName(mac, 'Tim'), `POST /service/api/terminal/alias?${token}`, { mac, alias: 'Tim' }],
];

/**
 * The fields about the sender that several rows on the road `nimbo4` have in common. `staId`
 * depends on the running app, so only its type is checked, while the flag and the account have to
 * be those of the login. The rows add their own fields, some also a `version`.
 */
const person = { staId: expect.any(String), userFlag: 'flag', accountId: 'ann@example.com' };
const chat = { unionid: 'u' };
/**
 * Calls on the road `nimbo4` can carry the login in the route itself. The order counts, because
 * the route is compared as text: getSchemeCenter writes `userFlag` before `accessKey`, so its
 * route wouldn't match this text.
 */
const signed = 'accessKey=key&userFlag=flag';

/** Calls that don't go through the proxy. Services without a login are outside the cloud's base address. */
const others: OtherRow[] = [
  [
    () => spare.getSchemeList(3),
    `POST /cauthscheme/scheme/list?${signed}&page_index=3&page_size=10`,
    'nimbo4',
    { ...person, version: 8 },
  ],
  [() => spare.delScheme(7), `POST /cauthscheme/scheme/delete?${signed}`, 'nimbo4', { ...person, id: 7, version: 8 }],
  [
    () => spare.checkMarketDeviceClass('G1', 'VU1', 'b', 'p'),
    `POST /demobox/deviceClassCheck?${signed}`,
    'nimbo4',
    { ...person, mainDeviceSn: 'G1', productClass: 'VU1', business: 'b', params: 'p' },
  ],
  [
    () => published.getValueImg(),
    'POST /ovraapp/app2/agreement',
    'nimbo4',
    { staId: expect.any(String), id: '114', version: 4, scene: 'demobanner' },
  ],
  [
    () => agreements.getUserXy(),
    'POST /ovraapp/app2/agreement',
    'nimbo4',
    { staId: expect.any(String), id: '50', version: 7, scene: expect.any(String) },
  ],
  [
    () => wechat.wechatFirstlogin('c', 'a'),
    'POST /app/wechat/firstlogin',
    'direct',
    { code: 'c', appid: 'a', appName: 'ovra' },
  ],
  [
    () => spare.wechatLogin(chat, 'a', 'home'),
    'POST /app/wechat/login',
    'direct',
    { userInfo: chat, appid: 'a', appName: 'home' },
  ],
  [
    () => wechat.wechatLoginBind(chat, 'a', 'ann', 'p'),
    'POST /app/wechat/loginbind',
    'direct',
    { userInfo: chat, appid: 'a', account: 'ann', password: 'p', appName: 'ovra' },
  ],
  [
    () => wechat.wechatRegister(chat, 'a', '199', 'p', '1234'),
    'POST /app/wechat/register',
    'direct',
    { userInfo: chat, appid: 'a', tel: '199', password: 'p', captcha: '1234', appName: 'ovra' },
  ],
  [
    () => wechat.wechatBind('c', 'a'),
    'POST /app/wechat/bind/key/key',
    'direct',
    { code: 'c', appid: 'a', appName: 'ovra' },
  ],
  [() => wechat.wechatUnbind(''), 'GET /unbind/key/key?isAppUnbind=true&appName=ovra', 'direct'],
  [
    () => clients.setDevName('A1', 42, 'Hall'),
    'POST /devices/name?accessKey=key',
    'direct',
    { groupId: 42, sn: 'A1', hostname: 'Hall' },
  ],
  [() => account.checkAccount(' a+b@c.d&e '), 'GET /cloud/service/api/signup/check?account=a%2Bb@c.d%26e', ''],
  [() => account.sendCodeLoinMsg('199'), 'GET /cloud/service/api/signup/captcha/199/REGIST_LOGIN', ''],
  [
    () => agreements.getUserAgreementContent(),
    'GET /cloud/service/api/agreement_no_auth/content/latest_version?type=USER',
    '',
  ],
  [
    () => published.getMaterialQuery(['film'], { limit: 100 }),
    'POST /cloud/office/material/query',
    '',
    { creator: '11000000000', mTypes: ['film'], includeReprint: true, limit: 100, offset: 0 },
  ],
];

// Has to stay outside a test, at the top level: Jest collects tests while the file loads, and the
// rows become tests here.
testRows(wire, proxied, others);

// The LED and history requests contain the time of the call, and the ability request takes the
// road `proxyNoKey`, so they are checked by hand. The calls are made one after another and picked
// from `wire.requests` by position below, so a call added here needs its place in that list.
test('some rows carry the time or need no login', async () => {
  await led.setLedConfig(42, true);
  await types.getCloudAbility('TERMINAL', ['max_user']);
  await balance.addOrUpdateStaLoadBalanceGroup(42, {
    groupName: 'Hall',
    mode: 'flow',
    startThr: 1,
    abs: 1,
    accessDenial: 2,
    deviceList: [],
  });
  // Kept in a variable, because the service fills the missing times into the object that it is
  // given, and the test reads them from there.
  const query = { sn: 'A1', radio_id: 1 };
  // Without `start_time` and `end_time` the service chooses a span of 24 hours itself.
  await zar.getApChnlutiHistory(query);
  // The cast tells the compiler that four requests are there. If a call sent none or two, the
  // names after it would hold the wrong requests.
  const [ledSent, ability, group, history] = wire.requests as [
    CaughtRequest,
    CaughtRequest,
    CaughtRequest,
    CaughtRequest,
  ];
  // Exactly ten digits, so the id is a time in seconds; in milliseconds it would have thirteen.
  expect(ledSent.route).toMatch(/\/42\/led\?configId=\d{10}&access_token=$/);
  // `toEqual` compares the whole request, so this also shows that the route has no `access_token`
  // parameter and that the timeout is 8000 ms.
  expect(ability).toEqual({
    road: 'proxyNoKey',
    method: 'POST',
    route: '/service/api/deviceclass/ability',
    data: { productClass: 'TERMINAL', abilityTypeList: ['max_user'] },
    timeout: 8000,
  });
  expect(group).toMatchObject({ method: 'PUT', data: { groupName: 'Hall' } });
  const { start_time, end_time } = query as { start_time?: number; end_time?: number };
  // 86400000 ms / 3600000 gives 24 hours. The three decimals allow a difference of under 0.0005
  // hours, or 1.8 seconds, for time that may pass between two readings of the clock. If the
  // service added no times, the result would be 0 and the check would fail.
  expect(Math.round((end_time ?? 0) - (start_time ?? 0)) / 3600000).toBeCloseTo(24, 3);
  // The route has to carry the same two numbers as the object; the closing `&` makes sure that
  // `end_time` has no further digits there.
  expect(history.route).toContain(`start_time=${start_time}&end_time=${end_time}&`);
});

/**
 * The modules whose exported functions the next test calls. A new service module has to be added
 * here, or its routes aren't put to that test.
 */
const modules = [
  ...[access, account, agreements, balance, cameras, clients, custom, density, filter, gateway, guard],
  ...[
    led,
    printers,
    probe,
    published,
    router,
    scene,
    schemes,
    shared,
    spare,
    templates,
    topology,
    verify,
    vpn,
    wechat,
    zar,
  ],
];

// Calls the functions twice, first with a plain 'x' for their arguments and then with a text full
// of characters that mean something in a URL. If the services encode their values, the two lists
// of routes differ only in that text; a raw `&` or `/` would leave a route that doesn't turn back
// into the plain one.
test('no value can end a route or begin another value', async () => {
  // Two of them poll, and one sends its argument as the body.
  const apart = ['getGuardUserAppInfo', 'getWimStaList', 'getAppModuleConfig'];
  // Constants such as `NO_RUN` are left out by the type check. The list is built once, so both
  // runs make the calls in the same order, and the routes can be compared position by position.
  const calls = modules.flatMap((module) =>
    Object.entries(module).filter(([name, value]) => typeof value === 'function' && !apart.includes(name)),
  );
  // Makes the calls with one text for up to six arguments and returns the routes that they caused.
  // A function with fewer parameters ignores the rest.
  const routesWith = async (text: string) => {
    wire.requests = [];
    // One at a time, because the order of `wire.requests` has to be the order of the calls. The
    // functions get a text even where they expect a number or a list, hence the cast.
    for (const [, call] of calls) await (call as (...values: unknown[]) => Promise<unknown>)(...Array(6).fill(text));
    // `configId` holds the time of the call, so it could differ between the runs for a reason that
    // has nothing to do with encoding.
    return wire.requests.map(({ route }) => route.replace(/configId=\d+/, ''));
  };
  const plain = await routesWith('x');
  // `&` and `=` could begin another parameter, `#` could cut the route off, `?` and `/` could
  // change its path, and `+` and `%` could be decoded into something else. The quotes, the space
  // and the line break must not appear raw either.
  const hostile = await routesWith(`a&b#c/d?e'f"g h\n+%=i`);
  // The long text is the awkward one after encoding: a space is `%20`, the line break `%0A`. `'`
  // has to be `%27`, although encodeURIComponent alone leaves it as it is. A single character
  // encoded otherwise keeps the text from being found, and the route then differs from its plain
  // partner.
  expect(hostile.map((route) => route.replaceAll('a%26b%23c%2Fd%3Fe%27f%22g%20h%0A%2B%25%3Di', 'x'))).toEqual(plain);
  // Two empty lists would be equal too, so this makes sure that the calls really sent requests.
  expect(plain.length).toBeGreaterThan(100);
});

// For these two reads a missing list isn't an empty one: a reply of code 0 without it makes the
// service ask once more. `start` is the expected route up to the token, `whole` the field that the
// first answer lacks.
test.each([
  [
    'radios',
    () => templates.getGroupTemplateConf(3),
    '/service/api/conf/template/3/confs?',
    { radioList: [{ id: 8 }] },
  ],
  [
    'groups of access points',
    () => balance.getStaLoadBalanceList(42),
    '/service/api/hov/ap_lb/conf?group_id=42&',
    { groupInfo: [{ groupName: 'Terraces' }] },
  ],
])('a request is repeated if the answer lacks its %s', async (_, ask, start, whole) => {
  // The wire records a request before it asks for the reply, so the length is 1 during the first
  // request, which gets the answer without the list; later ones get the whole one.
  wire.reply = () => (wire.requests.length === 1 ? { code: 0 } : { code: 0, ...whole });
  expect(await ask()).toMatchObject({ success: true, ...whole });
  // Index 1 is the repetition. It is an ordinary read with the full route, and `toEqual` would
  // fail if it carried a body.
  expect(wire.requests[1]).toEqual({ road: 'proxy', method: 'GET', route: start + token, timeout: 30000 });
});
