import { poll } from '#/core/helpers/poll';
import { perpareCommonData } from '#/model/prepare/perpareCommonData';
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getDevConfigState, getSceneConfig2 } from '#/services/cloud/sceneConfig';
import { callInTenant } from '#/services/cloud/tenants';
import { useSimulator } from '#/testing/simulator';
import type { SceneCloudConfig } from './SceneCloudConfig';
import type { SceneSwitch } from './SceneSwitch';
import type { SceneBusinessItem, SceneDefaultConfig } from './SceneWorkConfig';
import { defaultLineNetItem, defaultWireItem } from './sceneDefaults';
import { pushScene, type SceneToPush } from './scenePush';
import { transNimboConfigToWorkConfig } from './transNimboConfigToWorkConfig';

const sim = useSimulator({ speed: 50 });
const OFFICE = 'maplestreet001';

const deviceOf = (productType: string) => {
  const found = sim.world.devices.find((one) => one.networkId === OFFICE && one.productType === productType);
  if (!found) throw new Error(`no ${productType}`);
  return found;
};

/** The scene as its page would hold it after loading. */
const load = async (network: NetworkRecord): Promise<SceneToPush> => {
  const cloud: SceneCloudConfig = await callInTenant(network, () => getSceneConfig2(network.nimboGroupId));
  const work = transNimboConfigToWorkConfig(network, cloud) as SceneDefaultConfig;
  const office = deviceOf('LOQ');
  const open = [...work.defaultWireItems, ...work.defaultLineNetItems].filter(({ isOpen }) => isOpen);
  const takerOf = (port: number) =>
    work.defaultLineNetItems.find((item) => item.isOpen && item.devSelected[0]?.selectPortList?.includes(port));
  const places = office.ports.map(({ name: alias, vlan }, port) => {
    const taker = takerOf(port);
    return { port, order: port + 1, alias, vlan, portSelectStatus: taker ? taker.keyId + 10 : -1 };
  });
  const one: SceneSwitch = {
    serialNumber: office.serialNumber,
    productClass: office.productClass,
    productType: 'LOQ',
    loqPortsList: [{ slot: '1', status: 'ON', data: [places] }],
  };
  const gateway = cloud.list?.[0];
  const gatewayVlans = (gateway?.vuVlanPorts ?? []) as SceneToPush['gatewayVlans'];
  return {
    wirelessList: work.defaultWireItems,
    lineNetList: work.defaultLineNetItems,
    applicationList: work.defaultApplications,
    gatewaySn: gateway?.sn ?? '',
    switches: [one],
    vuPortSelected: gatewayVlans[0]?.port.map(() => -1) ?? [],
    gatewayVlans,
    networkVlans: cloud.networkVlanDhcpList ?? [],
    vlansBefore: open.map(({ vlan }) => Number(vlan)),
  };
};

const take = (scene: SceneToPush, places: number[], keyId: number) => {
  for (const place of places)
    Object.assign(scene.switches[0]?.loqPortsList?.[0]?.data?.[0]?.[place] ?? {}, { portSelectStatus: keyId });
};

const finished = async (network: NetworkRecord) => {
  const log = await poll(
    () => callInTenant(network, () => getDevConfigState(network.nimboGroupId ?? 0, { page: 0, perPage: 100 })),
    ({ data }) => !!data?.execDevLogs?.length && data.execDevLogs.every(({ status }) => !/QUEUE|RUNNING/.test(status)),
    { every: 50, tries: 200 },
  );
  return [...new Set(log?.data?.execDevLogs?.map(({ status }) => status))];
};

test('a scene is set up, read back, and changed; what is not its own stays', async () => {
  for (const name of ['log', 'debug'] as const) jest.spyOn(console, name).mockImplementation(() => {});
  await signIn();
  const network = networkOf(sim, OFFICE);
  await perpareCommonData(network, true, false);
  const office = deviceOf('LOQ');
  // The customer's own: a port in a VLAN that no scene knows.
  const [, , , , own] = office.ports;
  if (!own) throw new Error('no port');
  const first = await load(network);
  const tills: SceneBusinessItem = {
    ...structuredClone(defaultLineNetItem),
    keyId: 30,
    workName: 'Tills',
    isOpen: true,
    vlan: '35',
    ipRange: { ipaddr: '192.168.35.1', ipNum: '50', netMask: '255.255.255.0', vuMac: '' },
    devSelected: [{ serialNumber: office.serialNumber, selectPortList: [2] }],
  };
  const guests: SceneBusinessItem = {
    ...structuredClone(defaultWireItem),
    keyId: 31,
    workName: 'Terrace',
    isOpen: true,
    vlan: '31',
    wireCfg: { wlanId: 5, ssidName: 'Terrace', ssidPassword: 'Sunshine-26' },
    ipRange: { ipaddr: '192.168.31.1', ipNum: '200', netMask: '255.255.255.0', vuMac: '' },
    canGotoOtherLan: false,
  };
  take(first, [2], 40);
  own.vlan = 500;
  Object.assign(first.switches[0]?.loqPortsList?.[0]?.data?.[0]?.[4] ?? {}, { vlan: 500 });
  const sent = await pushScene(network, 'office', -1, {
    ...first,
    lineNetList: [...first.lineNetList, tills],
    wirelessList: [...first.wirelessList, guests],
  });
  expect(sent).toMatchObject({ success: true });
  expect(await finished(network)).toEqual(['SUCCESS']);

  const second = await load(network);
  const shown = (items: SceneBusinessItem[]) =>
    items
      .filter(({ isOpen }) => isOpen)
      .map(({ workName, vlan, ipRange }) => [workName, vlan, ipRange.ipaddr, ipRange.ipNum]);
  expect(shown(second.lineNetList)).toEqual([['Tills', '35', '192.168.35.1', '50']]);
  expect(shown(second.wirelessList)).toContainEqual(['Terrace', '31', '192.168.31.1', '200']);
  expect(second.wirelessList.filter(({ isOpen }) => isOpen).length).toBe(
    first.wirelessList.filter(({ isOpen }) => isOpen).length + 1,
  );
  expect([office.ports[2]?.vlan, own.vlan]).toEqual([35, 500]);

  // The tills move out: their port is free again.
  take(second, [2], -1);
  await pushScene(network, 'office', -1, { ...second, lineNetList: [] });
  expect(await finished(network)).toEqual(['SUCCESS']);
  const third = await load(network);
  expect(shown(third.lineNetList)).toEqual([]);
  expect([office.ports[2]?.vlan, own.vlan]).toEqual([1, 500]);
}, 60000);
