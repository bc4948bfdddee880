import { getAppVersion } from '#/platform/phone';
import * as map from './businessMap';
import * as scene from './smartScene';
import * as flow from './smartSceneFlow';
import * as networks from './smartSceneNetworks';
import * as ports from './smartScenePorts';
import * as spare from './spare';
import { type ProxiedRow, useWire } from './wire.fixture';

const wire = useWire();

const token = 'access_token=';
const network = '/service/api/smartscene/network';
const smart = '/service/api/smartscene';
const density = '/service/api/highdensitywifi/conf';
const bizmap = '/service/api/bizmap';
const net = { nimboGroupId: 42 };
const pool = { vlanId: 60, desc: 'Office' };
const acl = { groupId: 42, enable: true, vlanList: [80] };
const none = { groupId: 42, list: [] };
const fault = { group_id: 42, vlanId: 60, sn: 'S1', type: 'DHCP', desc: '' };

const rows: ProxiedRow[] = [
  [
    () => scene.getSmartSceneVlanInfo(42),
    `GET ${network}/vlandhcpconf?group_id=42&all_intf_ips=false&${token}`,
    {},
    30000,
  ],
  [() => scene.getDhcpDeviceList(42), `GET /service/api/sceneconfv2/42/getdhcpabilitydevs?${token}`, {}, 30000],
  [
    () => scene.configSmartSceneMllbStatus('G1', { enable: false }),
    `POST ${network}/kov/mllb?sn=G1&enable=false&smartscene_conf_type=&${token}`,
    { enable: false },
    30000,
  ],
  [() => scene.getSmartSceneVuPortVlan('G1'), `GET ${network}/vu/portvlan?sn=G1&${token}`, {}, 30000],
  [() => scene.getSmartSceneSwPortVlan(42, 'S1'), `GET ${network}/swvlanport?group_id=42&sn=S1&${token}`, {}, 30000],
  [() => scene.getSmartSceneHdwOverview(42), `GET ${density}?group_id=42&${token}`, {}, 30000],
  [
    () => scene.getSmartSceneHdwDevInfo('A1', 42, 7),
    `GET ${density}/radio/ssid?sn=A1&group_id=42&sub_group_id=7&${token}`,
    {},
    30000,
  ],
  [() => scene.getSmartScene(net), `GET ${network}/42/scene?app_version=${getAppVersion()}&${token}`, undefined, 30000],
  [
    () => scene.getSmartSceneInt(net),
    `GET ${network}/42/business?app_version=${getAppVersion()}&${token}`,
    undefined,
    30000,
  ],
  [() => scene.updsceneFromNimbo(net, 'HOTEL'), `POST ${network}/42/scene/HOTEL?${token}`, {}],
  [
    () => scene.getSmartSceneIntroduction(net, ['iptv']),
    `POST ${network}/42/introduction?${token}`,
    { list: ['iptv'] },
  ],
  [
    () => networks.configSmartSceneVlanInfo(42, pool, 'base_network'),
    `POST ${network}/vlandhcpconf?group_id=42&smartscene_conf_type=base_network&${token}`,
    pool,
    30000,
  ],
  [
    () => networks.deleteSmartSceneVlanInfo(42, pool),
    `DELETE ${network}/vlandhcpconf?group_id=42&smartscene_conf_type=&${token}`,
    pool,
    30000,
  ],
  [() => networks.getSmartSceneSsidList(42), `GET ${network}/ssid?group_id=42&${token}`, {}, 30000],
  [
    () => networks.configSmartSceneSsidList(42, []),
    `POST ${network}/ssid?group_id=42&smartscene_conf_type=&${token}`,
    [],
    30000,
  ],
  [
    () => networks.deleteSmartSceneSsidInfo(42, 9),
    `DELETE ${network}/ssid?group_id=42&wlan_id=9&smartscene_conf_type=&${token}`,
    {},
    30000,
  ],
  [() => networks.getSmartSceneAclInfo(42), `GET ${smart}/acl/config?group_id=42&${token}`, {}, 30000],
  [() => networks.configSmartSceneAcl(acl), `POST ${smart}/acl/change?${token}`, acl, 30000],
  [
    () => networks.getSmartSceneIptvConfig(42, 'A&B'),
    `GET ${smart}/iptv/config?group_id=42&iptv_desc=A%26B&${token}`,
    {},
    30000,
  ],
  [
    () => ports.configSmartSceneVuPortVlan('G1', [], 'iptv'),
    `POST ${network}/vu/portvlan?sn=G1&smartscene_conf_type=iptv&${token}`,
    [],
    30000,
  ],
  [
    () => spare.configSmartSceneSwPortVlan(42, 'S1', []),
    `POST ${network}/swvlanport?group_id=42&sn=S1&smartscene_conf_type=&${token}`,
    [],
    30000,
  ],
  [
    () => ports.configSmartSceneMutiSwPortVlan(42, []),
    `POST ${network}/swvlanport/batch?group_id=42&${token}`,
    [],
    30000,
  ],
  [() => ports.getSmartSceneApVlan('G1'), `GET ${network}/ovra/aplanvlan?sn=G1&${token}`, {}, 30000],
  [
    () => ports.configSmartSceneApVlan(42, 'G1', []),
    `POST ${network}/ovra/aplanvlan?group_id=42&sn=G1&smartscene_conf_type=&${token}`,
    [],
    30000,
  ],
  [
    () => ports.getSmartSceneNetSnoopingAndLoopStatus(42),
    `GET ${network}/loopprotect/dhcpsnooping/status?group_id=42&${token}`,
    {},
    30000,
  ],
  [() => ports.getSmartSceneIgmpStatus(42), `GET ${network}/switch/igmp/config?group_id=42&${token}`, {}, 30000],
  [
    () => ports.configSmartSceneIgmpStatus(42, []),
    `POST ${network}/switch/igmp/config?group_id=42&${token}`,
    [],
    30000,
  ],
  [() => flow.getSmartSceneAllFlowConfig(42), `GET ${smart}/flowctrl/config?group_id=42&${token}`, {}, 30000],
  [() => flow.getSmartSceneGuestSsidConfig(42), `GET ${smart}/guestssid/config?group_id=42&${token}`, {}, 30000],
  [() => flow.configSmartSceneGlobalFlow(none), `POST ${smart}/flowctrl/global?${token}`, none, 30000],
  [() => flow.deleteSmartSceneGlobalFlow(none), `DELETE ${smart}/flowctrl/global?${token}`, none, 30000],
  [() => flow.addSmartSceneIpFlow(none), `POST ${smart}/flowctrl/ippolicy?${token}`, none, 30000],
  [() => flow.configSmartSceneIpFlow(none), `PUT ${smart}/flowctrl/ippolicy?${token}`, none, 30000],
  [() => flow.deleteSmartSceneIpFlow(none), `DELETE ${smart}/flowctrl/ippolicy?${token}`, none, 30000],
  [() => flow.getSmartSceneMllbStatus('G1'), `GET ${network}/kov/mllb?sn=G1&${token}`, {}, 30000],
  [() => flow.getSmartScenePolicyRouter(42), `GET ${smart}/routemap/config?group_id=42&${token}`, {}, 30000],
  [
    () => flow.configSmartScenePolicyRouter(none, 'route_map'),
    `POST ${smart}/routemap/config?smartscene_conf_type=route_map&${token}`,
    none,
    30000,
  ],
  [
    () => flow.deleteSmartScenePolicyRouter(none),
    `DELETE ${smart}/routemap/config?smartscene_conf_type=&${token}`,
    none,
    30000,
  ],
  [() => map.getSmartSceneBusiness(42), `GET ${bizmap}/list?group_id=42&${token}`, {}, 30000],
  [() => map.getSmartSceneBusinessDetail(42, 60), `GET ${bizmap}/detail?group_id=42&vlan=60&${token}`, {}, 30000],
  [() => spare.getSmartSceneBusinessWarnType(), `GET ${bizmap}/support_abnormal?${token}`, {}, 30000],
  [() => map.resolveSmartSceneWarn(fault), `POST ${bizmap}/abnormal/action/restore?group_id=42&${token}`, fault, 30000],
];

test.each(rows.map((row) => ({ name: row[1], row })))(
  '$name',
  async ({ row: [call, request, data, timeout = 8000] }) => {
    wire.reply = () => ({ code: 0, globalList: [], flowIpPolicyList: [], list: [], data: {} });
    expect(await call()).toMatchObject({ success: true });
    const [method, route] = request.split(' ');
    expect(wire.requests).toEqual([{ road: 'proxy', method, route, timeout, data }]);
    wire.reply = () => null;
    expect(await call()).toMatchObject({ success: false, msg: expect.stringMatching(/./) });
  },
);
