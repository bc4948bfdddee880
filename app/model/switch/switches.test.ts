import { deviceAt } from '#/model/onSite/deviceAccess';
import { networkOf, signIn } from '#/model/signIn.fixture';
import { _setAggregationPortFromNimbo } from '#/services/switch/cloud/aggregation';
import { restartPort, restartPortFep } from '#/services/switch/cloud/poe';
import { isruningPortAll, triggerSwitch } from '#/services/switch/cloud/ports';
import { addVlanRequest } from '#/services/switch/cloud/vlans';
import { loqToken } from '#/services/switch/loq/loqDigest';
import { loqRebootPoePort } from '#/services/switch/loq/loqPorts';
import { loqAddPortsToVlan, loqAddVlan, loqGetVlanList } from '#/services/switch/loq/loqVlans';
import { kestroGetPortCommon, kestroUpdatePortSpecial } from '#/services/switch/webApi/switchCommand';
import { fepGetVlanList, getMacListFep, loqAddPortsToVlanFep } from '#/services/switch/webApi/switchReads';
import { useSimulator } from '#/testing/simulator';
import type { Device } from '../../../simulator/world';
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

  test('each face means the same socket: traffic, VLAN, power', async () => {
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
  await putPortsAll({ ports: [18], speed: '100M' }, item.serialNumber, 2);
  expect(device.ports.slice(17, 21).map(({ setSpeed }) => setSpeed)).toEqual(['auto', '100', '100', 'auto']);
  const { data, aggregatePortData = [] } = await getFepPortInfoList(item.ip, item.kestroUserToken, item.deviceType);
  const grouped = portObjChangeToArray(data ?? []).filter(({ aggregate_port }) => aggregate_port === 2);
  expect(grouped.map(({ port }) => port)).toEqual([18, 19]);
  expect(aggregatePortData[1]).toMatchObject({ aggregate_port: 2, port: device.ports.length + 1, alias: 'Ag2' });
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

test('the table of MAC addresses names the ports', async () => {
  const item = await record(named('Core switch'));
  const { data = [], total } = await getMacListFep(item.ip, item.kestroUserToken, { index: 1, size: 50 });
  expect(total).toBe(data.length);
  expect(data[0]).toMatchObject({ i: 'Gi1', port: 'Port 1', l: 0 });
});
