import { I18n } from '#/core/text/I18n';
import { kovLogin } from '#/services/device/kov/access';
import { kestroLogin } from '#/services/device/login';
import { useSimulator } from '#/testing/simulator';
import { devicesAt, joinWifi } from '../../../simulator/air';
import type { Device } from '../../../simulator/world';
import { formatDevice } from '../devices/formatDevice';
import { useFaultyLine } from '../faultyLine.fixture';
import { checkNetworkValid } from './checkNetworkValid';
import { checkWanLines } from './checkWanLines';
import { getWanRouteList } from './gatewayLines';
import { configKovLanNetwork, configKovNetwork, getKovInterfaceList } from './kovLines';
import type { WanConfig } from './WanConfig';
import { configNetworkConfig, createWanRouteList, getWanTagSkill } from './wanLibrary';

const sim = useSimulator();
const line = useFaultyLine(sim, '/lan');
const HOST = 'http://192.168.110.1';

const reach = (lanId: string, ssid: string) => {
  sim.world.newPhone.ssid = ssid;
  for (const phone of sim.world.phones.values()) joinWifi(sim.world, phone, ssid);
  return devicesAt(sim.world, lanId)[0] as Device;
};

const recordOf = (device: Device) => {
  const { serialNumber, productType: product, productClass: deviceType, ip, software, status, forwardMode } = device;
  return formatDevice({ serialNumber, product, deviceType, ip, software, status, forwardMode });
};

beforeAll(() => jest.spyOn(console, 'log').mockImplementation(() => {}));

const right: WanConfig = {
  proto: 'static',
  ip: '192.168.1.10',
  mask: '255.255.255.0',
  gateway: '192.168.1.1',
  dns: '9.9.9.9',
};

test.each<[WanConfig, string]>([
  [{}, ''],
  [{ gateway: '192.168.2.1', mask: '255.255.0.0' }, ''],
  [{ proto: 'dhcp', ip: 'x' }, ''],
  [{ proto: 'pppoe', user: 'me' }, 'domain.enterBroadBand'],
  [{ ip: '192.168.1' }, 'createNet.needCorrectIPAddr'],
  [{ mask: '255.0.255.0' }, 'createNet.needCorrectSubnetMask'],
  [{ gateway: '' }, 'createNet.needCorrectGWAddr'],
  [{ gateway: '192.168.1.10' }, 'createNet.ipGatewaySame'],
  [{ dns: '' }, 'createNet.needCorrectDNSAddr'],
  [{ ip: '192.168.1.255' }, 'createNet.IPCannotBeNetAddr'],
  [{ gateway: '192.168.1.0' }, 'createNet.GWCannotBeNetAddr'],
  [{ gateway: '192.168.2.1' }, 'createNet.IPGWNotInSameSeg'],
])('%j: %s', (changes, key) => {
  const { proto, user, password, ip, gateway, mask, dns } = { ...right, ...changes };
  expect(checkNetworkValid(proto, user, password, ip, gateway, mask, dns)).toEqual({
    isValid: !key,
    msg: key ? I18n.t(key) : '',
  });
});

test('lines are checked together, and only those in use', () => {
  const current = [{ wanName: 'WAN0', ...right }];
  const check = (inUse: string[], wanConfigMap: Record<string, WanConfig>) =>
    checkWanLines(inUse, { wanConfigMap, isSupportWanTag: true }, current);
  expect(check(['WAN0'], { WAN0: right, WAN1: { proto: 'static' } })).toEqual({
    isValid: true,
    msg: '',
    isConfigChange: false,
  });
  expect(check(['WAN0'], { WAN0: { ...right, dns: '8.8.8.8' } })).toMatchObject({ isConfigChange: true });
  expect(check(['WAN1'], { WAN1: { proto: 'dhcp' } })).toMatchObject({ isConfigChange: true });
  expect(check(['WAN0', 'WAN1'], { WAN0: right }).msg).toContain('WAN1');
  expect(check(['WAN0', 'WAN1'], { WAN0: right, WAN1: { ...right, ip: '192.168.1.11' } }).msg).toBe(
    I18n.t('createNet.sameSubnet', { wan1: 'WAN1', wan2: 'WAN0' }),
  );
  const tagged = { proto: 'dhcp', vlanTagging: true, vlanId: '20' };
  expect(check(['WAN0', 'WAN1'], { WAN0: tagged, WAN1: tagged }).msg).toContain(
    I18n.t('createNet.vlanExistTip', { wan1: 'WAN1', wan2: 'WAN0' }),
  );
});

