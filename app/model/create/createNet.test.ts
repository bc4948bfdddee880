import { values } from 'idb-keyval';
import { Errorcode } from '#/core/constants/Errorcode';
import { Urls } from '#/core/constants/Urls';
import { kvStorage } from '#/core/storage/kvStorage';
import { I18n } from '#/core/text/I18n';
import { addOnSite } from '#/model/conflict/addOnSite';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { type Fault, type SentRequest, useFaultyLine, withShortTimeouts } from '#/model/faultyLine.fixture';
import { signIn } from '#/model/signIn.fixture';
import { createLnid } from '#/model/store/names';
import { networkStore } from '#/model/store/networkStore';
import { isOwnedBy } from '#/model/store/ownership';
import { syncNetworks } from '#/model/sync/syncNetworks';
import { useSimulator } from '#/testing/simulator';
import { devicesAt, joinWifi } from '../../../simulator/air';
import type { Device, Lan, ReceivedWifi } from '../../../simulator/world';
import { checkNewNetwork } from './checkNewNetwork';
import { checkProjectConfigValid } from './checkProjectConfigValid';
import { createNewNetwork } from './createNewNetwork';
import { createNewNetworkProject, syncNewNetworkToNimbo } from './newProject';
import { findIntfConflicts } from './newRouter';
import { perpareCreateNetData } from './perpareCreateNetData';
import { phoneZone } from './phoneZone';
import { readCountries } from './readCountries';
import { isWifiSet, setFirstWifi } from './setFirstWifi';
import { reasonOfStep, SET_UP_MEANWHILE } from './steps';
import type { DiscoveryResult, NetworkConfigRequest, NewDevices, OldKovNetwork } from './types';
import { storeUnfinishedProject } from './unfinishedProjects';

const sim = useSimulator({ speed: 20 });
const line = useFaultyLine(sim, '/lan');
const PASSWORD = 'Harbour-2026';
const chosenPlace = { scene: 'SMB', alias: '' };

beforeAll(() => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
});

type Road = {
  ssid: string;
  lanId: string;
  wan?: NetworkConfigRequest['wanConfigMap'];
  old?: OldKovNetwork;
  /** Changes the devices before the creation. */
  before?: (devices: Device[]) => void;
};

const roads: Record<string, Road> = {
  'a gateway with access points': {
    ssid: '@Tolvar-m7F3A',
    lanId: 'new',
    wan: { WAN0: { proto: 'static', ip: '10.1.2.3', mask: '255.255.255.0', gateway: '10.1.2.1', dns: '9.9.9.9' } },
  },
  'access points alone': { ssid: '@Tolvar-s5C21', lanId: 'new-ap' },
  'a command-line router': {
    ssid: '@Tolvar-m4D7E',
    lanId: 'new-kov',
    wan: { WAN0: { proto: 'pppoe', user: 'site@isp', password: `it's "1"` } },
  },
  "a router's present network": {
    ssid: '@Tolvar-m4D7E',
    lanId: 'new-kov',
    old: { networkId: 'oldclinic00001', networkName: 'Old clinic', webPassword: 'Clinic-2026' },
    before: ([router]) =>
      Object.assign(router as Device, {
        networkId: 'oldclinic00001',
        networkName: 'Old clinic',
        password: 'Clinic-2026',
      }),
  },
};

const lanCalled = (id: string) => sim.world.lans.find((lan) => lan.id === id) as Lan;
const boxes = new Map<string, object[]>();

/** Puts the devices back into their boxes, the phone beside them. */
const unpack = async ({ lanId, ssid, before }: Road) => {
  const lan = lanCalled(lanId);
  const lanAndDevices = [lan, ...devicesAt(sim.world, lanId)];
  const originals = boxes.get(lanId) ?? structuredClone(lanAndDevices);
  boxes.set(lanId, originals);
  lanAndDevices.forEach((lanOrDevice, i) => void Object.assign(lanOrDevice, structuredClone(originals[i])));
  before?.(devicesAt(sim.world, lanId));
  sim.world.newPhone.ssid = ssid;
  for (const phone of sim.world.phones.values()) joinWifi(sim.world, phone, ssid);
  await networkStore.clearNetworks();
  await kvStorage.save('begunNetworks', undefined);
};

