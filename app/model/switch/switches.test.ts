import { I18n } from '#/core/text/I18n';
import { deviceAt } from '#/model/onSite/deviceAccess';
import { networkOf, onSite, signIn } from '#/model/signIn.fixture';
import { _setAggregationPortFromNimbo } from '#/services/switch/cloud/aggregation';
import {
  addOrUpdateL3InterfaceNimbo,
  getL3StaticRouteInfoNimbo,
  type StaticRoute,
  updateL3StaticRouteNimbo,
} from '#/services/switch/cloud/layer3';
import { restartPort, restartPortFep } from '#/services/switch/cloud/poe';
import { isruningPortAll, triggerSwitch } from '#/services/switch/cloud/ports';
import { addVlanRequest } from '#/services/switch/cloud/vlans';
import { loqGetMgrIpbyNeighbor } from '#/services/switch/loq/loqCare';
import { loqToken } from '#/services/switch/loq/loqDigest';
import { loqRebootPoePort } from '#/services/switch/loq/loqPorts';
import {
  loqAddPortsToVlan,
  loqAddVlan,
  loqGetVlanList,
  loqGetVlanMode,
  loqSetVlanMode,
} from '#/services/switch/loq/loqVlans';
import { isPort } from '#/services/switch/SwitchPort';
import { portBaseRow } from '#/services/switch/webApi/portBase';
import {
  kestroGetPortCommon,
  kestroUpdatePortCommon,
  kestroUpdatePortSpecial,
  type PortRows,
} from '#/services/switch/webApi/switchCommand';
import {
  _getAggregationPort,
  fepGetVlanList,
  getL3InterfaceInfo,
  getL3StaticRouteInfo,
  getMacListFep,
  loqAddPortsToVlanFep,
  updateL3StaticRoute,
} from '#/services/switch/webApi/switchReads';
import { useSimulator } from '#/testing/simulator';
import { addDevice } from '../../../simulator/site/make';
import type { Device, Lan } from '../../../simulator/world';
import { getFepPortInfoList } from './fepPanel';
import {
  getPortLoopCommont,
  getPortLoopNimboCommont,
  resetPortLoopCommon,
  resetPortLoopNimboCommon,
} from './loopGuard';
import { getLoqPortInfoList } from './loqPanel';
import { portObjChangeToArray } from './panelRows';
import { putPortsAll } from './putPortsAll';
import { getPortMsgCommon } from './readPorts';

const PASSWORD = 'Network-2026';
const sim = useSimulator({ speed: 100 });

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
});

const named = (hostName: string) => sim.world.devices.find((device) => device.hostName === hostName) as Device;

/** A switch as its page holds it. */
const record = async ({ serialNumber, ip, productType, productClass, software }: Device) => ({
  serialNumber,
  ip,
  productType,
  product: productType,
  productClass,
  deviceType: productClass,
  softwareVersion: software,
  devMode: 'SWITCH',
  onlineStatus: 'ON',
  kestroUserToken:
    productType === 'LOQ'
      ? loqToken({ serialNumber, softwareVersion: software }, PASSWORD)
      : await deviceAt(ip).open(PASSWORD),
});

/** A switch is silent for a moment after its ports were grouped. */
const answersAgain = () => new Promise((resolve) => setTimeout(resolve, 100));

const collect = async (sn: string) => {
  await triggerSwitch(sn);
  while ((await isruningPortAll(sn)).data) await new Promise((resolve) => setTimeout(resolve, 20));
};