test('a gateway offers what it can carry, and shares its traffic among two lines', async () => {
  const linesOf = (most: number, mode?: number) => getWanRouteList(most, mode).map(({ wan }) => wan.length);
  expect([linesOf(4), linesOf(4, 2), linesOf(1, 2)]).toEqual([[1, 2, 3, 4], [2, 3, 4], []]);

  const gateway = reach('new', '@Tolvar-m7F3A');
  const sid = `${await kestroLogin('admin', 'pelvo', 0, { stop: false })}`;
  const routeDevice = recordOf(gateway);
  const network = { routeDevice, isNeedConfigNetwork: true, mainDeviceUrl: HOST, masterList: [routeDevice] };
  expect(await getWanTagSkill(network, sid, routeDevice)).toBe(true);
  const { wanRouteList, wanConfig } = await createWanRouteList(network, sid, routeDevice);
  expect(wanRouteList?.map(({ wan, expand }) => [wan.length, expand])).toEqual([
    [1, true],
    [2, false],
  ]);
  expect(wanConfig).toMatchObject([{ wanName: 'WAN0', proto: 'dhcp' }]);
  const oldRouter = { ...routeDevice, softwareVersion: 'X11P2, Release(06181102)' };
  expect(
    (await createWanRouteList({ ...network, routeDevice: oldRouter }, sid, routeDevice)).wanRouteList,
  ).toHaveLength(1);

  const wanConfigMap: Record<string, WanConfig> = {
    WAN0: right,
    WAN1: { proto: 'pppoe', user: 'me', password: 'pw', vlanTagging: true, vlanId: '20' },
  };
  const set = (currentRoute: number) =>
    configNetworkConfig(HOST, network, 'n1', 77, sid, { wanConfigMap, currentRoute, isSupportWanTag: true });
  expect(await set(2)).toEqual({
    code: 0,
    msg: '',
    checkIntfConflict: { isNeedCheckDhcp: false, isNeedCheckPppoe: true },
  });
  const { documents } = gateway;
  expect(documents.network).toMatchObject({
    configId: 77,
    networkId: 'n1',
    wanNum: '2',
    wan: [
      { proto: 'static', ipaddr: '192.168.1.10', tag: '-1' },
      { proto: 'pppoe', username: 'me', tag: '1', vlanid: '20' },
    ],
  });
  expect(documents.flowctrl.list.map(({ ifname }: { ifname: string }) => ifname)).toEqual(['br-wan', 'br-wan1']);
  expect(documents.mllb).toMatchObject({
    enable: '1',
    intf_cnt: 2,
    weight_list: [{ ifname: 'wan' }, { ifname: 'wan1' }],
  });

  const before = structuredClone(documents);
  expect(await set(2)).toEqual({ code: 0, msg: '', checkIntfConflict: {} });
  expect(documents).toEqual(before);
  for (const line of documents.network.wan) line.mtu = '1400';
  const second = { WAN1: { proto: 'pppoe', user: 'you', password: 'pw' } };
  await configNetworkConfig(HOST, network, 'n1', 78, sid, { wanConfigMap: second, currentRoute: 2 });
  expect(documents.network.wan).toMatchObject([
    { ipaddr: '192.168.1.10', mtu: '1400' },
    { username: 'you', mtu: '1400' },
  ]);
  await set(1);
  expect(documents).toMatchObject({ network: { wanNum: '1' }, flowctrl: { list: [{}] }, mllb: { enable: '0' } });
});

test('a gateway for a single line isn’t asked how it shares its traffic', async () => {
  const gateway = reach('new', '@Tolvar-m7F3A');
  const sid = `${await kestroLogin('admin', 'pelvo', 0, { stop: false })}`;
  const routeDevice = { ...recordOf(gateway), softwareVersion: 'X11P2, Release(06181102)' };
  const network = { routeDevice, isNeedConfigNetwork: true, masterList: [routeDevice] };
  line.fault = ({ data }) => (JSON.stringify(data).includes('mllb') ? 'cut' : undefined);
  const request = { wanConfigMap: { WAN0: { proto: 'dhcp' } }, currentRoute: 1 };
  expect(await configNetworkConfig(HOST, network, 'n1', 79, sid, request)).toMatchObject({ code: 0 });
  line.mend();
});

test('a command-line router: lines by their place on the panel, written only where they differ', async () => {
  const router = reach('new-kov', '@Tolvar-m4D7E');
  const { kestroSid } = await kovLogin(router.ip, 'pelvo');
  const routeDevice = { ...recordOf(router), localIp: router.ip, kestroSid };
  const network = { routeDevice, isNeedConfigNetwork: true };
  const read = () => getKovInterfaceList(network);
  const { wanRouteList, wanConfig, lanConfig } = await read();
  expect(wanConfig).toMatchObject([{ wanName: 'WAN0', proto: 'dhcp', name: 'GigabitEthernet 0/4' }]);
  expect(wanRouteList).toMatchObject([{ wan: [{ name: 'WAN0', expand: true }], expand: false }]);
  expect(lanConfig).toMatchObject([{ lanName: 'LAN0', isSelected: true }]);

  const set = (line: WanConfig) => configKovNetwork(routeDevice, { wanConfigMap: { WAN0: line }, wanRouteList });
  expect(await set({ proto: 'dhcp' })).toEqual({ code: 0, msg: '' });
  const pppoe = { proto: 'pppoe', user: 'me', password: 'pw' };
  expect(await set(pppoe)).toMatchObject({ code: 0, checkIntfConflict: { isNeedCheckPppoe: true } });
  expect((await read()).wanConfig).toMatchObject([{ wanName: 'WAN0', name: 'Di1', username: 'me' }]);
  // The line has another interface now, and is found nevertheless.
  expect(await set(pppoe)).toEqual({ code: 0, msg: '' });
  await set(right);
  expect(await set({ ...right, dns: '8.8.8.8' })).toMatchObject({ code: 0, checkIntfConflict: {} });
  expect((await read()).wanConfig).toMatchObject([{ name: 'GigabitEthernet 0/4', ip: right.ip, dns: '8.8.8.8' }]);

  const [lan] = lanConfig ?? [];
  const moved = { name: `${lan?.name}`, ip: '192.168.77.1', mask: '255.255.255.0' };
  expect(await configKovLanNetwork(routeDevice, { lanConfigMap: { LAN0: moved } })).toMatchObject({ code: 0 });
  // The router has another address now, and its Wi-Fi has disconnected the phone.
  routeDevice.localIp = reach('new-kov', '@Tolvar-m4D7E').ip;
  expect((await read()).lanConfig).toMatchObject([{ ip: '192.168.77.1' }]);

  expect(await getKovInterfaceList(network, true)).toEqual({});
  routeDevice.kestroSid = 'old';
  expect((await read()).wanConfig).toEqual([{ proto: 'dhcp', wanName: 'WAN0' }]);
  expect(await set(pppoe)).toMatchObject({ code: 401 });
});
