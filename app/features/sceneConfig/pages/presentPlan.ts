import { hasSwitchPort, switchPortMarkOf } from '#/model/scene/config/changedPorts';
import { staysOnOffer, withVlan } from '#/model/scene/config/initNewItem';
import { type PlanConflict, WifiConflict } from '#/model/scene/config/meanwhile';
import { isChanged, isReplaced, mergeBusiness } from '#/model/scene/config/mergeBusiness';
import {
  currentWifisIn,
  currentWiredNetworksIn,
  hasNewPorts,
  withCurrentTelevision,
  withOthersPorts,
} from '#/model/scene/config/othersChanges';
import { type Business, type SceneChange, televisionOf } from '#/model/scene/config/SceneChange';
import { FREE_PORT, portMarkOf, type ScenePort, withPorts } from '#/model/scene/config/SceneSwitch';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import type { FreePlace } from '#/model/scene/config/takenPlaces';
import { withCurrentWifis } from './currentWifis';
import { inUse, withFreshPorts, withoutPortsOf } from './edits';
import { TAKEN_PORT } from './loadNoneGw';
import { noneGwWifisOf } from './noneGwVlans';
import type { StepName } from './SceneSteps';
import type { SceneState } from './sceneState';

type Configuration = SceneChange['current'];

const findItem = (items: SceneBusinessItem[], { keyId }: SceneBusinessItem) =>
  items.find((item) => item.keyId === keyId);

/** Returns the marks of the plan's ports, with those that the wired networks with these `marks` have now. */
const withPortsOf = (marks: number[], { before, after }: Pick<SceneChange, 'before' | 'after'>) => {
  const markAfter = (currentMark = FREE_PORT, mark = FREE_PORT) => (marks.includes(currentMark) ? currentMark : mark);
  return {
    loqDevList: after.loqDevList.map((device) =>
      withPorts(device, (port): ScenePort => {
        const portSelectStatus = markAfter(switchPortMarkOf(before, device, port.port), port.portSelectStatus);
        return { ...port, portSelectStatus };
      }),
    ),
    vuPortSelected: after.vuPortSelected.map((mark, position) => markAfter(before.vuPortSelected[position], mark)),
  };
};

/**
 * Returns the plan with the wired networks and ports that the network has now. The user's changes stay where nobody else
 * has changed the same.
 */
const withCurrentCables = (scene: SceneState, current: Configuration): SceneState => {
  const { before, networkVlanDhcpList: shownVlans } = scene;
  const activeNetworks = currentWiredNetworksIn({ before, after: scene, current });
  const offeredNetworks = before.lineNetList
    .filter((network) => staysOnOffer(network) && !findItem(activeNetworks, network))
    .map((network): SceneBusinessItem => ({ ...network, isOpen: false }));
  const currentNetworks = [...activeNetworks, ...offeredNetworks];
  const isUnseen = (network: SceneBusinessItem, oldNetwork: SceneBusinessItem) =>
    isChanged(network, oldNetwork) || hasNewPorts(oldNetwork, network, current.vlans, shownVlans);

  const plannedNetworks = scene.lineNetList.flatMap((network) => {
    const oldNetwork = findItem(before.lineNetList, network);
    if (!oldNetwork) return network;
    const currentNetwork = findItem(currentNetworks, network);
    if (!currentNetwork) return [];
    const isAddedByOthers = !oldNetwork.isOpen && currentNetwork.isOpen;
    const isDeleted = oldNetwork.isOpen && !network.isOpen;
    const isOther = isDeleted ? isUnseen(currentNetwork, oldNetwork) : isReplaced(oldNetwork, network, currentNetwork);
    return isAddedByOthers || isOther ? currentNetwork : mergeBusiness(oldNetwork, network, currentNetwork);
  });
  const unseenNetworks = currentNetworks.filter((network) => {
    const oldNetwork = findItem(before.lineNetList, network);
    return !findItem(plannedNetworks, network) && (!oldNetwork || isUnseen(network, oldNetwork));
  });
  const lineNetList = [...plannedNetworks, ...unseenNetworks];

  const withoutGoneNetworks = scene.lineNetList
    .filter((network) => !findItem(inUse(lineNetList), network))
    .reduce(withoutPortsOf, scene);
  const change = withOthersPorts(
    { before: { ...before, lineNetList: currentNetworks }, after: { ...withoutGoneNetworks, lineNetList }, current },
    shownVlans,
  );
  const returnedMarks = inUse(lineNetList)
    .filter((network) => !findItem(inUse(scene.lineNetList), network))
    .map(portMarkOf);
  const { loqDevList, vuPortSelected } = withPortsOf(returnedMarks, change);
  const ports = { loqDevList, vuPortSelected, networkVlanDhcpList: current.vlans };
  return withFreshPorts({ ...scene, ...ports, lineNetList, before: change.before });
};

