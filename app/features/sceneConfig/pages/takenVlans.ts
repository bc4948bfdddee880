import { newItemBeside, withVlan } from '#/model/scene/config/initNewItem';
import { takenVlansIn } from '#/model/scene/config/meanwhile';
import { allBusinessesOf, type Business } from '#/model/scene/config/SceneChange';
import type { SceneVlanDhcpConf } from '#/model/scene/config/SceneCloudConfig';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { rangeInsteadOfTaken } from '../editors/address/freeAddresses';
import type { StepName } from './SceneSteps';
import type { SceneState } from './sceneState';

const isWifiOrWired = (business: Business): business is SceneBusinessItem => 'workType' in business;

/**
 * Returns the VLANs that other users have added since the page opened, and what this user has put into them, in the
 * order of the VLANs. `shownVlans`: the VLANs when the page opened.
 */
const findTaken = (scene: SceneState, currentVlans: SceneVlanDhcpConf[], shownVlans: SceneVlanDhcpConf[]) => {
  const oldBusinesses = allBusinessesOf(scene.before);
  const movedBusinesses = allBusinessesOf(scene).filter(
    ({ keyId, vlan }) => !oldBusinesses.some((business) => business.keyId === keyId && business.vlan === vlan),
  );
  const unseenVlans = takenVlansIn(currentVlans, shownVlans);
  const businesses = unseenVlans.flatMap(({ vlanId }) => movedBusinesses.filter(({ vlan }) => vlan === `${vlanId}`));
  return { unseenVlans, businesses };
};

/** Returns the step with the network whose VLAN another user has taken, or undefined without one. */
export const stepForTakenVlan = (scene: SceneState, currentVlans: SceneVlanDhcpConf[]): StepName | undefined => {
  const [business] = findTaken(scene, currentVlans, scene.networkVlanDhcpList).businesses;
  if (!business) return undefined;
  if (!isWifiOrWired(business)) return 'application';
  return business.workType === 'wireless' ? 'wireless' : 'wired';
};

/**
 * Returns the plan with an unused VLAN for each Wi-Fi and wired network whose VLAN another user has taken since the page
 * opened, and with unused addresses if he has taken these, too. `shownVlans`: the VLANs when the page opened.
 */
export const withFreeVlans = (
  scene: SceneState,
  currentVlans: SceneVlanDhcpConf[],
  shownVlans = scene.networkVlanDhcpList,
): SceneState => {
  const { unseenVlans, businesses } = findTaken(scene, currentVlans, shownVlans);
  let nextScene = scene;
  for (const business of businesses.filter(isWifiOrWired)) {
    const existingNetworks = { ...nextScene, vlans: [...shownVlans, ...unseenVlans] };
    const { vlan } = newItemBeside(business.workType, existingNetworks);
    const ipRange = rangeInsteadOfTaken(business, unseenVlans, existingNetworks) ?? business.ipRange;
    const move = (item: SceneBusinessItem) =>
      item.keyId === business.keyId ? withVlan({ ...item, ipRange }, vlan) : item;
    nextScene = {
      ...nextScene,
      wirelessList: nextScene.wirelessList.map(move),
      lineNetList: nextScene.lineNetList.map(move),
    };
  }
  return nextScene;
};
