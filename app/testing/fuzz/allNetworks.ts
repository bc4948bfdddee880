import { limitQuestionFor } from '#/features/sceneConfig';
import { applyScene } from '#/features/sceneConfig/pages/applyScene';
import * as edits from '#/features/sceneConfig/pages/edits';
import { loadScene } from '#/features/sceneConfig/pages/loadScene';
import { newWired, newWireless } from '#/features/sceneConfig/pages/openItem';
import { hasRoom, problemOf } from '#/features/sceneConfig/pages/planChecks';
import type { SceneState } from '#/features/sceneConfig/pages/sceneState';
import { findNetworkScene } from '#/model/prepare/networkScene';
import { checkItemParams } from '#/model/scene/config/checkItems';
import { getNetworkType } from '#/model/scene/config/getNetworkType';
import { GUEST_WLAN_ID } from '#/model/scene/config/initNewItem';
import { activeItemsOf, IPTV_MARK, type SceneView } from '#/model/scene/config/SceneChange';
import { FREE_PORT } from '#/model/scene/config/SceneSwitch';
import type { IptvItem } from '#/model/scene/config/SceneWorkConfig';
import { IPTV_NAME, udfineItemStartId } from '#/model/scene/config/sceneDefaults';
import { allSceneList, type SceneListEntry } from '#/model/scene/sceneTables';
import { type Change, type Changes, type Context, inForm, type UserAction } from './Change';
import {
  CABLES,
  type Item,
  limited,
  listOf,
  mbps,
  PASSWORDS,
  pickFreePort,
  RATES,
  TAKEN_ADDRESSES,
  unused,
  VLANS,
  WIFIS,
} from './choices';
import { asCables, networkStateOf } from './networkState';

// The page "Set up all networks at once".

type Edit = (scene: SceneState) => (Omit<UserAction, 'save'> & { scene: SceneState }) | undefined;

/** Joins two changes that were made one after the other. */
const joined = (one: Partial<UserAction>, other: Omit<UserAction, 'save'>): Omit<UserAction, 'save'> => ({
  ...one,
  ...other,
  about: [...(one.about ?? []), ...other.about],
  resizes: [...(one.resizes ?? []), ...(other.resizes ?? [])],
  moves: [...(one.moves ?? []), ...(other.moves ?? [])],
  limits: { ...one.limits, ...other.limits },
  isForAll: one.isForAll || other.isForAll,
});

/**
 * Opens a project's scene, the form with all its settings. The user edits and applies it; after a failure he restores
 * the old values or edits more. `chosenScene` is the type that he chooses for a project without one.
 */
const openScene = async (context: Context, edit: Edit, chosenScene?: SceneListEntry) => {
  const { network } = context;
  const masterType = getNetworkType(network);
  await findNetworkScene(network, true);
  const sceneSelected = chosenScene?.key ?? network.networkScene ?? '';
  const source = { network, sceneSelected, masterType, isFirstEnter: false, hasScene: !chosenScene };
  const firstScene = edits.withNeededFlowControl(await loadScene(source, () => {}));
  const target = { network, sceneSelected, hasScene: !chosenScene, opsid: -1, isFirstEnter: false };
  const earlierScenes: SceneView[] = [];
  let lastAttempt: { scene: SceneState; action?: Omit<UserAction, 'save'> } = { scene: firstScene };
  return inForm(async () => {
    // After a failure, the user restores the old values or changes more.
    const isBack = !chosenScene && !!lastAttempt.action && context.pick([true, false]);
    const edited = isBack
      ? { scene: firstScene, description: 'all as it was', about: [], isBack: true as const, isRemade: true as const }
      : edit(lastAttempt.scene);
    if (!edited) return undefined;
    const { scene, ...newAction } = edited;
    const action = lastAttempt.action && !isBack ? joined(lastAttempt.action, newAction) : newAction;
    const nextScene = edits.withNeededFlowControl(scene);
    if (problemOf(nextScene, masterType)) return undefined;
    lastAttempt = { scene: nextScene, action };
    return {
      ...action,
      isPlan: true,
      ...(chosenScene && { purpose: chosenScene.nimboKey }),
      save: () => applyScene(target, nextScene, earlierScenes),
    };
  });
};

const passesEditor = (scene: SceneState, item: Item, oldBusiness?: Item) => {
  const otherBusinesses = activeItemsOf([...scene.wirelessList, ...scene.lineNetList]).filter(
    ({ key }) => key !== item.key,
  );
  const canSameVlan = oldBusiness?.vlan === item.vlan;
  const options = { canSetVlan1: true, wanVlanList: scene.wanVlanList, canSameVlan, oldBusiness };
  return checkItemParams(item, otherBusinesses, options).success;
};