describe.each([
  { name: 'a managed switch', host: 'Core switch' },
  { name: 'a smart switch', host: 'Floor 2 switch' },
])('$name', ({ host }) => {
  const isLoq = host !== 'Core switch';
  const network = () => networkOf(sim, 'harborview0001');
  const onSitePorts = async (item: Awaited<ReturnType<typeof record>>) => {
    const read = isLoq ? getLoqPortInfoList : getFepPortInfoList;
    const { code, data = [] } = await read(item.ip, item.kestroUserToken, item.deviceType);
    expect(code).toBe(0);
    return portObjChangeToArray(data);
  };
  const cloudPorts = async (item: Awaited<ReturnType<typeof record>>) => {
    await collect(item.serialNumber);
    return portObjChangeToArray((await getPortMsgCommon(network(), true, [], item)).forMatterPortData);
  };

  test('the cloud and the switch mean the same port: traffic, VLAN, power', async () => {
    const device = named(host);
    const item = await record(device);
    const socket = device.ports.findIndex(({ linkedTo, poe }) => poe && linkedTo && linkedTo !== device.parentSn);
    Object.assign(device.ports[socket] ?? {}, { power: 6 });
    const behind = sim.world.devices.find(({ serialNumber }) => serialNumber === device.ports[socket]?.linkedTo);

    // VLAN, written on site
    const local = (await onSitePorts(item)).find(({ order }) => order === socket + 1);
    expect(local).toMatchObject({ port: socket, status: 'Up' });
    const port = local?.port ?? -1;
    if (isLoq) {
      expect((await loqAddVlan(item.ip, item.kestroUserToken, 30)).code).toBe(0);
      expect((await loqAddVlan(item.ip, item.kestroUserToken, 30)).code).toBe(7507);
      await loqAddPortsToVlan(item.ip, item.kestroUserToken, 30, [port]);
    } else {
      await addVlanRequest(item.serialNumber, 30);
      expect((await addVlanRequest(item.serialNumber, 30)).code).toBe(7251);
      await loqAddPortsToVlanFep(item.ip, item.kestroUserToken, { vlanId: 30 }, [port], 'Access');
    }
    const remote = (await cloudPorts(item)).find(({ order }) => order === socket + 1);
    expect(remote).toMatchObject({ port, vlan: 30, type: 'Access', status: 'Up' });
    expect(device.ports[socket]?.vlan).toBe(30);
    const vlans = await (isLoq ? loqGetVlanList : fepGetVlanList)(item.ip, item.kestroUserToken);
    expect(vlans.data?.find(({ vlanId }) => vlanId === 30)?.ports).toBe(`Port ${socket + 1}`);

    // Power, cut through the cloud and on site
    expect(behind?.awayUntil ?? 0).toBeLessThanOrEqual(sim.world.clock.now());
    const restarted = isLoq
      ? await restartPort({ sn: item.serialNumber, portId: port })
      : await restartPortFep({ sn: item.serialNumber, aliasList: [remote?.alias ?? ''] });
    expect(restarted).toMatchObject({ success: true });
    expect(behind?.awayUntil).toBeGreaterThan(sim.world.clock.now());
    if (behind) behind.awayUntil = 0;
    if (isLoq) await loqRebootPoePort(item.ip, item.kestroUserToken, port);
    else await kestroUpdatePortSpecial(item.ip, item.kestroUserToken, 'devSta.set', 'poe', { rebootList: [port] });
    expect(behind?.awayUntil).toBeGreaterThan(sim.world.clock.now());
  });

  test('loop prevention covers every port but the uplink, from both sides', async () => {
    const item = await record(named(host));
    const far = await getPortMsgCommon(network(), true, [], item);
    const ports = portObjChangeToArray(far.forMatterPortData);
    const turn = (enable: boolean) =>
      resetPortLoopNimboCommon({ enable }, item.serialNumber, isLoq, ports, far.aggregatePortData);
    const isOn = async () => (await getPortLoopNimboCommont(item, isLoq, ports, far.aggregatePortData)).isEnableLoop;
    expect(await turn(true)).toMatchObject({ codeValue: 0 });
    expect(await isOn()).toBe(true);

    const near = isLoq ? ports : await onSitePorts(item);
    expect((await getPortLoopCommont(isLoq, near, item)).isEnableLoop).toBe(true);
    expect(await resetPortLoopCommon(isLoq, near, item, 0)).toMatchObject({ codeValue: 0 });
    expect(await isOn()).toBe(false);
    if (!isLoq) expect(await resetPortLoopCommon(isLoq, [], item, 1)).toMatchObject({ codeValue: -1 });
  });
});

