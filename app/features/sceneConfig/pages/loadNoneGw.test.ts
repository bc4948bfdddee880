import { I18n } from '#/core/text/I18n';
import { useFaultyLine, withShortTimeouts } from '#/model/faultyLine.fixture';
import type { SceneAttempt } from '#/model/scene/config/attempts';
import { buildNoneGwPush } from '#/model/scene/config/noneGwPush';
import type { SceneView } from '#/model/scene/config/SceneChange';
import { FREE_PORT, portMarkOf, portsOf, TAKEN_PORT, withPorts } from '#/model/scene/config/SceneSwitch';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { defaultLineNetItem } from '#/model/scene/config/sceneDefaults';
import { waitForDevices } from '#/model/scene/config/waitForDevices';
import { networkOf, signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import { switchSettingsOf } from '../../../../simulator/site/switches';
import { applyNoneGw } from './applyScene';
import { putWifi, putWiredNetwork, removeItem } from './edits';
import { loadNoneGw, readWifis } from './loadNoneGw';
import { newWired, newWireless } from './openItem';
import { portProblemOf, problemOf } from './planChecks';
import type { SceneState } from './sceneState';

const sim = useSimulator({ speed: 50, site: 'kuma' });
const line = useFaultyLine(sim);
const LIBRARY = 'citylibrary001';
const times = { tmngtName: 'Opening hours', tmmode: 'def', ssidTmngInfo: { from: '08:00' } };

const site = () => sim.world.lans.find(({ id }) => id === LIBRARY);
const devices = () => sim.world.devices.filter(({ networkId }) => networkId === LIBRARY);

beforeAll(async () => {
  for (const name of ['log', 'debug'] as const) jest.spyOn(console, name).mockImplementation(() => {});
  await signIn();
  for (const device of devices()) if (device.productType === 'VUX') device.networkId = '';
  const { wireless } = site()?.documents ?? {};
  const [main] = wireless.ssidList;
  wireless.ssidList = [
    { ...main, tmngt: times },
    { ...main, wlanId: '3', ssidName: 'Readers', vlanId: '30' },
  ];
});
beforeEach(() => line.mend());

/** Loads the scene of the library without its gateway. The first device of the type `leader` is its main device. */
const load = async (leader: 'AP' | 'LOQ', isFirstEnter = true) => {
  const main = devices().find(({ productType }) => productType === leader);
  for (const device of devices()) device.role = device === main ? 'master' : 'slave';
  Object.assign(site() ?? {}, { mainSn: main?.serialNumber });
  const network = { ...networkOf(sim, LIBRARY), masterList: undefined };
  const deviceList = devices().map(({ serialNumber, productType, productClass }) => ({
    ...{ serialNumber, productType, productClass, devMode: '', onlineStatus: 'ON' },
    commonType: productType === 'AP' ? 'AP' : 'SWITCH',
  }));
  const scene = await loadNoneGw({ network, sceneSelected: 'office', deviceList, isFirstEnter }, () => {});
  // On site, a main device tells only its product type.
  const master = { serialNumber: `${main?.serialNumber}`, productType: leader };
  const lineNetList = [{ ...structuredClone(defaultLineNetItem), isOpen: true, vlan: '40' }];
  return { ...scene, rows: buildNoneGwPush({ ...scene, lineNetList, master, switches: scene.loqDevList }) };
};

test.each([
  ['their list', { code: 0 }],
  ['a password', { code: 0, list: [{ wlanId: 1, ssidName: 'Library', encryptionMode: 'wpa2-psk' }] }],
])('if the cloud leaves out %s, no open Wi-Fis are set up', async (_, answer) => {
  line.fault = ({ route }) => (/\/wifi/.test(route) ? answer : undefined);
  await expect(load('AP')).rejects.toThrow();
});

test('Wi-Fis keep their hours, and get no addresses by themselves', async () => {
  const { canAddSsid, wirelessList, rows } = await load('AP');
  expect(canAddSsid).toBe(true);
  expect(wirelessList.map(({ ipRange }) => ipRange.ipaddr)).toEqual(['', '']);
  const [main, readers] = rows[0]?.nimboApSsidReqs ?? [];
  expect(main?.tmngt).toEqual(times);
  expect(readers).toMatchObject({ ssidName: 'Readers', vlanId: 30, isOpen: false });
  expect(readers).not.toHaveProperty('tmngt');
  expect(rows[0]?.vlanDhcpConfReqs).toMatchObject([{ vlanId: 30, gwSviIpAddr: '', gwDhcpIpStart: '' }, { vlanId: 40 }]);
  // With an empty list under the other name, the devices would get no Wi-Fi.
  expect(rows[0]).not.toHaveProperty('ssidReqs');
});

test('an open Wi-Fi stays open, even if its record has an old password', async () => {
  const [, readers] = site()?.documents.wireless.ssidList ?? [];
  const { encryptionMode } = readers;
  readers.encryptionMode = 'open';
  const { rows } = await load('AP');
  readers.encryptionMode = encryptionMode;
  expect(rows[0]?.nimboApSsidReqs?.map(({ isOpen }) => isOpen)).toEqual([false, true]);
});

test('the main Wi-Fi is named after the scene in a new network, and keeps its name in an existing one', async () => {
  const namesOf = async (isFirstEnter: boolean) =>
    (await load('AP', isFirstEnter)).rows[0]?.nimboApSsidReqs?.map(({ ssidName }) => ssidName);
  expect(await namesOf(true)).toEqual(['Office_Wi-Fi', 'Readers']);
  expect(await namesOf(false)).toEqual([site()?.documents.wireless.ssidList[0].ssidName, 'Readers']);
});

test('only chosen ports change their VLAN; ports to other devices, and free ones of a smart switch, carry all VLANs', async () => {
  const { loqDevList, wirelessList, before } = await load('AP');
  const wired = { ...structuredClone(defaultLineNetItem), isOpen: true, vlan: '40', devSelected: loqDevList };
  const switches = loqDevList.map((device) =>
    withPorts(device, (port) => (port.port === 6 ? { ...port, portSelectStatus: portMarkOf(wired) } : port)),
  );
  const master = { serialNumber: 'AP', productType: 'AP' };
  const portsFor = (scene: Pick<Parameters<typeof buildNoneGwPush>[0], 'lineNetList' | 'switches'>) =>
    buildNoneGwPush({ ...scene, wirelessList, before, master })[1]?.swPortConfReqs?.map((row) => [
      row.port,
      row.vlan,
      row.vlanList,
    ]);
  const links = [0, 1, 2, 3, 4].map((port) => [port, 1, 'ALL']);
  const freePorts = [5, 7, 8, 9].map((port) => [port, 1, 'ALL']);
  expect(portsFor({ lineNetList: [wired], switches })).toEqual([[6, 40, 'ALL'], ...links, ...freePorts]);
  // This is for a Wi-Fi in a VLAN of its own. With plug and play, a switch passes it on by itself.
  expect(portsFor({ lineNetList: [], switches: loqDevList })).toEqual([]);
  expect(
    portsFor({ lineNetList: [], switches: loqDevList.map((device) => ({ ...device, loqVlanMode: '1' })) }),
  ).toEqual(links);
});

test('applying while the devices still apply the last change keeps both', async () => {
  const pages = [await load('AP', false), await load('AP', false)];
  const options = { network: networkOf(sim, LIBRARY), sceneSelected: 'office', opsid: -1 };
  const names = async () => (await readWifis(options.network)).map(({ wireCfg }) => wireCfg.ssidName);
  await withShortTimeouts(() =>
    Promise.all(
      pages.map((scene, index) => {
        const item = newWireless(scene);
        const wireCfg = { ...item.wireCfg, ssidName: `Event ${index}` };
        return applyNoneGw(options, putWifi(scene, { ...item, vlan: '1', wireCfg }));
      }),
    ),
  );
  await withShortTimeouts(() => waitForDevices(options.network));
  expect(await names()).toEqual(expect.arrayContaining(['Event 0', 'Event 1']));
});

test("a colleague's new Wi-Fi stays after a refused try and the next one", async () => {
  const [ownScene, colleaguesScene] = [await load('AP', false), await load('AP', false)];
  const options = { network: networkOf(sim, LIBRARY), sceneSelected: 'office', opsid: -1 };
  const item = newWireless(colleaguesScene);
  const namedWifi = { ...item, vlan: '1', wireCfg: { ...item.wireCfg, ssidName: 'Terrace' } };
  await withShortTimeouts(() => applyNoneGw(options, putWifi(colleaguesScene, namedWifi)));
  const attempts: SceneView[] = [];
  line.fault = ({ route, data }) =>
    /scene/.test(route) && JSON.stringify(data ?? '').includes('nimboApSsidReqs')
      ? { code: 3, msg: 'busy' }
      : undefined;
  await expect(withShortTimeouts(() => applyNoneGw(options, ownScene, attempts))).rejects.toThrow();
  line.mend();
  await withShortTimeouts(() => applyNoneGw(options, ownScene, attempts));
  await withShortTimeouts(() => waitForDevices(options.network));
  expect((await readWifis(options.network)).map(({ wireCfg }) => wireCfg.ssidName)).toContain('Terrace');
});

test("a colleague's new Wi-Fi keeps its login page, and the user's gets none of a deleted one", async () => {
  const scene = await load('AP', false);
  const network = { ...networkOf(sim, LIBRARY), tenantName: 'Brightline Networks' };
  const documents = sim.world.networks.find(({ lnid }) => lnid === LIBRARY)?.documents ?? {};
  const { wireless } = site()?.documents ?? {};
  const item = newWireless(scene);
  const wlanId = Number(item.wireCfg.wlanId);
  wireless.ssidList.push({ ...wireless.ssidList[0], wlanId: `${wlanId}`, ssidName: 'Reading garden' });
  const page = { portalId: '77', ssid: 'Reading garden' };
  documents.portal = Object.fromEntries([...Array(8)].map((_, number) => [number, page]));
  const ownWifi = { ...item, vlan: '1', wireCfg: { ...item.wireCfg, ssidName: 'Stage' } };
  const options = { network, sceneSelected: 'office', opsid: -1 };
  const { networks } = await withShortTimeouts(() => applyNoneGw(options, putWifi(scene, ownWifi)));
  const own = networks.wirelessList.find(({ keyId }) => keyId === item.keyId);
  expect(documents.portal).toMatchObject({
    [wlanId]: page,
    [`${own?.wireCfg.wlanId}`]: { portalId: '', ssid: 'Stage' },
  });
});

test.each([
  ['after a lost answer', 'portTaken', 8],
  ['', 'portTaken', 6],
])('a port that a colleague has taken is taken in the plan, too %s', async (lostAnswer, key, position) => {
  const scene = await load('AP', false);
  const access = devices().find(({ serialNumber }) => serialNumber === scene.loqDevList[0]?.serialNumber);
  if (!access) throw new Error('There is no switch.');
  // In the second case, the VLAN is there already when the page opens.
  const item = newWired(scene);
  const atPort = (currentScene: SceneState, chosenPort: number) => {
    const loqDevList = currentScene.loqDevList.map((device) =>
      withPorts(device, (port) => (port.port === chosenPort ? { ...port, portSelectStatus: portMarkOf(item) } : port)),
    );
    return putWiredNetwork(currentScene, { ...item, devSelected: loqDevList }, { ...currentScene, loqDevList });
  };
  const options = { network: networkOf(sim, LIBRARY), sceneSelected: 'office', opsid: -1 };
  const attempts: SceneAttempt[] = [];
  const apply = (plan: SceneState) =>
    withShortTimeouts(async () => {
      await applyNoneGw(options, plan, attempts);
      await waitForDevices(options.network);
    });
  const plan = atPort(scene, position);
  if (lostAnswer) {
    let isLost = false;
    line.fault = ({ method, route }) => {
      if (isLost) return 'cut';
      isLost = method !== 'GET' && /sceneconf/.test(route);
      return isLost ? 'lost' : undefined;
    };
    await expect(apply(plan)).rejects.toThrow();
    line.mend();
    await withShortTimeouts(() => waitForDevices(options.network));
    expect(access.ports[position]?.vlan).toBe(Number(item.vlan));
  }
  Object.assign(switchSettingsOf(access), { vlanMode: 'MANAGE', vlans: [1, 77] });
  Object.assign(access.ports[position] ?? {}, { vlan: 77 });

  const conflict = await apply(plan).catch((error) => error);
  expect(conflict.message).toBe(I18n.t(`NetSceneSmart.${key}`, { port: position + 1, vlan: 77 }));
  const nextPlan = { ...plan, ...conflict.plan } as SceneState;
  expect(nextPlan.loqDevList.flatMap(portsOf).find(({ port }) => port === position)).toMatchObject({
    vlan: 77,
    portSelectStatus: TAKEN_PORT,
  });
  expect(portProblemOf(nextPlan)).toContain(item.workName);
  await apply(atPort(nextPlan, position + 1));
  expect([position, position + 1].map((port) => access.ports[port]?.vlan)).toEqual([77, Number(item.vlan)]);
});

test('a new wired network never joins the VLAN that a colleague has just given to another port', async () => {
  const scene = await load('AP', false);
  const access = devices().find(({ serialNumber }) => serialNumber === scene.loqDevList[0]?.serialNumber);
  if (!access) throw new Error('There is no switch.');
  const withVlan = (currentScene: SceneState, vlan: string, chosenPorts: number[]) => {
    const item = { ...newWired(scene), vlan };
    const markOf = (port: number) => (chosenPorts.includes(port) ? portMarkOf(item) : FREE_PORT);
    const loqDevList = currentScene.loqDevList.map((device) =>
      withPorts(device, (port) =>
        [5, 6].includes(port.port) ? { ...port, portSelectStatus: markOf(port.port) } : port,
      ),
    );
    return putWiredNetwork(currentScene, { ...item, devSelected: loqDevList }, { ...currentScene, loqDevList });
  };
  Object.assign(switchSettingsOf(access), { vlanMode: 'MANAGE', vlans: [1, 88] });
  Object.assign(access.ports[4] ?? {}, { vlan: 88 });
  const options = { network: networkOf(sim, LIBRARY), sceneSelected: 'office', opsid: -1 };
  const apply = (plan: SceneState) => withShortTimeouts(() => applyNoneGw(options, plan));
  const plan = withVlan(scene, '88', [5]);
  const conflict = await apply(plan).catch((error) => error);
  expect(conflict.message).toContain('VLAN 88');
  const nextPlan = { ...plan, ...conflict.plan } as SceneState;
  await apply(withVlan(nextPlan, '89', [5]));
});

test('without a colleague, the page accepts what its editors do', async () => {
  const scene = await load('AP');
  const [main, readers] = scene.wirelessList as [SceneBusinessItem, SceneBusinessItem];
  const item = newWireless(scene);
  const withoutAddress = { ...item, vlan: '93', ipRange: { ...item.ipRange, ipaddr: '' } };
  const plans = [
    scene,
    removeItem(scene, readers),
    putWifi(scene, { ...main, wireCfg: { ...main.wireCfg, ssidPassword: 'Library-2027' } }),
    putWifi(scene, { ...readers, vlan: '92' }),
    putWifi(putWifi(scene, { ...readers, vlan: '92' }), withoutAddress),
  ];
  expect(plans.map((plan) => problemOf(plan, 'knet') ?? portProblemOf(plan))).toEqual(plans.map(() => undefined));
});

test('a switch as main device gives the network no Wi-Fi, so none is offered', async () => {
  expect(await load('LOQ')).toMatchObject({ canAddSsid: false, canAddLineNet: true, wirelessList: [] });
});
