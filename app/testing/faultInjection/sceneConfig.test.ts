import { changePurpose } from '#/features/netDetail/networkPage/changePurpose';
import { applyNoneGw, applyScene } from '#/features/sceneConfig/pages/applyScene';
import { putWifi, putWifiTimes, removeItem } from '#/features/sceneConfig/pages/edits';
import { loadNoneGw } from '#/features/sceneConfig/pages/loadNoneGw';
import { loadScene } from '#/features/sceneConfig/pages/loadScene';
import { newWireless } from '#/features/sceneConfig/pages/openItem';
import { readPlan } from '#/features/smartScene/area/readPlan';
import { saveAlias } from '#/features/smartScene/editors/sceneAlias';
import { deleteVlanBusinesses } from '#/features/smartScene/topology/changeBusiness';
import type { SceneView } from '#/model/scene/config/SceneChange';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { networkOf } from '#/model/signIn.fixture';
import type { Sim } from './Change';
import { testEveryCut } from './everyCut';
import { LIBRARY, leadLibrary, libraryDevices } from './places';
import { openScene, openWifi } from './sceneForms';

const order = { opsid: -1, isFirstEnter: false };
/** The scenes that the page has sent so far. */
const noneYet = (): SceneView[] => [];

const loadOffice = async (sim: Sim) => {
  const network = await openScene(sim);
  const sceneSelected = 'hotel';
  const source = { network, sceneSelected, masterType: 'ovra', isFirstEnter: false, hasScene: true } as const;
  return { to: { ...order, network, sceneSelected }, scene: await loadScene(source, () => {}), tried: noneYet() };
};

const loadLibrary = async (sim: Sim) => {
  leadLibrary(sim.world);
  const network = networkOf(sim, LIBRARY);
  const deviceList = libraryDevices(sim.world);
  const scene = await loadNoneGw({ network, sceneSelected: 'office', deviceList, isFirstEnter: false }, () => {});
  return { to: { opsid: -1, network, sceneSelected: 'office' }, scene, tried: noneYet() };
};

const withPassword = (item: SceneBusinessItem | undefined, ssidPassword: string): SceneBusinessItem => {
  if (!item?.isOpen) throw new Error('There is no such Wi-Fi.');
  return { ...item, wireCfg: { ...item.wireCfg, ssidPassword } };
};

/**
 * The cloud counts its orders. It knows a network's scene by the type that is set with it. The rest of the record is
 * sent when the application starts again.
 */
const harmless = /sceneRuns|keyValues\.networkScene|^documents\.scenes/;

testEveryCut({
  'a scene gets one more Wi-Fi with a VLAN of its own, and the guests another password': {
    harmless,
    open: async (sim) => {
      const { to, scene, tried } = await loadOffice(sim);
      const guests = scene.wirelessList.find(({ wireCfg }) => wireCfg.wlanId === 8);
      const nextScene = putWifi(putWifi(scene, newWireless(scene)), withPassword(guests, 'Welcome-2026'));
      return () => applyScene(to, nextScene, tried);
    },
  },
  'a scene loses a Wi-Fi with its VLAN, and another one takes its place': {
    harmless,
    open: async (sim) => {
      await openWifi(sim);
      const { to, scene, tried } = await loadOffice(sim);
      const kitchen = scene.wirelessList.find(({ wireCfg }) => wireCfg.ssidName === 'Kitchen');
      const without = removeItem(scene, kitchen as SceneBusinessItem);
      const nextScene = putWifi(without, newWireless(without));
      return () => applyScene(to, nextScene, tried);
    },
  },
  "a scene's guests get hours, and their VLAN another name": {
    harmless,
    open: async (sim) => {
      const { to, scene, tried } = await loadOffice(sim);
      const tmngt = { tmngtName: 'Day', tmmode: 'def', ssidTmngInfo: { day1: [{ start: '08:00', end: '18:00' }] } };
      const timed = putWifiTimes(scene, true, [{ wlanId: 8, tmngt }]);
      const wirelessList = timed.wirelessList.map((item) =>
        item.wireCfg.wlanId === 8 ? { ...item, workName: 'Terrace' } : item,
      );
      return () => applyScene(to, { ...timed, wirelessList }, tried);
    },
  },
  'a scene gets a name of its own': {
    open: async (sim) => {
      const network = await openScene(sim);
      await readPlan(network);
      return () => saveAlias(network, 'Harbour');
    },
  },
  'a VLAN goes, and its slowed Wi-Fi with it': {
    open: async (sim) => {
      const { form, kitchen } = await openWifi(sim);
      const begun = {};
      return () => deleteVlanBusinesses(form.network, Number(kitchen.vlan), [kitchen], begun);
    },
  },
  'a network without a gateway gets one more Wi-Fi': {
    harmless,
    site: 'kuma',
    open: async (sim) => {
      const { to, scene, tried } = await loadLibrary(sim);
      const nextScene = putWifi(scene, { ...newWireless(scene), vlan: '1' });
      return () => applyNoneGw(to, nextScene, tried);
    },
  },
  'the office becomes a hotel': {
    open: async (sim) => {
      const network = await openScene(sim);
      return () => changePurpose(network, 'HOTEL');
    },
    // The simulator stores some documents only when they are first read.
    harmless: / instead of nothing$/,
  },
});
