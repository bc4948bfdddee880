import { perpareCommonData } from '#/model/prepare/perpareCommonData';
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { useSimulator } from '#/testing/simulator';
import { allSceneList, preselectedIndexFor } from '../sceneTables';
import { comfireDefaultSceneConfig } from './comfireDefaultSceneConfig';
import { confirmLastConfig } from './confirmLastConfig';
import { initNewItem } from './initNewItem';
import type { SceneCloudConfig, SceneVlanDhcpConf } from './SceneCloudConfig';
import type { SceneBusinessItem, SceneDefaultConfig } from './SceneWorkConfig';
import { judgeAbilities } from './sceneAbility';
import { allSceneConfig, defaultWirelessStartId, udfineItemStartId } from './sceneDefaults';
import { transNimboConfigToWorkConfig } from './transNimboConfigToWorkConfig';

const sim = useSimulator();
const OFFICE = 'maplestreet001';

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
});

const prepared = async (lnid: string) => {
  const network = networkOf(sim, lnid);
  await perpareCommonData(network, true, false);
  return network;
};

const copy = () => structuredClone(allSceneConfig);
const open = <T extends { isOpen: boolean }>(items: T[]) => items.filter(({ isOpen }) => isOpen);
const application = (list: { key: string }[], key: string) => list.find((item) => item.key === key);

describe('what a scene begins with', () => {
  test('numbers are unique, and leave room for eight Wi-Fis that were there before', () => {
    const { defaultWireItems, defaultLineNetItems, defaultApplications } = copy();
    const ids = [...defaultWireItems, ...defaultLineNetItems, ...defaultApplications].map(({ keyId }) => keyId);
    expect(new Set(ids).size).toBe(ids.length);
    expect(Math.max(...ids, defaultWirelessStartId + 7)).toBeLessThan(udfineItemStartId);
    expect(Math.min(...defaultLineNetItems.map(({ keyId }) => keyId))).toBeGreaterThan(defaultWirelessStartId + 7);
  });

  test("the cloud's names and addresses, and what the devices can do", async () => {
    const network = await prepared(OFFICE);
    const office = await comfireDefaultSceneConfig(network, copy(), 'office');
    expect(office).toMatchObject({ sceneKey: 'office', canAddSsid: true, canAddLineNet: true });
    expect(office.defaultWireItems[0]).toMatchObject({ workName: 'Main Wi-Fi', ipRange: { ipaddr: '192.168.10.1' } });
    expect(office.defaultLineNetItems.map(({ workName }) => workName)).toEqual(['Office', 'Cameras']);
    // Only the gateway can give out addresses.
    expect(office.canSetDhcpPostion).toBe(false);
    expect(application(office.defaultApplications, 'DhcpSnooping')).toMatchObject({ enable: false });
    expect(allSceneConfig.defaultWireItems[0]?.ipRange.ipaddr).toBe('192.168.1.1');

    const [general, unknown] = [
      await comfireDefaultSceneConfig(network, copy(), 'normal'),
      await comfireDefaultSceneConfig(network, copy(), 'circus'),
    ];
    expect(general.sceneKey).toBe('customize');
    expect(unknown).toEqual(copy());
  });

  test('nothing can be added while no device is online; if the cloud refuses to tell, it can', async () => {
    const network = await prepared(OFFICE);
    const devices = sim.world.devices.filter(({ networkId }) => networkId === OFFICE);
    for (const device of devices) device.status = 'OFF';
    const stranger: NetworkRecord = { ...network, nimboGroupId: 1 };
    expect(await comfireDefaultSceneConfig(stranger, copy(), 'office')).toMatchObject({ canAddSsid: true });
    const away = await comfireDefaultSceneConfig({ ...network }, copy(), 'office');
    expect(away).toMatchObject({ canAddSsid: false, canAddLineNet: false });
    for (const device of devices) device.status = 'ON';
  });

  test.each([
    ['not offered', [{ softwareVersion: 'NA' }], false, false],
    ['offered on any firmware', [{ softwareVersion: 'ALL' }], true, false],
    ['needs an access point', [{ softwareVersion: 'ALL', relateDeviceType: ['KIV'] }], false, false],
    ['needs a switch', [{ softwareVersion: 'ALL', relateDeviceType: ['FEP', 'LOQ'] }], true, false],
    ['needs newer firmware', [{ softwareVersion: '40' }], true, true],
    ['has new enough firmware', [{ softwareVersion: '30' }], true, false],
  ])('a business that is %s', (_, entries, enable, needUpdate) => {
    const online = [
      { serialNumber: 'A', productType: 'VUX', productClass: 'VU32', devMode: 'ROUTER', onlineStatus: 'ON' },
      { serialNumber: 'B', productType: 'LOQ', productClass: 'LQ10-P', devMode: 'SWITCH', onlineStatus: 'ON' },
    ].map((device) => ({ ...device, softwareVersion: 'VU_3.0(1)B31P2, Release(06183102)' }));
    const role = { deviceRole: 'GATEWAY', productType: 'VUX' };
    const abilities = entries.map((entry) => ({ ...role, businessType: 'iptv', ...entry }));
    expect(judgeAbilities([role], { VUX_GATEWAY: abilities }, online)).toEqual([
      { businessType: 'iptv', enable, needUpdate },
    ]);
  });

  test('a new item takes a number that no other item has, nor its VLAN or name', () => {
    const item = (change: object) => ({ ...structuredClone(allSceneConfig.defaultLineNetItems[0]), ...change });
    const otherBusinesses = [
      item({ keyId: 20 }),
      item({ vlan: '21' }),
      item({ workName: 'Room 22' }),
    ] as SceneBusinessItem[];
    expect(initNewItem('wireless', [], otherBusinesses)).toMatchObject({
      key: 'user_define_wireless23',
      vlan: '23',
      isOpen: true,
      ipRange: { ipaddr: '192.168.23.1' },
    });
  });
});