const sceneAsItIs: Change = (context) =>
  openScene(context, (scene) => ({ scene, description: 'apply it as it is', about: [] }));

const sceneChosen: Change = (context) => {
  const chosenScene = context.pick(allSceneList.slice(1, 5));
  // Choosing a type also switches on loop protection at the edge switches.
  const about = Object.keys(networkStateOf(context.sim.world, context.network.lnid).guards);
  return openScene(context, (scene) => ({ scene, description: `as a ${chosenScene.key}`, about }), chosenScene);
};

const sceneAddWifi: Change = (context) =>
  openScene(context, (scene) => {
    const ssidName = unused(
      WIFIS,
      scene.wirelessList.map(({ wireCfg }) => wireCfg.ssidName),
    );
    if (!ssidName || !hasRoom(scene, 'ovra', 'wireless')) return undefined;
    const item = newWireless(scene);
    if (!item.wireCfg.wlanId) return undefined;
    const named = { ...item, workName: ssidName, wireCfg: { ...item.wireCfg, ssidName } };
    if (!passesEditor(scene, named)) return undefined;
    const description = `add the Wi-Fi ${ssidName}, VLAN ${item.vlan}`;
    return { scene: edits.putWifi(scene, named), description, about: [ssidName] };
  });

/** In the scene: gives a Wi-Fi another password, and perhaps another VLAN or a limit. */
const sceneEditWifi: Change = (context) =>
  openScene(context, (scene) => {
    const { pick } = context;
    const shownBusiness = pick(activeItemsOf(scene.wirelessList));
    if (!shownBusiness) return undefined;
    const { ssidName } = shownBusiness.wireCfg;
    const isGuests = Number(shownBusiness.wireCfg.wlanId) === GUEST_WLAN_ID;
    const rates = isGuests ? pick([undefined, ...RATES]) : undefined;
    const vlan = pick([undefined, ...VLANS]);
    const changedBusiness = {
      ...shownBusiness,
      wireCfg: { ...shownBusiness.wireCfg, ssidPassword: pick(PASSWORDS) },
      ...(vlan && { vlan }),
    };
    const newBusiness = rates ? limited(changedBusiness, rates) : changedBusiness;
    if (!passesEditor(scene, newBusiness, shownBusiness)) return undefined;
    const allBusinesses = activeItemsOf([...scene.wirelessList, ...scene.lineNetList]);
    return {
      scene: edits.putWifi(scene, newBusiness),
      description: `${ssidName}: ${listOf(['another password', vlan && `VLAN ${vlan}`, rates && `limit ${mbps(rates)}`])}`,
      about: [ssidName],
      ...(rates && {
        limits: { [ssidName]: rates },
        isForAll: !!limitQuestionFor(newBusiness, shownBusiness, allBusinesses),
      }),
    };
  });

/** Returns the scene with other addresses for a network, or undefined if its editor rejects them. */
const withRange = (scene: SceneState, shownBusiness: Item, range: Partial<Item['ipRange']>) => {
  const item = { ...shownBusiness, ipRange: { ...shownBusiness.ipRange, ...range } };
  if (!passesEditor(scene, item, shownBusiness)) return undefined;
  return item.workType === 'wireless'
    ? edits.putWifi(scene, item)
    : { ...scene, lineNetList: scene.lineNetList.map((business) => (business.keyId === item.keyId ? item : business)) };
};

const sceneResize: Change = (context) =>
  openScene(context, (scene) => {
    const allBusinesses = activeItemsOf([...scene.wirelessList, ...scene.lineNetList]);
    const shownBusiness = context.pick(allBusinesses.filter(({ vlan }) => vlan !== '1'));
    const ipNum = context.pick(['80', '120'].filter((one) => one !== shownBusiness?.ipRange.ipNum));
    const nextScene = shownBusiness && withRange(scene, shownBusiness, { ipNum });
    const vlan = Number(shownBusiness?.vlan);
    return (
      nextScene && { scene: nextScene, description: `VLAN ${vlan} gets ${ipNum} addresses`, about: [], resizes: [vlan] }
    );
  });

/** Gives a network new addresses, or some that another network may have. */
const sceneMove: Change = (context) =>
  openScene(context, (scene) => {
    const allBusinesses = activeItemsOf([...scene.wirelessList, ...scene.lineNetList]);
    const shownBusiness = context.pick(allBusinesses.filter(({ vlan }) => vlan !== '1'));
    const ipaddr = context.pick(['192.168.90.2', ...TAKEN_ADDRESSES.map((ip) => ip.replace(/1$/, '2'))]);
    const nextScene = shownBusiness && withRange(scene, shownBusiness, { ipaddr });
    const vlan = Number(shownBusiness?.vlan);
    return nextScene && { scene: nextScene, description: `VLAN ${vlan} gets ${ipaddr}`, about: [], moves: [vlan] };
  });