/** Returns the step in which the user sees what another user has changed. */
export const stepOfConflict = (scene: SceneState, error: PlanConflict): StepName => {
  if (error instanceof WifiConflict || error.arrivedPlan) return 'wireless';
  const hasPlace = ({ keyId }: Business) => error.places?.some((place) => place.keyId === keyId);
  if (scene.wirelessList.some(hasPlace)) return 'wireless';
  const television = televisionOf(scene);
  return television && hasPlace(television) ? 'application' : 'wired';
};

/** Returns the plan with the VLANs and addresses that its networks get instead of taken ones. */
const withPlaces = (scene: SceneState, places: FreePlace[] = []): SceneState => {
  const move = <T extends Business>(item: T): T => {
    const place = places.find(({ keyId }) => keyId === item.keyId);
    return place ? { ...withVlan(item, place.vlan), ipRange: place.ipRange } : item;
  };
  return {
    ...scene,
    wirelessList: scene.wirelessList.map(move),
    lineNetList: scene.lineNetList.map(move),
    applicationList: scene.applicationList.map((item) => (item.key === 'iptv' ? move(item) : item)),
  };
};

/**
 * Returns the plan with everything that the network has now, and the user's changes that don't contradict it. The next
 * try compares with that, so what the user applies then is his decision.
 */
export const withPresentPlan = (scene: SceneState, error: PlanConflict): SceneState => {
  const { current, arrivedPlan, places } = error;
  // A new network gets the whole plan, whatever it has now.
  if (!current) return withPlaces(scene, places);
  const { wirelessList, lineNetList, loqDevList, vuPortSelected, ...view } = arrivedPlan ?? scene.before;
  const applicationList = withCurrentTelevision(view.applicationList, current.vlans);
  const before = { wirelessList, lineNetList, applicationList, loqDevList, vuPortSelected };
  const isTelevisionMoved = televisionOf(scene)?.vlan !== televisionOf({ ...before, ...view })?.vlan;
  const plan = isTelevisionMoved
    ? scene
    : { ...scene, applicationList: withCurrentTelevision(scene.applicationList, current.vlans) };
  const currentWifis = currentWifisIn({ before, after: plan, current });
  const nextScene = withCurrentWifis({ ...plan, before }, currentWifis);
  return withCurrentCables(withPlaces(nextScene, places), current);
};

/** The same for a network without a gateway. The page shows only which of its ports are taken. */
export const withPresentNoneGwPlan = (scene: SceneState, error: PlanConflict): SceneState => {
  const { current, arrivedPlan, places } = error;
  if (!current) return scene;
  const { wirelessList } = arrivedPlan ?? scene.before;
  const withWifis = withCurrentWifis({ ...scene, before: { ...scene.before, wirelessList } }, noneGwWifisOf(current));
  const nextScene = withPlaces(withWifis, places);
  const loqDevList = nextScene.loqDevList.map((device) =>
    withPorts(device, (port): ScenePort => {
      const vlan = current.vlans.find(hasSwitchPort(device, port.port))?.vlanId ?? port.vlan;
      const isOwn = nextScene.lineNetList.some(
        (network) => portMarkOf(network) === port.portSelectStatus && network.vlan === `${vlan}`,
      );
      const isTakenByOthers = Number(vlan) > 1 && Number(vlan) !== Number(port.vlan) && !isOwn;
      return isTakenByOthers ? { ...port, vlan, portSelectStatus: TAKEN_PORT } : port;
    }),
  );
  const before = arrivedPlan ? { ...nextScene.before, loqDevList } : nextScene.before;
  return withFreshPorts({ ...nextScene, before, loqDevList });
};
