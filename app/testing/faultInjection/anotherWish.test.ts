import { deviceNamed } from '#/components/switch/openedSwitch.fixture';
import { Urls } from '#/core/constants/Urls';
import { addToNetwork } from '#/features/createNet/addDevice/addToNetwork';
import { noDevice } from '#/features/createNet/addDevice/NewDevice';
import { addRecorder } from '#/features/netServices/cameras/recorders';
import { emptyForm, formOf } from '#/features/netServices/printers/printerForm';
import { savePrinter } from '#/features/netServices/printers/printers';
import { changeVpn, startVpn } from '#/features/netServices/vpn/vpnSettings';
import { applyNoneGw, applyScene } from '#/features/sceneConfig/pages/applyScene';
import { putWifi, putWifiTimes, putWiredNetwork, withNeededFlowControl } from '#/features/sceneConfig/pages/edits';
import { loadNoneGw } from '#/features/sceneConfig/pages/loadNoneGw';
import { loadScene } from '#/features/sceneConfig/pages/loadScene';
import { newWired, newWireless } from '#/features/sceneConfig/pages/openItem';
import type { SceneState } from '#/features/sceneConfig/pages/sceneState';
import { addRow, reportLists } from '#/features/schemes/delivery/edit/listRows';
import { setDeliveryTeamInfo } from '#/features/schemes/delivery/reportCalls';
import { removeWifi, saveWifi } from '#/features/smartScene/area/saveWifi';
import { removeWired, saveWired } from '#/features/smartScene/editors/saveWired';
import { storeInterface } from '#/features/switchPorts/tools/layer3/changeInterface';
import { formOf as interfaceOf } from '#/features/switchPorts/tools/layer3/interfaceForm';
import { openedTool } from '#/features/switchPorts/tools/openedTool.fixture';
import { storeRoute } from '#/features/switchPorts/tools/staticRoutes/staticRoutes';
import { createHome } from '#/home/setup/configure/createHome';
import { createNewNetwork } from '#/model/create/createNewNetwork';
import { perpareCreateHomeNetData } from '#/model/create/homeDiscovery';
import { perpareCreateNetData } from '#/model/create/perpareCreateNetData';
import { setFirstWifi } from '#/model/create/setFirstWifi';
import { reasonOfStep } from '#/model/create/steps';
import type { SceneAttempt } from '#/model/scene/config/attempts';
import { GUEST_WLAN_ID } from '#/model/scene/config/initNewItem';
import { FREE_PORT, portMarkOf, portsOf, type ScenePort, withPorts } from '#/model/scene/config/SceneSwitch';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { networkOf } from '#/model/signIn.fixture';
import { readRemoteAccess } from '#/model/vpn/remoteAccess';
import type { WanConfig } from '#/model/wan/WanConfig';
import { switchSettingsOf } from '../../../simulator/site/switches';
import type { Button, Change, Sim } from './Change';
import { differencesOf } from './differences';
import { HOTEL, LIBRARY, leadLibrary, libraryDevices, OFFICE, openNetwork } from './places';
import { openScene, openWifi, openWired, wifiRules } from './sceneForms';
import { isReading, nameOf, useStage } from './stage';

// A form's change fails at one of its writes, and the user then saves something else in the same form. The result has
// to be the same as without the first try.

const { open, press, disturb, state, trace } = useStage();

const busy = { code: 1, msg: 'busy', error: 'busy', result: 'busy' };

/**
 * Free ports carry all VLANs that there are, and keep the name of the network that had them. A VLAN that is set up again
 * draws a new MAC. The cloud counts its orders, and creates lists when they are first read.
 */
const harmless =
  /ports\[Gi(9|10)\]\.tagged|ports\[Gi\d+\]\.alias|vlanMacs|sceneRuns|MacFilter is .* instead of nothing/;

/** Opens a form, and returns how to save it in two different ways. */
type Wishes = (sim: Sim) => Promise<[first: Button, second: Button]>;

/** The same in other surroundings, such as another edition. */
type Placed = Omit<Change, 'open'> & { ask: Wishes };

/**
 * Finds the new devices on this Wi-Fi. Returns two buttons: the first creates a project with this Internet line, the
 * second another project with an ordinary line.
 */
