import { applyNoneGw } from '#/features/sceneConfig/pages/applyScene';
import * as edits from '#/features/sceneConfig/pages/edits';
import { loadNoneGw } from '#/features/sceneConfig/pages/loadNoneGw';
import { freeWlanId } from '#/features/sceneConfig/pages/openItem';
import type { SceneState } from '#/features/sceneConfig/pages/sceneState';
import type { SceneAttempt } from '#/model/scene/config/attempts';
import { checkItemParams } from '#/model/scene/config/checkItems';
import { newItemBeside } from '#/model/scene/config/initNewItem';
import { activeItemsOf } from '#/model/scene/config/SceneChange';
import { libraryDevices } from '../faultInjection/places';
import { type Change, type Changes, type Context, inForm, type UserAction } from './Change';
import { CABLES, type Item, listOf, PASSWORDS, pickFreePort, unused, VLANS, WIFIS } from './choices';

// The page that sets up all networks of a project without a gateway.

type Edit = (scene: SceneState) => (Omit<UserAction, 'save'> & { scene: SceneState }) | undefined;

/**
 * Opens the scene of a project without a gateway. The user edits and applies it; after a failure he may restore the old
 * values.
 */
const openScene = async ({ sim, network, pick }: Context, edit: Edit): Promise<UserAction | undefined> => {
  const deviceList = libraryDevices(sim.world);
  const source = { network, sceneSelected: 'office', deviceList, isFirstEnter: false };
  const firstScene = await loadNoneGw(source, () => {});
  const earlierAttempts: SceneAttempt[] = [];
  return inForm(async () => {
    const isBack = earlierAttempts.length > 0 && pick([true, false]);
    const edited = isBack
      ? { scene: firstScene, description: 'all as it was', about: [], isRemade: true as const }
      : edit(firstScene);
    if (!edited) return undefined;
    const { scene, ...action } = edited;
    const save = () => applyNoneGw({ network, sceneSelected: 'office', opsid: -1 }, scene, earlierAttempts);
    // The first step sets the project's type.
    return { ...action, purpose: 'SMB', save };
  });
};

const isRight = (item: Item, { wirelessList, lineNetList }: SceneState) => {
  const otherBusinesses = activeItemsOf([...wirelessList, ...lineNetList]).filter(({ keyId }) => keyId !== item.keyId);
  return checkItemParams(item, otherBusinesses, { canSetVlan1: true, needSetIp: false }).success;
};

/** Adds a Wi-Fi in a random VLAN to a project without a gateway. */
const addWifi: Change = (context) =>
  openScene(context, (scene) => {
    const ssidName = unused(
      WIFIS,
      scene.wirelessList.map(({ wireCfg }) => wireCfg.ssidName),
    );
    const wlanId = freeWlanId(scene);
    if (!ssidName || !wlanId) return undefined;
    const proposedBusiness = newItemBeside('wireless', { ...scene, vlans: [], wanVlanList: [] });
    const vlan = context.pick(['1', ...VLANS]);
    const wireCfg = { wlanId, ssidName, ssidPassword: PASSWORDS[0] ?? '' };
    const business = {
      ...proposedBusiness,
      workName: ssidName,
      vlan,
      wireCfg,
      ipRange: { ...proposedBusiness.ipRange, ipaddr: '' },
    };
    if (!isRight(business, scene)) return undefined;
    return {
      scene: edits.putWifi(scene, business),
      description: `add the Wi-Fi ${ssidName}, VLAN ${vlan}`,
      about: [ssidName],
    };
  });

const wifi: Change = (context) =>
  openScene(context, (scene) => {
    const shownBusiness = context.pick(activeItemsOf(scene.wirelessList));
    if (!shownBusiness) return undefined;
    const vlan = context.pick([undefined, ...VLANS]);
    const { ssidName } = shownBusiness.wireCfg;
    const wireCfg = { ...shownBusiness.wireCfg, ssidPassword: context.pick(PASSWORDS) };
    const item = { ...shownBusiness, wireCfg, ...(vlan && { vlan }) };
    if (!isRight(item, scene)) return undefined;
    const description = `${ssidName}: ${listOf(['another password', vlan && `VLAN ${vlan}`])}`;
    return { scene: edits.putWifi(scene, item), description, about: [ssidName] };
  });

const remove: Change = (context) =>
  openScene(context, (scene) => {
    const item = context.pick(activeItemsOf(scene.wirelessList).slice(1));
    const { ssidName } = item?.wireCfg ?? {};
    return item && ssidName
      ? { scene: edits.removeItem(scene, item), description: `delete ${ssidName}`, about: [ssidName] }
      : undefined;
  });

const addCables: Change = (context) =>
  openScene(context, (scene) => {
    const workName = context.pick(CABLES);
    const proposed = newItemBeside('lineNet', { ...scene, vlans: [], wanVlanList: [] });
    const item = { ...proposed, workName, ipRange: { ...proposed.ipRange, ipaddr: '' } };
    const place = pickFreePort(context, { ...scene, virtualDevList: [] }, item.keyId, []);
    if (!place || !isRight(item, scene)) return undefined;
    const marks = place.take();
    const taken = { ...item, lineNetCfg: { hasSelectOnePort: true }, devSelected: marks.loqDevList };
    const description = `add the wired network ${workName}, VLAN ${item.vlan}, at ${place.name}`;
    return { scene: edits.putWiredNetwork(scene, taken, marks), description, about: [] };
  });

export const noGateway: Changes = {
  'plain.addWifi': addWifi,
  'plain.wifi': wifi,
  'plain.delete': remove,
  'plain.addCables': addCables,
};