const discover = ({ ssid, old }: Road) => perpareCreateNetData(Urls.kestro, 'pelvo', 'pelvo', ssid, !!old, old);

/** Creates a network from a discovery, as the wizard does. */
const create = async ({ wan = {} }: Road, { network, kestroSid }: NewDevices) => {
  const [mainDevice] = network.masterList as [DeviceRecord];
  const { networkToJoin, wan: current } = network;
  const {
    networkId = createLnid(mainDevice.serialNumber),
    networkName = 'Harbour',
    networkMgrPwd = PASSWORD,
    timeStamp = 1700000000,
    placeDue,
  } = networkToJoin ?? { placeDue: chosenPlace };
  const result = await createNewNetwork(Urls.kestro, network, mainDevice, networkId, timeStamp, kestroSid, {
    networkName,
    networkMgrPwd,
    wanConfigMap: wan,
    wanRouteList: current?.wanRouteList,
    currentRoute: Object.keys(wan).length || 1,
    isNeedConfigNet: !!Object.keys(wan).length,
    placeDue,
  });
  const project = { networkId, networkName, networkMgrPwd, mainDevice, networkData: network, kestroSid, timeStamp };
  if (result.code === 0) await createNewNetworkProject(project);
  return result;
};

const isNew = (result: DiscoveryResult): result is NewDevices =>
  !result.error && !result.isPykDevice && result.isNewNetwork;

const moduleOf = ({ route, data }: SentRequest) => {
  const { module } = (data.params ?? {}) as { module?: string };
  return module ?? /[?&]a=(\w+)/.exec(route)?.[1] ?? '';
};
/** Not the router's clock and cloud management, which may be set again without harm. */
const isWrite = ({ route, data }: SentRequest) =>
  `${data.method}`.endsWith('.set') || (route.includes('devConfig') && !/a=(login|setTime|cliConfig)/.test(route));

describe.each(Object.entries(roads))('%s', (_, road) => {
  const devices = () => devicesAt(sim.world, road.lanId);
  const lnid = () => networkStore.queryNetwork()[0]?.lnid;

  const expectNetwork = () => {
    const records = networkStore.queryNetwork();
    expect(records).toHaveLength(1);
    const { old } = road;
    const [record] = records;
    const password = old?.webPassword ?? PASSWORD;
    expect(record).toMatchObject({
      networkName: old?.networkName ?? 'Harbour',
      kestroPassword: password,
      syncNimboStatus: 'NOSYNC',
    });
    if (old) expect(record?.lnid).toBe(old.networkId);
    // An existing network keeps its kind of place.
    expect(record?.placeDue).toEqual(old ? undefined : chosenPlace);
    for (const device of devices()) expect(device).toMatchObject({ networkId: record?.lnid, password });
  };

  test('becomes a network', async () => {
    await unpack(road);
    const foundResult = await discover(road);
    if (!isNew(foundResult)) throw new Error(JSON.stringify(foundResult));
    expect(foundResult).toMatchObject({ resultCount: devices().length, conflictCount: 0 });
    expect(foundResult.deviceList.filter(({ isDirect }) => isDirect)).toHaveLength(1);
    expect(await create(road, foundResult)).toMatchObject({ code: 0 });
    expectNetwork();
    const scenes = await kvStorage.readData<{ lnid: string }[]>('sceneSelectedList').catch(() => []);
    expect(scenes.some((scene) => scene.lnid === lnid())).toBe(!road.old);
    // Another discovery finds the network.
    expect(await discover({ ...road, old: undefined })).toMatchObject({
      isNewNetwork: false,
      network: { lnid: lnid() },
    });
  });

  test('can be continued wherever it breaks off, and nothing is written twice', async () => {
    await unpack(road);
    const first = (await discover(road)) as NewDevices;
    line.mend();
    await create(road, first);
    const writes = line.requests.filter(isWrite).map(({ count }) => count);
    expect(writes.length).toBeGreaterThan(3);
    for (const [fault, index] of writes.flatMap((position) => [
      ['cut', position] as const,
      ['lost', position] as const,
    ])) {
      await unpack(road);
      const newDevices = (await discover(road)) as NewDevices;
      const done: string[] = [];
      const note = (request: SentRequest, given?: Fault) => {
        // The password is sent each time: other devices may have been added.
        if (given !== 'cut' && isWrite(request) && moduleOf(request) !== 'kestro_password')
          done.push(moduleOf(request));
        return given;
      };
      line.mend();
      line.fault = (request) =>
        note(request, request.count === index ? fault : request.count > index ? 'cut' : undefined);
      await withShortTimeouts(() => create(road, newDevices));
      const { mainSn } = lanCalled(road.lanId);
      const isConfigured = devices().some(
        ({ serialNumber, networkId }) => serialNumber === mainSn && networkId !== '0',
      );
      if (isConfigured) expect([fault, index, networkStore.queryNetwork()]).toMatchObject([fault, index, [{}]]);
      // The application is opened anew.
      line.fault = (request) => note(request);
      const secondResult = await discover(road);
      if (isNew(secondResult))
        expect([fault, index, await create(road, secondResult)]).toMatchObject([fault, index, { code: 0 }]);
      expectNetwork();
      expect([fault, index, done.sort()]).toEqual([fault, index, [...new Set(done)].sort()]);
    }
    line.mend();
  }, 180000);
});

