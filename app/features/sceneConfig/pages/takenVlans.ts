import { newItemBeside, withVlan } from '#/model/scene/config/initNewItem';
import { takenVlansIn } from '#/model/scene/config/meanwhile';
import { allBusinessesOf, type Business } from '#/model/scene/config/SceneChange';
import type { SceneVlanDhcpConf } from '#/model/scene/config/SceneCloudConfig';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { rangeInsteadOfTaken } from '../editors/address/freeAddresses';
import { oldBusinessOf } from './edits';
import type { StepName } from './SceneSteps';
import type { SceneState } from './sceneState';

const isWifiOrWired = (business: Business): business is SceneBusinessItem => 'workType' in business;

/**
 * Returns the VLANs that other users have added since the page opened, and what this user has put into them, in the
 * order of the VLANs.
 */
const findTaken = (scene: SceneState, currentVlans: SceneVlanDhcpConf[]) => {
  const oldBusinesses = allBusinessesOf(scene.before);
  const movedBusinesses = allBusinessesOf(scene).filter(
    ({ keyId, vlan }) => !oldBusinesses.some((business) => business.keyId === keyId && business.vlan === vlan),
  );
  const unseenVlans = takenVlansIn(currentVlans, scene.networkVlanDhcpList);
  const businesses = unseenVlans.flatMap(({ vlanId }) => movedBusinesses.filter(({ vlan }) => vlan === `${vlanId}`));
  return { unseenVlans, businesses };
};

/** Returns the step in which the user can choose another number instead of a VLAN that another user has taken. */
export const stepForTakenVlan = (scene: SceneState, currentVlans: SceneVlanDhcpConf[]): StepName => {
  const [business] = findTaken(scene, currentVlans).businesses;
  if (!business || !isWifiOrWired(business)) return 'application';
  return business.workType === 'wireless' ? 'wireless' : 'wired';
};

/** Whether a Wi-Fi or wired network is new, and still has the VLAN that the page has proposed for it. */
const hasProposedVlan = (scene: SceneState, business: SceneBusinessItem) =>
  business.vlan === `${business.keyId}` && !oldBusinessOf(scene, business);

/**
 * Returns the plan with unused addresses for the networks whose VLAN and addresses another user has taken since the page
 * opened. Those with a proposed VLAN get an unused one, too, unless the page asks the user for it (`asksForVlan`). He
 * always has to replace a number that he has chosen himself.
 */
export const withoutTakenAddresses = (
  scene: SceneState,
  currentVlans: SceneVlanDhcpConf[],
  asksForVlan: boolean,
): SceneState => {
  const { unseenVlans, businesses } = findTaken(scene, currentVlans);
  let nextScene = scene;
  for (const business of businesses.filter(isWifiOrWired)) {
    const existingNetworks = { ...nextScene, vlans: [...scene.networkVlanDhcpList, ...unseenVlans] };
    const ipRange = rangeInsteadOfTaken(business, unseenVlans, existingNetworks) ?? business.ipRange;
    const getsVlan = !asksForVlan && hasProposedVlan(scene, business);
    const vlan = getsVlan ? newItemBeside(business.workType, existingNetworks).vlan : business.vlan;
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
