import { I18n } from '#/core/text/I18n';
import type { SceneAttempt } from '#/model/scene/config/attempts';
import { nameOfBusiness } from '#/model/scene/config/initNewItem';
import { withPageIds } from '#/model/scene/config/presentScene';
import { collectPortsOf } from '#/model/scene/config/readiness';
import { activeItemsOf, type SceneView } from '#/model/scene/config/SceneChange';
import {
  FREE_PORT,
  portMarkOf,
  portsOf,
  type ScenePort,
  TAKEN_PORT,
  withPorts,
} from '#/model/scene/config/SceneSwitch';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { readSwitchPanels } from '#/model/scene/readSwitchPanels';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { readWifis } from './loadNoneGw';
import { changesAddresses } from './planChecks';
import { oldBusinessOf, type SceneState } from './sceneState';

/**
 * Reads the switches of a network without a gateway, and marks the ports that have got another VLAN since the page opened.
 * `sentNetworks`: the wired networks that the page has sent.
 */
const readPresentSwitches = async (network: NetworkRecord, scene: SceneState, sentNetworks: SceneBusinessItem[]) => {
  await collectPortsOf(network, scene.loqDevList);
  const panels = await readSwitchPanels(network);
  return scene.before.loqDevList.map((device) => {
    const panel = panels.find(({ serialNumber }) => serialNumber === device.serialNumber) ?? device;
    const presentPorts = portsOf(panel);
    return withPorts({ ...device, loqVlanMode: panel.loqVlanMode }, (port): ScenePort => {
      const vlan = Number(presentPorts.find((otherPort) => otherPort.port === port.port)?.vlan) || 1;
      if (vlan === (Number(port.vlan) || 1)) return port;
      const owner = sentNetworks.find((item) => item.vlan === `${vlan}`);
      const otherMark = vlan > 1 ? TAKEN_PORT : FREE_PORT;
      return { ...port, vlan, portSelectStatus: owner ? portMarkOf(owner) : otherMark };
    });
  });
};

/** Reads what a network without a gateway has now. Its ports are read only if this page changes some, or may have done so. */
export const readPresentNoneGw = async (network: NetworkRecord, scene: SceneState, attempts: SceneAttempt[]) => {
  const { before } = scene;
  const wifis = scene.canAddSsid ? withPageIds(await readWifis(network), scene, attempts) : [];
  const knownWifis = [...before.wirelessList, ...attempts.flatMap(({ wirelessList }) => wirelessList)];
  // The devices tell only these three fields. The rest is as the page had it.
  const wirelessList = wifis.map((wifi): SceneBusinessItem => {
    const { vlan, wireCfg, tmngt } = wifi;
    return { ...(knownWifis.find(({ keyId }) => keyId === wifi.keyId) ?? wifi), vlan, wireCfg, tmngt };
  });
  // The newest comes first: if two attempts have used the same VLAN, its ports belong to the later network.
  const sentNetworks = attempts.toReversed().flatMap((attempt) => activeItemsOf(attempt.lineNetList));
  const readsPorts = scene.canAddLineNet && (attempts.length > 0 || changesAddresses(scene));
  const loqDevList = readsPorts ? await readPresentSwitches(network, scene, sentNetworks) : before.loqDevList;
  // The switches don't tell names of wired networks. One is there if a port is marked as its own.
  const marks = loqDevList.flatMap(portsOf).map(({ portSelectStatus }) => portSelectStatus);
  const lineNetList = sentNetworks.filter((item) => marks.includes(portMarkOf(item)));
  return { ...before, wirelessList, lineNetList, loqDevList };
};

/** Returns a text if the user gives a network the VLAN that another user has given to a port since the page opened. */
export const joinedTextOf = (plan: SceneState, opened: SceneView) => {
  const vlansIn = ({ loqDevList }: SceneView) =>
    loqDevList.flatMap(portsOf).flatMap((port) => (port.portSelectStatus === TAKEN_PORT ? `${port.vlan}` : []));
  const oldVlans = vlansIn(opened);
  const newVlans = vlansIn(plan.before).filter((vlan) => !oldVlans.includes(vlan));
  const item = activeItemsOf([...plan.wirelessList, ...plan.lineNetList]).find(
    (business) => newVlans.includes(business.vlan) && oldBusinessOf(plan, business)?.vlan !== business.vlan,
  );
  if (!item) return undefined;
  const { vlan } = item;
  return I18n.t('pageSceneConfig.vlanIdCannotRepeated', { name: nameOfBusiness(item), other: `VLAN ${vlan}`, vlan });
};
