import { I18n } from '#/core/text/I18n';
import { useSimulator } from '#/testing/simulator';
import { joinWifi } from '../../../../simulator/air';
import type { Device, World } from '../../../../simulator/world';
import { kovLogin, kovSetWebPassword } from './access';
import {
  kovCheckIntfConflict,
  kovGetDns,
  kovGetInterfaceInfo,
  kovGetInterfaceMap,
  kovSetLanInfo,
  kovSetWanInfo,
} from './interfaces';
import { kovGetInterfaceList, kovGetWanFlowRate } from './portPanel';
import { kovGetCwmpStatus, kovIsConfigured, kovSetCwmpInterVal, kovSetDhcpLease } from './spare';
import {
  kovGetHostName,
  kovGetNetworkIdInfo,
  kovReboot,
  kovSetCwmp,
  kovSetHostName,
  kovSetNetworkIdInfo,
  kovSetTime,
} from './system';

const sim = useSimulator({ speed: 200 });
let router: Device;
let at: string;
let auth: string;

const routerOf = (world: World) => world.devices.find(({ productType }) => productType === 'GATEWAY') as Device;

/** Joins the router's Wi-Fi. A router with a new address disconnects the clients of its Wi-Fi. */
const join = () => {
  sim.world.newPhone.ssid = 'Riverside';
  for (const phone of sim.world.phones.values()) joinWifi(sim.world, phone, 'Riverside');
  at = router.ip;
};

beforeEach(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  router = routerOf(sim.world);
  join();
  auth = (await kovLogin(at, router.password)).kestroSid ?? '';
});

test('a login needs the right password, and a new password replaces it', async () => {
  expect(auth).toBeTruthy();
  expect(await kovLogin(at, 'wrong')).toEqual({ code: 3, msg: 'wrong password' });
  expect(await kovLogin('192.168.30.99', 'x')).toEqual({ code: 1005, msg: I18n.t('common.noAccess') });
  expect(await kovGetInterfaceInfo(at, 'old')).toEqual({ code: 401, msg: I18n.t('kestroCommon.sessionNotValid') });

  expect(await kovSetWebPassword(at, auth, 'Ключ "1"')).toMatchObject({ code: 0 });
  expect((await kovLogin(at, 'Ключ "1"')).kestroSid).toBeTruthy();
  await kovSetWebPassword(at, auth, 'Network-2026');
});

test('a WAN line becomes static, then PPPoE over a dialer of its own, then nothing', async () => {
  const line = async () => (await kovGetInterfaceInfo(at, auth)).data?.wan?.[0];
  const { name } = (await line()) ?? { name: '' };
  const address = { ipaddr: '10.9.9.2', netmask: '255.255.255.0', gateway: '10.9.9.1', dns: '10.9.9.53' };
  const lines = { nonsense: { proto: 'dhcp' }, [name]: { proto: 'static', ...address } } as const;
  expect(await kovSetWanInfo(at, auth, lines)).toMatchObject({ code: 0 });
  expect(await line()).toMatchObject({ name, type: 'static', ip: '10.9.9.2', nexthop: '10.9.9.1' });
  expect(await kovGetDns(at, auth)).toBe('10.9.9.53');

  const pppoe = { proto: 'pppoe', username: 'me', password: 'pw' } as const;
  await kovSetWanInfo(at, auth, { [name]: pppoe });
  expect(await line()).toMatchObject({ name: 'Di1', type: 'pppoe', relate: name, username: 'me' });
  await kovSetWanInfo(at, auth, { Di1: { ...pppoe, username: 'you' } });
  expect(await line()).toMatchObject({ name: 'Di1', relate: name, username: 'you' });
  await kovSetWanInfo(at, auth, { Di1: { proto: 'none' } });
  expect(await line()).toMatchObject({ type: 'none', ip: '' });
});