test('the scene that a network was made for is preselected', () => {
  const offered = ['HOTEL', 'COMMON', '', undefined].map(
    (sceneType) => allSceneList[preselectedIndexFor(sceneType)]?.key,
  );
  expect(offered).toEqual(['hotel', 'office', 'office', 'office']);
});

describe("a network's present configuration", () => {
  const vlan = (vlanId: number, desc: string, change: Partial<SceneVlanDhcpConf> = {}): SceneVlanDhcpConf => ({
    vlanId,
    desc,
    dhcpPoolEnable: true,
    gwSviIpAddr: `192.168.${vlanId}.1`,
    gwSviMask: '255.255.255.0',
    gwDhcpIpStart: `192.168.${vlanId}.2`,
    gwDhcpIpEnd: `192.168.${vlanId}.101`,
    gwDhcpPoolSn: 'GW1',
    swPortList: [{ sn: 'SW1', list: [4] }],
    vuVlanPortList: [{ port: ['0', '-1'] }],
    ...change,
  });
  const network: NetworkRecord = {
    lnid: 'test',
    gwLayerDevices: [
      { serialNumber: 'GW1', productType: 'VUX', productClass: 'VU32', devMode: 'ROUTER', onlineStatus: 'ON' },
    ],
  };
  const gateway = {
    sn: 'GW1',
    vuVlanPorts: [{}],
    nimboApSsidReqs: [
      { wlanId: 1, ssidName: 'Staff', password: 'Staff-2026', vlanId: 1 },
      { wlanId: 3, ssidName: 'Tills', vlanId: 30, tmngt: { tmngtName: 'Day', tmmode: 'def', ssidTmngInfo: {} } },
      { wlanId: 4, ssidName: 'Without a VLAN' },
    ],
    vlanAclConf: { rejectWanVlanIds: [30], rejectLanVlanIds: [] },
    gwFlowIpPolicyReq: [
      {
        isEnable: true,
        ipStart: '192.168.30.2',
        ipEnd: '192.168.30.101',
        mode: 'share',
        comment: 'Tills',
        maxAllDownRate: 50000,
        maxAllUpRate: 0,
        minAllDownRate: 0,
        minAllUpRate: 0,
        intf: 'br-allwan',
      },
    ],
    gwAuthFlowPolicyReq: [{ enable: true, upwidth: 200500, downwidth: 0 }],
    kivSingleLanVlan: [{ applySn: 'AP1', vlanId: 244, portId: '1', transmode: 'bridge' }],
  };
  const iptv = vlan(244, 'IPTV', {
    dhcpPoolEnable: false,
    gwSviMask: '255.255.255.252',
    gwDhcpIpStart: '',
    gwDhcpIpEnd: '',
  });
  const cloud: SceneCloudConfig = {
    code: 0,
    sceneType: 'SMB',
    list: [gateway, { sn: 'SW1', swEnableLgpReq: true, swEnalbeDhcpSnoopingReq: false }],
    networkVlanDhcpList: [
      vlan(233, 'LAN', { gwSviIpAddr: '192.168.10.1' }),
      vlan(30, 'Tills'),
      vlan(60, 'Cameras'),
      vlan(61, ''),
      vlan(62, 'Nobody', { swPortList: [], vuVlanPortList: [] }),
      vlan(63, 'No pool', { dhcpPoolEnable: false }),
      iptv,
    ],
  };

  const read = (change: Partial<SceneCloudConfig> = {}) =>
    transNimboConfigToWorkConfig(network, { ...cloud, ...change }) as SceneDefaultConfig;

  test('Wi-Fis with their own and new items, limits, times and reach', () => {
    const { defaultWireItems, sceneKey } = read();
    expect(sceneKey).toBe('office');
    const [main, guests, tills, unnumbered] = defaultWireItems;
    expect(main).toMatchObject({ workName: 'Main Wi-Fi', isOpen: true, vlan: '1', canGotoExtNet: true });
    expect(main).toMatchObject({ ipRange: { ipaddr: '192.168.10.1', ipNum: '100' }, tmngt: { tmmode: 'all' } });
    expect(guests?.isOpen).toBe(false);
    expect(tills).toMatchObject({ workName: 'Tills', vlan: '30', canGotoExtNet: false, canGotoOtherLan: true });
    expect(tills?.wireCfg).toEqual({ wlanId: 3, ssidName: 'Tills', ssidPassword: '' });
    // Rates that the cloud lacks keep their default.
    expect(tills?.flowCfg).toMatchObject({ enable: true, isLimit: true, downRate: '50', upRate: '100' });
    expect(unnumbered).toMatchObject({ workName: 'Without a VLAN', isOpen: true, vlan: '1' });
    // The VLAN still has the name of a Wi-Fi that has moved away.
    const networkVlanDhcpList = [vlan(30, 'Staff')];
    expect(read({ networkVlanDhcpList }).defaultWireItems[2]).toMatchObject({ workName: 'Tills', vlan: '30' });
  });

  test('wired networks: VLANs that have a pool and ports, but no Wi-Fi', () => {
    const { defaultLineNetItems } = read();
    expect(open(defaultLineNetItems).map(({ workName, vlan, keyId }) => [workName, vlan, keyId])).toEqual([
      // A network of the scene, which had another VLAN there.
      ['Cameras', '60', 11],
      ['Cables, VLAN 61', '61', 22],
    ]);
    expect(defaultLineNetItems[0]?.devSelected).toEqual([{ serialNumber: 'SW1', selectPortList: [4] }]);
    // The scene's "Office" is missing, because its VLAN 60 is taken.
    expect(defaultLineNetItems).toHaveLength(2);

    const alone = read({ list: [gateway] });
    expect(alone.defaultLineNetItems[0]?.devSelected).toEqual([{ serialNumber: 'GW1', vuPorts: [0, 1] }]);
  });

  test('applications', () => {
    const { defaultApplications } = read();
    expect(open(defaultApplications).map(({ key }) => key)).toEqual(['iptv', 'LoopSwitch', 'SsidTimeMng', 'flowCtrl']);
    expect(application(defaultApplications, 'iptv')).toMatchObject({
      kivSelected: ['AP1'],
      // It has no pool, and must keep its address when it is sent again.
      ipRange: { ipaddr: '192.168.244.1', ipNum: '2', netMask: '255.255.255.252' },
    });
    expect(application(defaultApplications, 'flowCtrl')).toMatchObject({
      flowCfg: { totalUp: '200', totalDown: '1000' },
    });

    const atSwitch = read({ list: [{ ...gateway, kivSingleLanVlan: [] }, { sn: 'SW1' }] });
    expect(application(atSwitch.defaultApplications, 'iptv')).toMatchObject({
      isOpen: true,
      devSelected: [{ serialNumber: 'SW1', selectPortList: [4] }],
    });
  });

  test.each<[string, Partial<SceneCloudConfig>]>([
    ['the Wi-Fis', { list: [{ ...gateway, nimboApSsidReqs: undefined }] }],
    ['the VLANs', { networkVlanDhcpList: undefined }],
    ['a password', { list: [{ ...gateway, nimboApSsidReqs: [{ wlanId: 1, ssidName: 'Staff', isOpen: false }] }] }],
  ])('is unknown when the cloud leaves out %s', (_, change) => {
    expect(read(change)).toBeUndefined();
  });

  test('is read from the cloud, and its scene is kept on the record', async () => {
    const office = await prepared(OFFICE);
    const config = await confirmLastConfig(office);
    expect(config).toMatchObject({ scene: 'office', sceneKey: 'office', sceneConfigCount: 0 });
    expect('wirelessList' in config && open(config.wirelessList).map(({ wireCfg }) => wireCfg.ssidName)).toEqual([
      'MapleStreet',
      'MapleStreet-Visitors',
    ]);
    expect(office.networkScene).toBe('office');
    expect(allSceneList.map(({ key }) => key)).toContain(office.networkScene);

    expect(await confirmLastConfig(await prepared('quarrylink0001'))).toEqual({ staRange: [] });
  });
});
