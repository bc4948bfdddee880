import { getAppVersion } from '#/platform/phone';
import * as scene from './smartScene';
import { type ProxiedRow, useWire } from './wire.fixture';

const wire = useWire();

const token = 'access_token=';
const network = '/service/api/smartscene/network';
const density = '/service/api/highdensitywifi/conf';
const net = { nimboGroupId: 42 };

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
  [() => scene.updsceneFromNimbo(net, 'HOTEL'), `POST ${network}/42/scene/HOTEL?${token}`, {}],
  [
    () => scene.getSmartSceneIntroduction(net, ['iptv']),
    `POST ${network}/42/introduction?${token}`,
    { list: ['iptv'] },
  ],
];

test.each(rows.map((row) => ({ name: row[1], row })))(
  '$name',
  async ({ row: [call, request, data, timeout = 10000] }) => {
    expect(await call()).toMatchObject({ success: true });
    const [method, route] = request.split(' ');
    expect(wire.sent).toEqual([{ road: 'proxy', method, route, timeout, data }]);
    wire.reply = () => null;
    expect(await call()).toMatchObject({ success: false, msg: expect.stringMatching(/./) });
  },
);