const creationOn = (wifi: string, line: WanConfig): Placed => ({
  wifi,
  // Once the line has been set, the simulator also shows the gateway's defaults.
  harmless: /(flowctrl|mllb) is .* instead of nothing|(configId|configTime|currentTime|networkId) is|ifname is nothing/,
  ask: async () => {
    const foundDevices = await perpareCreateNetData(Urls.kestro, 'pelvo', 'pelvo', wifi);
    if (foundDevices.error || foundDevices.isPykDevice || !foundDevices.isNewNetwork)
      throw new Error('Nothing new was found.');
    const { network, kestroSid } = foundDevices;
    const [mainDevice] = network.masterList ?? [];
    if (!mainDevice) throw new Error('There is no main device.');
    const devices = [Urls.kestro, network, mainDevice, 'harbour0001', 1700000000, kestroSid] as const;
    const makeButton = (networkName: string, networkMgrPwd: string, wan: WanConfig) => async () => {
      const { code, msg } = await createNewNetwork(...devices, {
        ...{ networkName, networkMgrPwd, wanConfigMap: { WAN0: wan }, currentRoute: 1 },
        wanRouteList: network.wan?.wanRouteList,
        isNeedConfigNet: wan === line || !!network.hasSetLines,
      });
      if (code !== 0) throw new Error(reasonOfStep(msg));
    };
    return [makeButton('Harbour', 'Harbour-2026', line), makeButton('Quay', 'Quay-2027', { proto: 'dhcp' })];
  },
});

type Edit = (scene: SceneState) => SceneState;

/** Sets up the hotel's scene at the office with the first edit, then with the other one instead. */
const inScene =
  (...edits: [first: Edit, then: Edit]): Wishes =>
  async (world) => {
    const network = await openScene(world);
    const to = { network, sceneSelected: 'hotel', isFirstEnter: false };
    const scene = await loadScene({ ...to, masterType: 'ovra', hasScene: true }, () => {});
    const tried: SceneAttempt[] = [];
    const [firstScene, then] = edits.map((edit) => withNeededFlowControl(edit(scene))) as [SceneState, SceneState];
    return [
      () => applyScene({ ...to, opsid: -1 }, firstScene, tried),
      () => applyScene({ ...to, opsid: -1 }, then, tried),
    ];
  };

const guestsOf = ({ wirelessList }: SceneState) => {
  const guests = wirelessList.find(({ wireCfg }) => wireCfg.wlanId === GUEST_WLAN_ID);
  if (!guests) throw new Error('There is no Wi-Fi for guests.');
  return guests;
};

const withGuests = (scene: SceneState, wifi: object, change: Partial<SceneBusinessItem> = {}) => {
  const guests = guestsOf(scene);
  return putWifi(scene, { ...guests, ...change, wireCfg: { ...guests.wireCfg, ...wifi } });
};

const at77 = ({ ipRange }: SceneBusinessItem) => ({ ...ipRange, ipaddr: '192.168.77.1' });

const slow = (scene: SceneState) => ({
  ...guestsOf(scene).flowCfg,
  ...{ enable: true, isLimit: true, mode: 'share', downRate: '7', upRate: '3' },
});

const day = { tmngtName: 'Day', tmmode: 'def', ssidTmngInfo: { day1: [{ start: '08:00', end: '18:00' }] } };

/** Adds a wired network at a port of the switch and one of the gateway. */
const withCables = (scene: SceneState): SceneState => {
  const item = newWired(scene);
  const isFree = ({ hasLinkTolvarDev, portSelectStatus }: ScenePort) =>
    !hasLinkTolvarDev && portSelectStatus === FREE_PORT;
  const loqDevList = scene.loqDevList.map((device) => {
    const free = portsOf(device).find(isFree);
    return withPorts(device, (port) =>
      port.port === free?.port ? { ...port, portSelectStatus: portMarkOf(item) } : port,
    );
  });
  const position = scene.vuPortSelected.findIndex(
    (mark, index) => mark === FREE_PORT && !scene.vuLinkTlDevPorts[index],
  );
  const vuPortSelected = scene.vuPortSelected.map((mark, index) => (index === position ? portMarkOf(item) : mark));
  return putWiredNetwork(scene, { ...item, devSelected: loqDevList }, { ...scene, loqDevList, vuPortSelected });
};