test('members of a group are set together, and stand under its name', async () => {
  const device = named('Core switch');
  const item = await record(device);
  const agPorts = [18, 19].map((portId) => ({
    portId,
    alias: device.ports[portId]?.name ?? '',
    aggregateId: 2,
    sn: item.serialNumber,
  }));
  await _setAggregationPortFromNimbo({ agPorts }, item.serialNumber);
  await putPortsAll({ speed: '100M' }, item.serialNumber, 2);
  expect(device.ports.slice(17, 21).map(({ setSpeed }) => setSpeed)).toEqual(['auto', '100', '100', 'auto']);
  await answersAgain();

  // Written on site under the group's own number
  const group = { port: device.ports.length + 1, enable: 'true' } as const;
  const write = <Module extends 'port_base' | 'aggregate_port'>(module: Module, row: PortRows[Module]) =>
    kestroUpdatePortCommon(item.ip, item.kestroUserToken, 'devConfig.update', module, [row]);
  expect(await write('port_base', portBaseRow(group, { speed: '10M', duplexMode: 'Full' }))).toMatchObject({ code: 0 });
  await loqAddPortsToVlanFep(item.ip, item.kestroUserToken, { vlanId: 1, vlanIdList: [1, 40] }, [group.port], 'Trunk');

  const network = {
    ...networkOf(sim, 'harborview0001'),
    masterList: [{ ...named('Hotel gateway'), devMode: 'ROUTER' }] as never,
  };
  const read = await getPortMsgCommon(network, false, [], item);
  const ports = portObjChangeToArray(read.forMatterPortData);
  const grouped = ports.filter(({ aggregate_port }) => aggregate_port === 2);
  expect(grouped.map(({ port, speedConf, duplexMode }) => [port, speedConf, duplexMode])).toEqual([
    [18, '10M', 'Full'],
    [19, '10M', 'Full'],
  ]);
  expect(read.aggregatePortData[1]).toMatchObject({
    ...group,
    aggregate_port: 2,
    alias: 'Ag2',
    type: 'Trunk',
    vlanList: '1,40',
  });

  // More ports are grouped, though the switch doesn't answer.
  const more = await write('aggregate_port', { lpid: [20, 21], aggregateport: 3 });
  expect(more.code).toBe(-1001);
  await answersAgain();
  expect((await _getAggregationPort({ item })).data?.[2]).toEqual({ aggregateport: 3, lpid: [20, 21] });
});

test('the uplink is known on site, too, and is not guarded', async () => {
  const device = named('Core switch');
  const item = await record(device);
  const uplink = device.ports.findIndex(({ linkedTo }) => linkedTo === device.parentSn);
  const main = sim.world.devices.find(({ serialNumber }) => serialNumber === device.parentSn) as Device;
  // The access point that leads the network isn't asked: it may be away.
  const knownDevices = {
    masterList: [{ mac: 'away', devMode: 'AP' }],
    gwLayerDevices: [{ mac: main.mac, devMode: 'ROUTER' }],
  };
  const network = { ...networkOf(sim, 'harborview0001'), ...(knownDevices as object) };
  const { forMatterPortData, aggregatePortData } = await getPortMsgCommon(network, false, [], item);
  const ports = portObjChangeToArray(forMatterPortData);
  expect(ports.filter((port) => port.isUplink === 'true' && port.uplink).map(({ port }) => port)).toEqual([uplink]);
  device.documents.switching.guard.off = [];
  await resetPortLoopCommon(false, ports, item, 0, aggregatePortData);
  expect(device.documents.switching.guard.off).toContain(uplink + 1);
  expect(device.documents.switching.guard.off).not.toContain(uplink);
});

test('layer 3 is the same from both sides', async () => {
  const { ip, kestroUserToken: sid, serialNumber: sn } = await record(named('Core switch'));
  const row = { target: '10.9.0.0', netmask: '255.255.0.0', gateway: '192.168.110.9' };
  expect((await updateL3StaticRoute(ip, sid, row, {})).code).toBe(0);
  const [far] = (await getL3StaticRouteInfoNimbo(sn)).routeList ?? [];
  expect(far).toMatchObject({ network: row.target, nextHop: row.gateway });
  await updateL3StaticRouteNimbo(sn, far?.id ?? '', { ...(far as StaticRoute), nextHop: '192.168.110.8' });
  expect((await getL3StaticRouteInfo(ip, sid)).data.list).toEqual([
    expect.objectContaining({ ...row, gateway: '192.168.110.8' }),
  ]);
  await addOrUpdateL3InterfaceNimbo(sn, { iftype: 'svi', vlan: 30, proto: 'static', dhcpEnable: '1', ipNum: '50' });
  expect((await getL3InterfaceInfo(ip, sid)).data.list).toEqual([
    expect.objectContaining({ iftype: 'svi', vlanid: 30, ignore: '0', limit: '50' }),
  ]);
});