const sceneDelete: Change = (context) =>
  openScene(context, (scene) => {
    const allBusinesses = activeItemsOf([...scene.wirelessList, ...scene.lineNetList]);
    const item = context.pick(allBusinesses.filter(({ keyId }) => keyId >= udfineItemStartId));
    if (!item) return undefined;
    const name = item.workType === 'wireless' ? item.wireCfg.ssidName : asCables(item.workName);
    return { scene: edits.removeItem(scene, item), description: `delete ${name}`, about: [name] };
  });

/** Switches a Wi-Fi off at night, or always on. */
const sceneTimes: Change = (context) =>
  openScene(context, (scene) => {
    const wifis = activeItemsOf(scene.wirelessList);
    const shownBusiness = context.pick(wifis);
    if (!shownBusiness) return undefined;
    const day = { tmngtName: 'Day', tmmode: 'def', ssidTmngInfo: { day1: [{ start: '08:00', end: '18:00' }] } };
    const times = shownBusiness.tmngt ? [] : [{ wlanId: shownBusiness.wireCfg.wlanId, tmngt: day }];
    const about = wifis.map(({ wireCfg }) => wireCfg.ssidName);
    const description = `${shownBusiness.wireCfg.ssidName}: ${times.length ? 'by day' : 'always'}`;
    return { scene: edits.putWifiTimes(scene, times.length > 0, times), description, about, isThorough: true };
  });

/** In the scene: adds a wired network at a free port. */
const sceneAddCables: Change = (context) =>
  openScene(context, (scene) => {
    const workName = unused(
      CABLES,
      scene.networkVlanDhcpList.map(({ desc }) => desc ?? ''),
    );
    if (!workName || !hasRoom(scene, 'ovra', 'lineNet')) return undefined;
    const newWiredNetwork = { ...newWired(scene), workName };
    const allBusinesses = activeItemsOf([...scene.wirelessList, ...scene.lineNetList]);
    const place = pickFreePort(context, { ...scene, virtualDevList: [] }, newWiredNetwork.keyId, allBusinesses);
    if (!place || !passesEditor(scene, newWiredNetwork)) return undefined;
    const marks = place.take();
    const devSelected = marks.loqDevList.length ? marks.loqDevList : scene.gateWayInfo ? [scene.gateWayInfo] : [];
    const connectedNetwork = { ...newWiredNetwork, lineNetCfg: { hasSelectOnePort: true }, devSelected };
    const description = `add the wired network ${workName}, VLAN ${newWiredNetwork.vlan}, at ${place.name}`;
    return {
      scene: edits.putWiredNetwork(scene, connectedNetwork, marks),
      description,
      about: [asCables(workName)],
      takesPorts: true,
    };
  });

/** In the scene: switches television on, at a free port of the gateway and an access point. */
const sceneTelevision: Change = (context) =>
  openScene(context, (scene) => {
    const item = scene.applicationList.find(
      (application): application is IptvItem => application.key === 'iptv' && application.enable,
    );
    const freePorts = scene.vuPortSelected.flatMap((mark, index) =>
      mark === FREE_PORT && !scene.vuLinkTlDevPorts[index] ? [index] : [],
    );
    const port = context.pick(freePorts.reverse());
    const about = [asCables(IPTV_NAME)];
    const accessPoint = scene.allDeviceList.find(({ productType }) => productType === 'KIV');
    if (!item || item.isOpen || port === undefined || !accessPoint) return undefined;
    const vuPortSelected = scene.vuPortSelected.with(port, IPTV_MARK);
    const television = { ...item, isOpen: true, kivSelected: [accessPoint.serialNumber], vuPortSelected };
    const nextScene = edits.putTelevision(scene, television, scene.loqDevList);
    return { scene: nextScene, description: `television at LAN${port}`, about };
  });

export const allNetworks: Changes = {
  'all.nothing': sceneAsItIs,
  'all.chosen': sceneChosen,
  'all.addWifi': sceneAddWifi,
  'all.wifi': sceneEditWifi,
  'all.times': sceneTimes,
  'all.resize': sceneResize,
  'all.addresses': sceneMove,
  'all.addCables': sceneAddCables,
  'all.delete': sceneDelete,
  'all.television': sceneTelevision,
};