const wishes: Record<string, Wishes | Placed> = {
  'a project for a gateway, then another': creationOn('@Tolvar-m7F3A', {
    ...{ proto: 'static', ip: '10.1.2.3', mask: '255.255.255.0', gateway: '10.1.2.1', dns: '9.9.9.9' },
  }),
  'a project for a command-line router, then another': creationOn('@Tolvar-m4D7E', {
    ...{ proto: 'pppoe', user: 'site@isp', password: 'secret' },
  }),
  'a new home, then with other names and passwords': {
    ...{ edition: 'homeIntl', account: 'owner@example.com', wifi: '@Tolvar-m2B90' },
    // The cloud may learn only with the next synchronisation that it is a home.
    harmless: /sceneType/,
    ask: async () => {
      const ssidName = '@Tolvar-m2B90';
      const { network: networkData } = await perpareCreateHomeNetData(Urls.kestro, 'pelvo', ssidName, () => {});
      if (!networkData) throw new Error('Nothing was found.');
      const own = { networkId: 'birch00001', timeStamp: 1700000000 };
      const make = (g2WifiName: string, wifiPassword: string, kestroPassword: string) => () =>
        createHome(
          { ssidName, networkData },
          { g2WifiName, wifiPassword, isSameWfiPsd: false, kestroPassword },
          own,
          () => {},
        );
      return [make('Birch', 'flat white 7', 'Birch-2027'), make('Elm', '', 'Elm-2028')];
    },
  },
  'a device by its code, then under another name': async (world) => {
    const network = await openNetwork(world, OFFICE);
    const point = { ...noDevice, deviceType: 'KIV', deviceModel: 'QK-KIV24', deviceSn: 'G1ADDING00001' };
    const add = (deviceName: string) => () => addToNetwork(network, { ...point, deviceName }, 'qrcode');
    return [add('Attic'), add('Cellar')];
  },
  'a first Wi-Fi and a country, then others': async (world) => {
    const network = await openNetwork(world, OFFICE);
    const replaces = ['MapleStreet'];
    const set = (ssidName: string, country: string) => async () => {
      const wanted = { ssidName, password: 'welcome 2027', country, replaces: [...replaces] };
      replaces.push(ssidName);
      const { state, msg } = await setFirstWifi(network, wanted, true);
      return { success: state === 'done', msg };
    };
    return [set('Maple', 'ID'), set('Oak', 'DE')];
  },
  'a Wi-Fi gets another VLAN, then another password': async (world) => {
    const { form, kitchen } = await openWifi(world);
    const wireCfg = { ...kitchen.wireCfg, ssidPassword: 'Other-2026' };
    const draft = {};
    return [
      () => saveWifi(form, { ...kitchen, vlan: '50' }, wifiRules, draft),
      () => saveWifi(form, { ...kitchen, wireCfg }, wifiRules, draft),
    ];
  },
  'a Wi-Fi is deleted, then gets another password': async (world) => {
    const { form, kitchen } = await openWifi(world);
    const wireCfg = { ...kitchen.wireCfg, ssidPassword: 'Other-2026' };
    const draft = {};
    return [() => removeWifi(form, draft), () => saveWifi(form, { ...kitchen, wireCfg }, wifiRules, draft)];
  },
  'the counters get another VLAN, then another name': async (world) => {
    const { form, counters, ports } = await openWired(world);
    const draft = {};
    return [
      () => saveWired(form, { ...counters, vlan: '60' }, ports, [], draft),
      () => saveWired(form, { ...counters, workName: 'Desks' }, ports, [], draft),
    ];
  },
  'a scene gets one more Wi-Fi and another password for guests, then only the password': inScene(
    (scene) => putWifi(withGuests(scene, { ssidPassword: 'First-2026' }), newWireless(scene)),
    (scene) => withGuests(scene, { ssidPassword: 'Second-2026' }),
  ),
  "a scene's guests with their own Internet line get other addresses, then the old ones": async (sim) => {
    const { documents } = sim.world.networks.find(({ lnid }) => lnid === OFFICE) ?? {};
    const lan = { lanIp: '192.168.30.1', lanMask: '255.255.255.0' };
    Object.assign(documents ?? {}, { policyRoutes: [{ wanAlias: 'WAN1', wanIp: '10.1.1.2', ...lan }] });
    const moved = (scene: SceneState) => withGuests(scene, {}, { ipRange: at77(guestsOf(scene)) });
    return inScene(moved, (scene) => scene)(sim);
  },
  "a scene's guests get other addresses, then another Wi-Fi gets those": inScene(
    (scene) => withGuests(scene, {}, { ipRange: at77(guestsOf(scene)) }),
    (scene) => putWifi(scene, { ...newWireless(scene), ipRange: at77(newWireless(scene)) }),
  ),
  "a scene's guests get a limit, then none and another password": inScene(
    (scene) => withGuests(scene, {}, { flowCfg: slow(scene) }),
    (scene) => withGuests(scene, { ssidPassword: 'Second-2026' }),
  ),
  "a scene's guests move to the default VLAN with a limit, then back": {
    // They get a new VLAN, like all guests who leave the default one.
    harmless: /vlanDns\.30 is|rejectLanVlanIds has 30|vlan_port\.list has {"vlanid":"30"/,
    ask: inScene(
      (scene) => withGuests(scene, {}, { flowCfg: slow(scene), vlan: '1' }),
      (scene) => scene,
    ),
  },
  "a scene's guests get hours, then none": {
    // Devices store "Always" for a Wi-Fi that is sent without hours.
    harmless: /tmngt is {"tmngtName":"Always","tmmode":"all".* instead of nothing/,
    ask: inScene(
      (scene) => putWifiTimes(scene, true, [{ wlanId: GUEST_WLAN_ID, tmngt: day }]),
      (scene) => scene,
    ),
  },
  'a scene gets a wired network, then none': {
    // Setting up a scene never returns a switch to plug and play, nor deletes its VLANs.
    harmless: /^devices\[Office switch\]\..*(tagged has|vlanMode is|vlans has)/,
    ask: inScene(withCables, (scene) => scene),
  },
  'a scene without a gateway gets a wired network and another password, then neither': {
    site: 'kuma',
    harmless: /^devices\[.*(tagged has|vlanMode is|vlans has)/,
    ask: async (sim) => {
      leadLibrary(sim.world);
      const to = { opsid: -1, network: networkOf(sim, LIBRARY), sceneSelected: 'office' };
      const source = { ...to, deviceList: libraryDevices(sim.world), isFirstEnter: false };
      const scene = await loadNoneGw(source, () => {});
      const [main] = scene.wirelessList as [SceneBusinessItem];
      const wireCfg = { ...main.wireCfg, ssidPassword: 'First-2026' };
      const tried: SceneAttempt[] = [];
      const firstScene = putWifi(withCables(scene), { ...main, wireCfg });
      return [() => applyNoneGw(to, firstScene, tried), () => applyNoneGw(to, scene, tried)];
    },
  },
  'a recorder, then at another address': async (world) => {
    const network = await openNetwork(world, HOTEL);
    const recorder = { nvrName: 'Bar', nvrUser: 'admin', nvrPwd: 'Network-2026', nvrManufacturer: 'Velwick' };
    const draft = {};
    return [
      () => addRecorder(network, { ...recorder, nvrIp: '192.168.110.60' }, draft),
      () => addRecorder(network, { ...recorder, nvrIp: '192.168.110.61' }, draft),
    ];
  },
  'a person in a report, then with a corrected name': async (world) => {
    const network = networkOf(world, HOTEL);
    const progress = {};
    const add = (username: string) => {
      const person = { username, title: 'Planner', phone: '' };
      const send = () => setDeliveryTeamInfo({ groupId: network.nimboGroupId, ...person });
      return () => addRow(progress, network, reportLists.team, person, send);
    };
    return [add('Jon Berg'), add('John Berg')];
  },
  'a VPN, then with another key': async (world) => {
    const network = await openNetwork(world, 'riverside00001');
    const [line] = (await readRemoteAccess(network)).wanConfig;
    const info = { startAddr: '192.168.2.2', endAddr: '192.168.2.254', dns: '192.168.30.1', secretKey: 'First-Key' };
    const draft = {};
    return [
      () => startVpn(network, info, line, undefined, draft),
      () => startVpn(network, { ...info, secretKey: 'Second-Key' }, line, undefined, draft),
    ];
  },
  'a VPN gets another key, then the old one and another name server': async (world) => {
    const network = await openNetwork(world, 'riverside00001');
    const [line] = (await readRemoteAccess(network)).wanConfig;
    const info = { startAddr: '192.168.2.2', endAddr: '192.168.2.254', dns: '192.168.30.1', secretKey: 'First-Key' };
    await startVpn(network, info, line);
    const draft = {};
    return [
      () => changeVpn(network, info, { ...info, secretKey: 'Second-Key' }, draft),
      () => changeVpn(network, info, { ...info, dns: '9.9.9.9' }, draft),
    ];
  },
  'a printer gets another name, then the old one and another place': async (world) => {
    const network = await openNetwork(world, 'maplestreet001');
    const form = { ...emptyForm, manufactor: 'velwick', productClass: 'JetDesk 310', linkModeIndex: 0 };
    const desk = { ...form, printerIp: '192.168.1.50', labelName: 'Desk' };
    const firstPrinter = formOf((await savePrinter(network, emptyForm, desk)) ?? {});
    const draft = {};
    return [
      () => savePrinter(network, firstPrinter, { ...firstPrinter, labelName: 'Counter' }, draft),
      () => savePrinter(network, firstPrinter, { ...firstPrinter, position: 'Hall' }, draft),
    ];
  },
  'a layer-3 interface, then with another address': async (world) => {
    switchSettingsOf(deviceNamed(world, 'Core switch')).vlans = [1, 20];
    const device = await openedTool(world, 'Core switch', true);
    const form = { ...interfaceOf(), vlanId: 20, ipAddr: '10.20.0.1', mask: '255.255.255.0' };
    const more = [{ ipaddr: '10.21.0.1', netmask: '255.255.255.0' }];
    return [
      () => storeInterface(device, [], { ...form, secondaryIps: more }),
      () => storeInterface(device, [], { ...form, ipAddr: '10.20.0.9' }, undefined, true),
    ];
  },
  'a static route, then to another next hop': async (world) => {
    const device = await openedTool(world, 'Core switch', true);
    const route = { target: '10.9.0.0', netmask: '255.255.0.0', gateway: '10.0.0.9', intf: '' };
    return [
      () => storeRoute(device, route),
      () => storeRoute(device, { ...route, gateway: '10.0.0.8' }, undefined, route),
    ];
  },
  'the counters are deleted, then get another name': async (world) => {
    const { form, counters, ports } = await openWired(world);
    const draft = {};
    return [
      () => removeWired(form, draft),
      () => saveWired(form, { ...counters, workName: 'Desks' }, ports, [], draft),
    ];
  },
};

test.each(Object.entries(wishes))(
  '%s',
  async (_, row) => {
    const { ask, ...place }: Placed = typeof row === 'function' ? { ask: row } : row;
    const begin = async () => {
      let second: Button = async () => {};
      const first = await open({
        ...place,
        open: async (world) => {
          const buttons = await ask(world);
          [, second] = buttons;
          return buttons[0];
        },
      });
      return { first, second };
    };
    expect(await press((await begin()).second)).toBe('');
    const wanted = state();

    const { first } = await begin();
    const writes: string[] = [];
    disturb((request) => {
      const before = trace();
      return isReading(request) ? undefined : async () => void (trace() === before || writes.push(nameOf(request)));
    });
    expect(await press(first)).toBe('');

    for (const write of new Set(writes)) {
      for (const fault of [busy, 'lost', 'cut'] as const) {
        const buttons = await begin();
        let isOver = false;
        disturb((request) => {
          if (isOver) return fault === busy ? undefined : 'cut';
          isOver = nameOf(request) === write;
          return isOver ? fault : undefined;
        });
        if (!(await press(buttons.first))) continue;
        const message = await press(buttons.second);
        const wrong = differencesOf(wanted, state()).map(({ place, how }) => `${place} ${how}`);
        const harm = wrong.filter((text) => !harmless.test(text) && !place.harmless?.test(text));
        expect([write, fault, message, harm]).toEqual([write, fault, '', []]);
      }
    }
  },
  120000,
);