test('a smart switch whose address changes with its VLAN mode is found again', async () => {
  const device = named('Floor 3 switch');
  const item = await record(device);
  expect((await loqSetVlanMode(item.ip, item.kestroUserToken, '1')).code).toBe(0);
  expect((await loqSetVlanMode(item.ip, item.kestroUserToken, '0')).code).toBe(-1001);
  const { kestroUserToken } = await onSite(sim, 'harborview0001');
  const { device: moved } = await loqGetMgrIpbyNeighbor(`${kestroUserToken}`, item.serialNumber);
  expect(moved?.ip).not.toBe(item.ip);
  expect((await loqGetVlanMode(`${moved?.ip}`, item.kestroUserToken)).data?.mode).toBe('0');
});

test('a chassis has the same ports from both sides', async () => {
  const core = named('Core switch');
  const [lan] = sim.world.lans.filter(({ id }) => id === core.lanId);
  const chassis = addDevice(sim.world, lan as Lan, { productType: 'FEP', productClass: 'TAZ806', password: PASSWORD });
  chassis.networkId = core.networkId;
  const item = await record(chassis);
  const network = { ...networkOf(sim, 'harborview0001'), masterList: [{ mac: core.mac, devMode: 'ROUTER' }] as never };
  const sides = [await getPortMsgCommon(network, true, [], item), await getPortMsgCommon(network, false, [], item)];
  for (const { forMatterPortData: boards } of sides) {
    expect(boards.map(({ slot, status, data }) => [slot, status, data.flat().filter(isPort).length])).toEqual([
      ['1', 'ON', 28],
      ['2', 'ON', 10],
      ['3', 'NEVER_ONLINE', 0],
    ]);
    expect(portObjChangeToArray(boards).find(({ portName }) => portName === 'Gi2/5')).toMatchObject({ port: 32 });
  }
});

test('a socket with two media changes from fibre to copper', async () => {
  const item = await record(named('Core switch'));
  const far = portObjChangeToArray(
    (await getPortMsgCommon(networkOf(sim, 'harborview0001'), true, [], item)).forMatterPortData,
  );
  const [firstPort] = far.filter(({ media_flag }) => media_flag === 1);
  expect(firstPort).toMatchObject({ port: 24, media_type: 2, media_type_real: 2, portType: 'portG' });
  await putPortsAll({ ports: [24], mediumType: 'Copper' }, item.serialNumber, -1);
  const near = await getFepPortInfoList(item.ip, item.kestroUserToken, item.deviceType);
  const changed = portObjChangeToArray(near.data ?? []).find(({ port }) => port === 24);
  expect(changed).toMatchObject({ media_flag: 1, media_type_real: 1, portType: 'port' });
});

test('a refused login and a switch that is gone are told apart', async () => {
  const smart = named('Floor 1 switch');
  const managed = named('Core switch');
  // Its power was cut a moment ago.
  smart.awayUntil = 0;
  const read = (ip: string, token: string) => getLoqPortInfoList(ip, token, smart.productClass);
  expect((await read(smart.ip, 'wrong')).code).toBe(401);
  expect((await getFepPortInfoList(managed.ip, 'old session', managed.productClass)).code).toBe(401);
  const item = await record(smart);
  smart.status = 'OFF';
  expect((await read(smart.ip, item.kestroUserToken)).code).toBe(-1001);
  smart.status = 'ON';
  expect((await kestroGetPortCommon('192.168.110.250', 'x', 'devConfig.get', 'lgp')).code).toBe(-1001);
});

test('a managed switch says itself why it refuses', async () => {
  const item = await record(named('Core switch'));
  const add = () => kestroGetPortCommon(item.ip, item.kestroUserToken, 'devConfig.add', 'vlan', { v: 1 });
  expect(await add()).toMatchObject({ code: 7507, msg: I18n.t('switch.vlanExist') });
});

test('the table of MAC addresses names the ports', async () => {
  const item = await record(named('Core switch'));
  const { data = [], total } = await getMacListFep(item.ip, item.kestroUserToken, { index: 1, size: 50 });
  expect(total).toBe(data.length);
  expect(data[0]).toMatchObject({ i: 'Gi1', port: 'Port 1', l: 0 });
});