test('a WAN address in the range of the LAN is a conflict, and the LAN can move', async () => {
  const interfaces = (await kovGetInterfaceInfo(at, auth)).data;
  const lan = interfaces?.lan?.[0] ?? { name: '', ip: '', mask: '' };
  Object.assign(router.documents.interfaces.wan[0], { name: 'Gi0/4', ip: '192.168.30.77', mask: lan.mask });
  expect(await kovCheckIntfConflict(at, auth, false, false)).toEqual({ code: 0, conflict: false, conflictList: [] });
  expect(await kovCheckIntfConflict(at, auth, false, true)).toEqual({ code: 0, conflict: false, conflictList: [] });
  const { conflict, conflictList } = await kovCheckIntfConflict(at, auth, true, false);
  expect(conflict).toBe(true);
  const expectedConflict = {
    wanIntf: 'Gi0/4',
    conflictIntf: 'Gi0/0',
    ip: '192.168.30.77',
    mask: lan.mask,
    newIp: '192.168.31.1',
  };
  expect(conflictList).toEqual([expectedConflict]);

  expect(await kovSetLanInfo(at, auth, { LAN: { ...lan, ip: '192.168.31.1' } })).toMatchObject({ code: 0 });
  join();
  expect((await kovGetInterfaceInfo(at, auth)).data?.lan?.[0]?.ip).toBe('192.168.31.1');
  expect(await kovCheckIntfConflict(at, auth, true, false)).toMatchObject({ conflict: false });
});

test('a new router is named, joined to its network and connected to the cloud', async () => {
  expect(await kovSetHostName(at, auth, 'Ward-2')).toMatchObject({ code: 0 });
  expect(await kovGetHostName(at, auth)).toMatchObject({ code: 0, data: 'Ward-2' });
  for (const name of ['a\r\nno ip http', 'a b', 'a?', 'a|b', '']) {
    expect(await kovSetHostName(at, auth, name)).toEqual({ code: -1, msg: I18n.t('utils.routerNameRule') });
  }
  expect(router.hostName).toBe('Ward-2');

  for (const step of [kovSetTime, kovSetCwmp, kovSetCwmpInterVal]) await step(at, auth);
  expect(await kovSetDhcpLease(at, auth, 'KOV200-P')).toMatchObject({ code: 0 });
  await kovSetNetworkIdInfo(at, auth, { networkId: '0', networkName: 'none', parentGroupId: 5 });
  expect(await kovIsConfigured(at, auth)).toBe(false);
  await kovSetNetworkIdInfo(at, auth, { networkId: 'riverside00001', networkName: 'Riverside', parentGroupId: 5 });
  expect(await kovIsConfigured(at, auth)).toBe(true);
  expect(await kovGetNetworkIdInfo(at, auth)).toMatchObject({
    code: 0,
    data: { networkId: 'riverside00001', parentId: 5 },
  });
  expect(await kovGetCwmpStatus(at, auth)).toEqual({ connect: true, acsUrl: '' });
  expect(await kovGetInterfaceMap(at, auth)).toMatchObject({
    code: 0,
    listUp: expect.arrayContaining([{ name: 'GigabitEthernet 0/4', des: 'WAN0' }]),
  });
});

test('the front panel', async () => {
  const device = { localIp: at, kestroSid: auth };
  const { code, portList = [], isSupportPoe, totalPower } = await kovGetInterfaceList('', device, false, 'KOV200-P');
  expect({ code, isSupportPoe, totalPower }).toEqual({ code: 0, isSupportPoe: true, totalPower: '54.0W' });
  expect(portList[0]?.map((port) => port && `${port.name} ${port.status} ${port.speed}`)).toEqual([
    'LAN0 on 1000',
    'LAN1 on 1000',
    expect.stringMatching(/^LAN2 (on 1000|off )$/),
    expect.stringMatching(/^LAN3 (on 1000|off )$/),
    null,
    'WAN0 on 1000',
  ]);
  expect(portList[0]?.[0]).toMatchObject({ type: 'LAN', isSupportPoe: true, portImgType: 'shang' });

  expect(await kovGetInterfaceList('', device, false, 'KOV200')).toMatchObject({ isSupportPoe: false, totalPower: 0 });
  expect(await kovGetInterfaceList('', device, false, 'ABC')).toEqual({
    code: -1,
    msg: "The ports of ABC can't be shown",
  });
  const { data = [] } = await kovGetWanFlowRate('', device, false);
  expect(data.map(({ name }) => name)).toEqual(['GigabitEthernet 0/4']);
});

test('a restarted router has forgotten the session', async () => {
  await kovReboot(at, auth);
  expect(await kovGetHostName(at, auth)).toMatchObject({ code: 1005 });
  await sim.world.clock.wait(45000);
  expect(await kovGetHostName(at, auth)).toMatchObject({ code: 401 });
});
