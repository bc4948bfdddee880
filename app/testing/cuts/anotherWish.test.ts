import { addRecorder } from '#/features/netServices/cameras/recorders';
import { emptyForm, formOf } from '#/features/netServices/printers/printerForm';
import { savePrinter } from '#/features/netServices/printers/printers';
import { usersAtRouter } from '#/features/netServices/vpn/usersAtRouter';
import { changeVpn, startVpn } from '#/features/netServices/vpn/vpnSettings';
import { applyScene } from '#/features/sceneConfig/pages/applyScene';
import { takeWireless } from '#/features/sceneConfig/pages/edits';
import { loadScene } from '#/features/sceneConfig/pages/loadScene';
import { newWireless } from '#/features/sceneConfig/pages/openItem';
import { removeWifi, saveWifi } from '#/features/smartScene/area/saveWifi';
import { removeWired, saveWired } from '#/features/smartScene/editors/saveWired';
import { openedTool } from '#/features/switchPorts/tools/openedTool.fixture';
import { storeRoute } from '#/features/switchPorts/tools/staticRoutes/staticRoutes';
import type { SceneView } from '#/model/scene/config/buildScenePush';
import { GUESTS } from '#/model/scene/config/initNewItem';
import { readRemoteAccess } from '#/model/vpn/remoteAccess';
import type { Button, Sim } from './Change';
import { differencesOf } from './differences';
import { HOTEL, openNetwork } from './places';
import { openScene, openWifi, openWired, wifiRules } from './sceneForms';
import { isReading, nameOf, useStage } from './stage';

// A form's change breaks off at one of its writes, and then the user wants something else. That comes out as if he had never
// wanted the first.

const { open, press, disturb, state, trace } = useStage();

const busy = { code: 1, msg: 'busy', error: 'busy', result: 'busy' };

/**
 * Ports that nobody has carry all VLANs of the moment, and keep the name of who had them. The cloud counts what it is told, and
 * makes lists that it is asked for.
 */
const harmless = /ports\[Gi(9|10)\]\.tagged|switching\.notes|sceneRuns|MacFilter is .* instead of nothing/;

/** What one form is asked for first, and what then. */
type Wishes = (sim: Sim) => Promise<[first: Button, second: Button]>;

const wishes: Record<string, Wishes> = {
  'a Wi-Fi another VLAN, then another password': async (world) => {
    const { form, kitchen } = await openWifi(world);
    const wireCfg = { ...kitchen.wireCfg, ssidPassword: 'Other-2026' };
    const draft = {};
    return [
      () => saveWifi(form, { ...kitchen, vlan: '50' }, wifiRules, draft),
      () => saveWifi(form, { ...kitchen, wireCfg }, wifiRules, draft),
    ];
  },
  'a Wi-Fi deleted, then another password': async (world) => {
    const { form, kitchen } = await openWifi(world);
    const wireCfg = { ...kitchen.wireCfg, ssidPassword: 'Other-2026' };
    const draft = {};
    return [() => removeWifi(form, draft), () => saveWifi(form, { ...kitchen, wireCfg }, wifiRules, draft)];
  },
  'the counters another VLAN, then another name': async (world) => {
    const { form, counters, ports } = await openWired(world);
    const draft = {};
    return [
      () => saveWired(form, { ...counters, vlan: '60' }, ports, [], draft),
      () => saveWired(form, { ...counters, workName: 'Desks' }, ports, [], draft),
    ];
  },
  'a scene one more Wi-Fi and another password for guests, then another one alone': async (world) => {
    const network = await openScene(world);
    const to = { network, sceneSelected: 'hotel', isFirstEnter: false };
    const scene = await loadScene({ ...to, masterType: 'ovra', isSetUp: true }, () => {});
    const withGuests = (ssidPassword: string) => {
      const guests = scene.wirelessList.find(({ wireCfg }) => wireCfg.wlanId === GUESTS);
      if (!guests) throw new Error('There is no Wi-Fi for guests.');
      return takeWireless(scene, { ...guests, wireCfg: { ...guests.wireCfg, ssidPassword } });
    };
    const first = withGuests('First-2026');
    const tried: SceneView[] = [];
    return [
      () => applyScene({ ...to, opsid: -1 }, takeWireless(first, newWireless(first)), tried),
      () => applyScene({ ...to, opsid: -1 }, withGuests('Second-2026'), tried),
    ];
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
  'a user of the VPN, then with another password': async (world) => {
    const network = await openNetwork(world, 'riverside00001');
    const { addAccCallBack } = usersAtRouter(network, {}, () => {}, new Set());
    return [() => addAccCallBack('ann', 'First-2026'), () => addAccCallBack('ann', 'Second-2026')];
  },
  "a VPN's other key, then the old one and another name server": async (world) => {
    const network = await openNetwork(world, 'riverside00001');
    const [line] = (await readRemoteAccess(network)).wanConfig;
    const info = { startAddr: '192.168.2.2', endAddr: '192.168.2.254', dns: '192.168.30.1', secretKey: 'First-Key' };
    await startVpn(network, info, line);
    const tried: [] = [];
    return [
      () => changeVpn(network, info, { ...info, secretKey: 'Second-Key' }, tried),
      () => changeVpn(network, info, { ...info, dns: '9.9.9.9' }, tried),
    ];
  },
  "a printer's other name, then the old one and another place": async (world) => {
    const network = await openNetwork(world, 'maplestreet001');
    const form = { ...emptyForm, manufactor: 'velwick', productClass: 'JetDesk 310', linkModeIndex: 0 };
    const desk = { ...form, printerIp: '192.168.1.50', labelName: 'Desk' };
    const first = formOf((await savePrinter(network, emptyForm, desk, { sent: [] })) ?? {});
    const draft = { sent: [] };
    return [
      () => savePrinter(network, first, { ...first, labelName: 'Counter' }, draft),
      () => savePrinter(network, first, { ...first, position: 'Hall' }, draft),
    ];
  },
  'a static route, then to another next hop': async (world) => {
    const device = await openedTool(world, 'Core switch', true);
    const route = { target: '10.9.0.0', netmask: '255.255.0.0', gateway: '10.0.0.9', intf: '' };
    const draft = {};
    return [
      () => storeRoute(device, route, undefined, draft),
      () => storeRoute(device, { ...route, gateway: '10.0.0.8' }, undefined, draft),
    ];
  },
  'the counters deleted, then another name': async (world) => {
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
  async (_, ask) => {
    const begin = async () => {
      let second: Button = async () => {};
      const first = await open({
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
    disturb((asked) => {
      const before = trace();
      return isReading(asked) ? undefined : async () => void (trace() === before || writes.push(nameOf(asked)));
    });
    expect(await press(first)).toBe('');

    for (const write of new Set(writes)) {
      for (const blow of [busy, 'lost', 'cut'] as const) {
        const buttons = await begin();
        let isOver = false;
        disturb((asked) => {
          if (isOver) return blow === busy ? undefined : 'cut';
          isOver = nameOf(asked) === write;
          return isOver ? blow : undefined;
        });
        if (!(await press(buttons.first))) continue;
        const said = await press(buttons.second);
        const wrong = differencesOf(wanted, state()).map(({ place, how }) => `${place} ${how}`);
        expect([write, blow, said, wrong.filter((text) => !harmless.test(text))]).toEqual([write, blow, '', []]);
      }
    }
  },
  120000,
);