describe('on the way', () => {
  const road = roads['a gateway with access points'] as Road;
  const devices = () => devicesAt(sim.world, road.lanId);
  const main = () => devices()[0] as Device;

  beforeEach(async () => {
    line.mend();
    await unpack(road);
  });

  test('a line whose address lies in the range of the router is found', async () => {
    const around = roads['a command-line router'] as Road;
    await unpack(around);
    const { network } = (await discover(around)) as NewDevices;
    const { routeDevice = {} as DeviceRecord } = network;
    const router = devicesAt(sim.world, around.lanId)[0] as Device;
    Object.assign(router.documents.interfaces.wan[0], { ip: '192.168.112.9' });
    router.sessions.clear();
    const dhcp = { isNeedCheckDhcp: true };
    expect(await findIntfConflicts(routeDevice, dhcp)).toMatchObject([
      { conflictIntf: 'Gi0/0', newIp: '192.168.113.1' },
    ]);
    expect(await findIntfConflicts(routeDevice, {})).toEqual([]);
  });

  test('after a long wait or a failure, the creation continues without a new discovery', async () => {
    const newDevices = (await discover(road)) as NewDevices;
    main().sessions.clear();
    line.fault = (request) => (moduleOf(request) === 'network_group' && isWrite(request) ? 'cut' : undefined);
    const { pzxa_setNetworkGroupTimeout } = Errorcode;
    expect(await create(road, newDevices)).toMatchObject({ code: 1001, msg: pzxa_setNetworkGroupTimeout.code });
    expect(networkStore.queryNetwork()).toEqual([]);
    line.mend();
    expect(await create(road, newDevices)).toMatchObject({ code: 0 });
    const { lnid } = networkStore.queryNetwork()[0] ?? {};
    expect(checkProjectConfigValid('Harbour', PASSWORD, 'home').isValid).toBe(false);
    expect(checkProjectConfigValid('Harbour', PASSWORD, 'home', '', lnid).isValid).toBe(true);
    const writes = ['kestro_password', 'network_group', 'timezone', 'networkId'];
    expect(line.requests.filter(isWrite).map(moduleOf)).toEqual(writes);
  });

  test.each(['network_group', 'networkId'])('if the device refuses %s, the user reads its reason', async (module) => {
    const newDevices = (await discover(road)) as NewDevices;
    const refuseWith = (msg?: string) => {
      line.fault = (request) => (moduleOf(request) === module && isWrite(request) ? { code: 7, msg } : undefined);
      return create(road, newDevices);
    };
    expect(await refuseWith('Not by this user')).toMatchObject({ code: 7, msg: 'Not by this user' });
    expect(await refuseWith()).toMatchObject({ code: 7, msg: I18n.t('utils.deviceRefused') });
  });

  test('if the phone joins another Wi-Fi, devices there stay unchanged, and the creation continues once it is back', async () => {
    const otherDevices = devicesAt(sim.world, 'new-ap');
    const theirs = { networkId: 'quay0000000001', networkName: 'Quay', password: PASSWORD };
    for (const device of otherDevices) Object.assign(device, theirs);
    const join = (ssid: string) => {
      for (const phone of sim.world.phones.values()) joinWifi(sim.world, phone, ssid);
    };
    const newDevices = (await discover(road)) as NewDevices;
    // The gateway restarts for its line.
    line.fault = (request) =>
      moduleOf(request) === 'network' && isWrite(request) ? async () => join('@Tolvar-s5C21') : undefined;
    expect((await withShortTimeouts(() => create(road, newDevices))).code).not.toBe(0);
    expect(otherDevices).toMatchObject(otherDevices.map(() => theirs));
    line.mend();
    join(road.ssid);
    expect(await create(road, newDevices)).toMatchObject({ code: 0 });
  });

  test.each(['main device', 'gateway'])('after a change of the %s, a new discovery is needed', async (which) => {
    const [gateway, , firstDevice, second] = devices() as [Device, Device, Device, Device];
    const lead = ({ serialNumber: mainSn }: Device) => void Object.assign(lanCalled(road.lanId), { mainSn });
    gateway.ip = '192.168.110.9';
    lead(firstDevice);
    const newDevices = (await discover(road)) as NewDevices;
    for (const device of devices()) device.sessions.clear();
    if (which === 'main device') lead(second);
    else Object.assign(gateway, { serialNumber: `${gateway.serialNumber}9` });
    const refusal = { code: SET_UP_MEANWHILE, msg: I18n.t('createNet2.otherDevice') };
    expect(await create(road, newDevices)).toMatchObject(refusal);
    expect(await create(road, (await discover(road)) as NewDevices)).toMatchObject({ code: 0 });
  });

  test('a network whose creation stopped just before its record was stored keeps the kind of place that was chosen', async () => {
    await create(road, (await discover(road)) as NewDevices);
    const [{ lnid: networkId, mainDeviceSn } = { lnid: '' }] = networkStore.queryNetwork();
    await networkStore.clearNetworks();
    const begun = { networkId, networkName: 'Harbour', networkMgrPwd: PASSWORD, isFixed: false, placeDue: chosenPlace };
    await storeUnfinishedProject({ ...begun, mainDeviceSn: `${mainDeviceSn}`, foundOn: road.ssid });
    expect(await discover(road)).toMatchObject({ isNewNetwork: false, network: { placeDue: chosenPlace } });
  });

  test('if the connection breaks at the time zone, the user reads a proper message', async () => {
    const newDevices = (await discover(road)) as NewDevices;
    line.fault = (request) => (moduleOf(request) === 'timezone' ? 'cut' : undefined);
    const { code, msg } = await withShortTimeouts(() => create(road, newDevices));
    expect([code, reasonOfStep(msg)]).toEqual([1001, Errorcode.pzxa_setNetworkTimeout.showmsg]);
  });

  test('without Internet, the network stays on the phone until the next synchronisation', async () => {
    await create(road, (await discover(road)) as NewDevices);
    const [record] = networkStore.queryNetwork();
    const { lnid = '' } = record ?? {};
    expect(await syncNewNetworkToNimbo(lnid, [])).toEqual({
      syncStatus: false,
      addDeviceStatus: false,
      msg: 'no login',
    });
    await signIn();
    await syncNetworks();
    expect(record).toMatchObject({
      syncNimboStatus: 'SYNCOK',
      networkName: 'Harbour',
      nimboGroupId: expect.any(Number),
    });
    expect(sim.world.networks.find((network) => network.lnid === lnid)).toMatchObject({ name: 'Harbour' });
    const masters = record?.masterList ?? [];
    expect(await syncNewNetworkToNimbo(lnid, masters, true)).toMatchObject({ syncStatus: true, addDeviceStatus: true });
    expect(await checkNewNetwork(lnid, road.ssid)).toMatchObject({ isConnectNetwork: true, isOnline: true });
    expect(await checkNewNetwork('another', road.ssid)).toMatchObject({ isConnectNetwork: false });
  });

  test('the phone joins the renamed Wi-Fi, even if the answer is lost with the old one', async () => {
    await create(road, (await discover(road)) as NewDevices);
    const [record] = networkStore.queryNetwork();
    if (!record) throw new Error('no record');
    const noted: boolean[] = [];
    line.fault = async (request) => {
      if (moduleOf(request) !== 'wireless' || !isWrite(request)) return undefined;
      // The application may be closed now.
      const texts = await values<string>();
      noted.push(texts.some((text) => text.includes('"mainSsid":"Harbour 港"')));
      return 'lost';
    };
    const newWifi = { ssidName: 'Harbour 港', password: 'welcome 2027', country: 'DE' };
    main().sessions.clear();
    expect(await withShortTimeouts(() => setFirstWifi(record, newWifi))).toEqual({ state: 'done', msg: '' });
    expect(noted).toEqual([true]);
    expect([...sim.world.phones.values()][0]?.ssid).toBe('Harbour 港');
    expect(record).toMatchObject({ mainSsid: 'Harbour 港', ssidPassword: 'welcome 2027', networkName: 'Harbour' });
    expect(lanCalled(road.lanId).documents.wireless.radioList[0].country).toBe('DE');
    line.mend();
    expect(await readCountries(record, false, true)).toMatchObject({ usual: { shortName: 'DE' } });
    // With the same name, the phone has to join again, too.
    expect(await setFirstWifi(record, { ...newWifi, password: 'welcome 2028' })).toEqual({ state: 'done', msg: '' });
    expect([...sim.world.phones.values()][0]?.known['Harbour 港']).toBe('welcome 2028');
    expect(await setFirstWifi(record, { ssidName: 'Harbour', password: 'short' })).toMatchObject({ state: 'refused' });
    expect(record).toMatchObject({ mainSsid: 'Harbour 港', ssidPassword: 'welcome 2028' });
    for (const phone of sim.world.phones.values()) phone.documents.wifiUser = 'refuses';
    const open = { ssidName: 'Harbour', password: '' };
    expect(await setFirstWifi(record, open)).toMatchObject({ state: 'notJoined' });
    for (const phone of sim.world.phones.values()) {
      phone.documents.wifiUser = 'agrees';
      joinWifi(sim.world, phone, 'Harbour');
    }
    expect(await isWifiSet(record, open)).toBe(true);
  }, 20000);

  test('if the new Wi-Fi has the name of the old one, the user reads that the phone may be on the old router', async () => {
    await create(road, (await discover(road)) as NewDevices);
    const [record] = networkStore.queryNetwork();
    if (!record) throw new Error('no record');
    const { strangers } = sim.world;
    const old = { ssid: 'Harbour', password: 'welcome 2027', level: -20, lanId: '', deviceSn: '' };
    sim.world.strangers = [{ ...(strangers[0] as ReceivedWifi), ...old }];
    const set = () => withShortTimeouts(() => setFirstWifi(record, { ssidName: 'Harbour', password: 'welcome 2027' }));
    const msg = expect.stringContaining(I18n.t('createNet2.sameName', { name: 'Harbour' }));
    expect([await set(), await set()]).toEqual([
      { state: 'refused', msg },
      { state: 'refused', msg },
    ]);
    sim.world.strangers = strangers;
  });

  test('without an answer, the record has the Wi-Fi that the devices have, even if the phone does not join it', async () => {
    await create(road, (await discover(road)) as NewDevices);
    const [record] = networkStore.queryNetwork();
    if (!record) throw new Error('no record');
    const newWifi = { ssidName: 'Harbour', password: 'welcome 2027' };
    const setWith = async (fault: Fault, stop = false) => {
      line.fault = (request) => (moduleOf(request) === 'wireless' && isWrite(request) ? fault : undefined);
      return withShortTimeouts(() => setFirstWifi(record, newWifi, false, { stop }));
    };
    expect(await setWith('cut', true)).toMatchObject({ state: 'refused' });
    expect(record.mainSsid).toBe(road.ssid);
    for (const phone of sim.world.phones.values()) phone.documents.wifiUser = 'refuses';
    expect(await setWith('lost')).toMatchObject({ state: 'notJoined' });
    expect(record).toMatchObject({ mainSsid: 'Harbour', ssidPassword: 'welcome 2027' });
    for (const phone of sim.world.phones.values()) phone.documents.wifiUser = 'agrees';
  });

  test.each([
    ['made', '', { isNewNetwork: false }, { isNewNetwork: false }],
    [
      'begun',
      'network_group',
      { network: { networkToJoin: undefined } },
      { network: { networkToJoin: { networkName: 'Harbour' } } },
    ],
  ])('nobody gets the password of a network that another user has %s on this phone', async (_, cut, others, own) => {
    await signIn();
    const newDevices = (await discover(road)) as NewDevices;
    line.fault = (request) => (moduleOf(request) === cut && isWrite(request) ? 'cut' : undefined);
    await create(road, newDevices);
    line.mend();
    await signIn('colleague@example.com');
    await networkStore.showTo(isOwnedBy('colleague@example.com'));
    expect(await discover(road)).toMatchObject({ error: 'kestroPasswordError' });
    expect(main().failedLogins).toBe(1);
    expect(await perpareCreateNetData(Urls.kestro, PASSWORD, 'pelvo', road.ssid)).toMatchObject(others);
    await signIn();
    await networkStore.showTo(isOwnedBy('installer@example.com'));
    expect(await perpareCreateNetData(Urls.kestro, PASSWORD, 'pelvo', road.ssid)).toMatchObject(own);
  });

  test('a password that another user has changed is tried only once, however often the user tries', async () => {
    const late = (await discover(road)) as NewDevices;
    await create(road, (await discover(road)) as NewDevices);
    for (const _ of [1, 2]) expect(await create(road, late)).toMatchObject({ code: SET_UP_MEANWHILE });
    expect(main().failedLogins).toBe(1);
    const [{ lnid } = { lnid: '' }] = networkStore.queryNetwork();
    main().password = 'Colleague-2026';
    main().sessions.clear();
    for (const _ of [1, 2]) expect(await checkNewNetwork(lnid, road.ssid)).toMatchObject({ isRefused: true });
    expect(main().failedLogins).toBe(2);
  });

  test('devices that another user has made a network meanwhile stay in it, even if both use the same password', async () => {
    const newDevices = (await discover(road)) as NewDevices;
    line.fault = (request) => (moduleOf(request) === 'network_group' && isWrite(request) ? 'cut' : undefined);
    await create(road, newDevices);
    line.mend();
    for (const device of devices()) Object.assign(device, { networkId: 'colleagues001', networkName: 'Pier' });
    expect(await create(road, newDevices)).toMatchObject({ code: SET_UP_MEANWHILE });
    expect(devices().map(({ networkId }) => networkId)).toEqual(devices().map(() => 'colleagues001'));
  });

  test('reset devices join the network of a broken-off creation only if it never got its devices', async () => {
    let isLost = false;
    line.fault = (request) => {
      if (isLost) return 'cut';
      isLost = moduleOf(request) === 'networkId' && isWrite(request);
      return isLost ? 'lost' : undefined;
    };
    const newDevices = (await discover(road)) as NewDevices;
    await withShortTimeouts(() => create(road, newDevices));
    line.mend();
    const [record] = networkStore.queryNetwork();
    expect(record).toMatchObject({ networkName: 'Harbour' });
    for (const device of devices()) Object.assign(device, { networkId: '0', networkName: '', password: 'pelvo' });
    expect(await discover(road)).toMatchObject({
      network: { networkToJoin: { networkName: 'Harbour', enteredLines: road.wan }, hasSetLines: true },
    });
    await networkStore.updateNetwork({ lnid: `${record?.lnid}`, totalCount: 4 });
    expect(await discover(road)).toMatchObject({ isNewNetwork: true, network: { networkToJoin: undefined } });
  });

  test("after a failure, the user decides again whether new devices join a router's existing network", async () => {
    const joining = roads["a router's present network"] as Road;
    await unpack(joining);
    const newDevices = (await discover(joining)) as NewDevices;
    line.fault = (request) => (moduleOf(request) === 'network_group' && isWrite(request) ? 'cut' : undefined);
    await create(joining, newDevices);
    line.mend();
    const alone = { ...joining, old: undefined };
    expect(await discover(alone)).toMatchObject({ network: { networkToJoin: undefined }, conflictCount: 1 });
    const [router] = devicesAt(sim.world, joining.lanId) as [Device];
    router.lanId = 'elsewhere';
    expect(await discover(joining)).toMatchObject({ network: { networkToJoin: undefined }, conflictCount: 0 });
    router.lanId = joining.lanId;
  });

  test.each([
    ['a gateway with access points', 'network', {}],
    ['a gateway with access points', 'network', { WAN1: { proto: 'dhcp' } }],
    ['a command-line router', 'setInterface', {}],
  ])('a device that restarts for its lines gets a new session: %s, %s, %o', async (name, setting, more) => {
    const usual = roads[name] as Road;
    const around = { ...usual, wan: { ...usual.wan, ...more } };
    await unpack(around);
    const newDevices = (await discover(around)) as NewDevices;
    const [egress] = devicesAt(sim.world, around.lanId) as [Device];
    line.fault = (request) =>
      moduleOf(request) === setting && isWrite(request) ? async () => egress.sessions.clear() : undefined;
    expect(await create(around, newDevices)).toMatchObject({ code: 0 });
  });

  test('if it is unknown whether the devices have the new password, the next attempt finds out', async () => {
    const newDevices = (await discover(road)) as NewDevices;
    let isLost = false;
    line.fault = (request) => {
      if (isLost) return 'cut';
      isLost = moduleOf(request) === 'kestro_password';
      return isLost ? 'lost' : undefined;
    };
    expect(await withShortTimeouts(() => create(road, newDevices))).not.toMatchObject({ code: 0 });
    line.mend();
    expect(await create(road, newDevices)).toMatchObject({ code: 0 });
  });

  test('devices that do not tell their time zone during the discovery get the right one all the same', async () => {
    line.fault = (request) => (moduleOf(request) === 'timezone' ? 'cut' : undefined);
    const newDevices = (await discover(road)) as NewDevices;
    line.mend();
    expect(await create(road, newDevices)).toMatchObject({ code: 0 });
    const { timezone, zonename } = phoneZone();
    expect(lanCalled(road.lanId).documents.timezone).toMatchObject({ timezone, zonename });
    expect(networkStore.queryNetwork()).toMatchObject([{ timezone }]);
  });

  test('a router that has joined gets the name that the user has chosen since', async () => {
    const around = roads['a command-line router'] as Road;
    await unpack(around);
    line.fault = (request) => (moduleOf(request) === 'timezone' && isWrite(request) ? 'cut' : undefined);
    await create(around, (await discover(around)) as NewDevices);
    line.mend();
    const newDevices = (await discover(around)) as NewDevices;
    Object.assign(newDevices.network.networkToJoin ?? {}, { networkName: 'Pier' });
    expect(await create(around, newDevices)).toMatchObject({ code: 0 });
    expect(devicesAt(sim.world, around.lanId).map(({ networkName }) => networkName)).toEqual(['Pier', 'Pier', 'Pier']);
  });

  test('a router that has taken a password without an answer gets the one that the user has chosen since', async () => {
    const around = roads['a command-line router'] as Road;
    await unpack(around);
    const newDevices = (await discover(around)) as NewDevices;
    const networkToJoin = { networkId: 'pier0000001', networkName: 'Pier', networkMgrPwd: PASSWORD, isFixed: false };
    newDevices.network.networkToJoin = networkToJoin;
    let isLost = false;
    line.fault = (request) => {
      if (isLost) return 'cut';
      isLost = moduleOf(request) === 'changPassword';
      return isLost ? 'lost' : undefined;
    };
    expect(await withShortTimeouts(() => create(around, newDevices))).toMatchObject({ isUnanswered: true });
    line.mend();
    newDevices.network.networkToJoin = { ...networkToJoin, networkMgrPwd: 'Pier-2027' };
    expect(await create(around, newDevices)).toMatchObject({ code: 0 });
    for (const { password } of devicesAt(sim.world, around.lanId)) expect(password).toBe('Pier-2027');
  });

  test('a router that still has the password of an earlier try is opened with it', async () => {
    const around = roads['a command-line router'] as Road;
    await unpack(around);
    for (const [networkMgrPwd, cut] of Object.entries({ [PASSWORD]: 'timezone', 'Pier-2027': 'changPassword' })) {
      const newDevices = (await discover(around)) as NewDevices;
      const networkToJoin = { networkId: 'pier0000001', networkName: 'Pier', networkMgrPwd, isFixed: false };
      newDevices.network.networkToJoin = networkToJoin;
      line.fault = (request) => (moduleOf(request) === cut && isWrite(request) ? 'cut' : undefined);
      expect(await create(around, newDevices)).not.toMatchObject({ code: 0 });
      line.mend();
    }
    expect(await discover(around)).toMatchObject({ isNewNetwork: true });
  });

  test('a device that is added after a first attempt gets the new password, too', async () => {
    const tryWith = async (faults: { [module: string]: Fault }) => {
      line.fault = (request) => (isWrite(request) ? faults[moduleOf(request)] : undefined);
      return create(road, (await discover(road)) as NewDevices);
    };
    const stopped = { code: 1001, msg: Errorcode.pzxa_setNetworkGroupTimeout.code };
    const tooShort = { code: 7, msg: 'Too short' };
    expect(await tryWith({ kestro_password: tooShort })).toMatchObject(tooShort);
    expect(await tryWith({ network_group: 'cut' })).toMatchObject(stopped);
    const [, late] = devices() as [Device, Device];
    late.password = 'pelvo';
    // The main device may refuse the password that it has already.
    const refused = { code: 7, msg: 'the same' };
    expect(await tryWith({ kestro_password: refused, network_group: 'cut' })).toMatchObject(stopped);
    expect(await tryWith({})).toMatchObject({ code: 0 });
    expect(late.password).toBe(PASSWORD);
  });

  test('devices of another network are shown and left alone, and join once they are free', async () => {
    const [, , moved] = devices() as [Device, Device, Device];
    const theirs = { networkId: 'oldbranch00001', networkName: 'Old branch', password: 'Branch-2026' };
    Object.assign(moved, theirs);
    const newDevices = (await discover(road)) as NewDevices;
    expect(newDevices).toMatchObject({ resultCount: 3, conflictCount: 1, conflictList: [{ sn: moved.serialNumber }] });
    const site = { sid: newDevices.kestroSid };
    expect(await addOnSite(newDevices.conflictList, 'wrong', site)).toMatchObject({ wrongPassword: true });
    expect(await addOnSite(newDevices.conflictList, theirs.password, site)).toMatchObject({ status: 'SUCCESS' });
    const free = (await discover(road)) as NewDevices;
    expect(free).toMatchObject({ resultCount: 4, conflictCount: 0 });
  });
});
