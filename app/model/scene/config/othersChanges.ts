import { hasLanPort, hasSwitchPort } from './changedPorts';
import { isDefaultVlan } from './cloudVlans';
import { isChanged, mergeBusiness, mergeValue } from './mergeBusiness';
import { lanPortMarksOf } from './portMarks';
import { activeItemsOf, applicationOf, type SceneChange, type SceneView, televisionOf } from './SceneChange';
import type { SceneVlanDhcpConf } from './SceneCloudConfig';
import { FREE_PORT, portMarkOf, portsOf, type ScenePort, type SceneSwitch, withPorts } from './SceneSwitch';
import type { SceneBusinessItem } from './SceneWorkConfig';
import { IPTV_NAME } from './sceneDefaults';
import { currentWifisOf, currentWiredNetworksOf } from './transNimboConfigToWorkConfig';

// Takes over what other users have changed since the scene's page opened, as `mergeBusiness.ts` says. `shownVlans` are
// the VLANs at that time.

/** Returns the Wi-Fis that the network has now, with the ids of the plan. */
export const currentWifisIn = ({ before, after, current }: SceneChange): SceneBusinessItem[] =>
  currentWifisOf(current, before.wirelessList, [...before.lineNetList, ...after.wirelessList, ...after.lineNetList]);

/** Returns the wired networks that the network has now, with the ids of the plan. */
export const currentWiredNetworksIn = ({ before, after, current }: SceneChange): SceneBusinessItem[] =>
  currentWiredNetworksOf(current, before.lineNetList, [
    ...before.wirelessList,
    ...after.wirelessList,
    ...after.lineNetList,
  ]);

/** Returns the applications, with television in the VLAN that it has now. */
export const withCurrentTelevision = (
  applications: SceneView['applicationList'],
  currentVlans: SceneVlanDhcpConf[],
): SceneView['applicationList'] => {
  const vlan = currentVlans.find(({ desc }) => desc === IPTV_NAME)?.vlanId;
  return vlan ? applications.map((item) => (item.key === 'iptv' ? { ...item, vlan: `${vlan}` } : item)) : applications;
};

/**
 * Returns the change with other users' changes of the Wi-Fis, wired networks and television that the page has shown.
 */
export const withOthersNetworks = (change: SceneChange): SceneChange => {
  const { before, after, current } = change;
  const oldTelevision = televisionOf(before);
  const isTelevisionUnmoved = !!oldTelevision && televisionOf(after)?.vlan === oldTelevision.vlan;
  const currentBusinesses = [...currentWifisIn(change), ...currentWiredNetworksIn(change)];
  const findIn = (businesses: SceneBusinessItem[], { keyId }: SceneBusinessItem) =>
    businesses.find((business) => business.keyId === keyId);
  const oldBusinesses = activeItemsOf([...before.wirelessList, ...before.lineNetList]);
  const takeOver = (businesses: SceneBusinessItem[]) =>
    businesses.flatMap((business) => {
      const oldBusiness = findIn(oldBusinesses, business);
      if (!oldBusiness) return business;
      const currentBusiness = findIn(currentBusinesses, business);
      if (!currentBusiness) return [];
      return isChanged(currentBusiness, oldBusiness) ? mergeBusiness(oldBusiness, business, currentBusiness) : business;
    });
  const withCurrent = (view: SceneView): SceneView => ({
    ...view,
    wirelessList: takeOver(view.wirelessList),
    lineNetList: takeOver(view.lineNetList),
    applicationList:
      view === before || isTelevisionUnmoved
        ? withCurrentTelevision(view.applicationList, current.vlans)
        : view.applicationList,
  });
  return { ...change, before: withCurrent(before), after: withCurrent(after) };
};

/** Returns the VLAN of a port besides the default one. */
const vlanOfPort = (vlans: SceneVlanDhcpConf[], isIn: (vlan: SceneVlanDhcpConf) => boolean) =>
  vlans.find((vlan) => !isDefaultVlan(vlan.vlanId) && isIn(vlan))?.vlanId;

/**
 * Returns the change with the ports that other users have given to another network, or freed. Its wired networks have to
 * be those of now.
 */
export const withOthersPorts = (change: SceneChange, shownVlans: SceneVlanDhcpConf[]): SceneChange => {
  const { before, after, current } = change;
  const hasTelevision = current.vlans.some(({ desc }) => desc === IPTV_NAME);
  const television = hasTelevision ? applicationOf(before, 'iptv') : undefined;
  const businesses = [...activeItemsOf(before.lineNetList), ...(television ? [television] : [])];
  const isChangedPort = (isIn: (vlan: SceneVlanDhcpConf) => boolean) =>
    vlanOfPort(current.vlans, isIn) !== vlanOfPort(shownVlans, isIn);
  /** The user may take a port that has become free. */
  const markAfter = (oldMark = FREE_PORT, newMark = FREE_PORT, currentMark = FREE_PORT) =>
    currentMark === FREE_PORT && newMark !== oldMark ? newMark : mergeValue(oldMark, newMark, currentMark);

  const takeOver = (device: SceneSwitch): SceneSwitch => {
    const oldDevice = before.loqDevList.find(({ serialNumber }) => serialNumber === device.serialNumber);
    return withPorts(device, (port): ScenePort => {
      const isIn = hasSwitchPort(device, port.port);
      if (!isChangedPort(isIn)) return port;
      const vlan = vlanOfPort(current.vlans, isIn) ?? 1;
      const business = businesses.find((otherBusiness) => otherBusiness.vlan === `${vlan}`);
      const oldPort = oldDevice && portsOf(oldDevice).find((otherPort) => otherPort.port === port.port);
      const currentMark = business && portMarkOf(business);
      return {
        ...port,
        vlan,
        portSelectStatus: markAfter(oldPort?.portSelectStatus, port.portSelectStatus, currentMark),
      };
    });
  };
  const lanMarks = lanPortMarksOf(before, current.vlans, after.vuPortSelected.length);
  const takeOverLan = (marks: number[]) =>
    marks.map((mark, position) =>
      isChangedPort(hasLanPort(position)) ? markAfter(before.vuPortSelected[position], mark, lanMarks[position]) : mark,
    );
  const withCurrent = (view: SceneView): SceneView => ({
    ...view,
    loqDevList: view.loqDevList.map(takeOver),
    vuPortSelected: takeOverLan(view.vuPortSelected),
  });
  return { ...change, before: withCurrent(before), after: withCurrent(after) };
};

/** Whether another user has given a wired network further ports. */
export const hasNewPorts = (
  oldNetwork: SceneBusinessItem,
  currentNetwork: SceneBusinessItem,
  currentVlans: SceneVlanDhcpConf[],
  shownVlans: SceneVlanDhcpConf[],
): boolean => {
  const portsIn = (vlans: SceneVlanDhcpConf[], { vlan }: SceneBusinessItem) => {
    const { swPortList, vuVlanPortList } = vlans.find(({ vlanId }) => `${vlanId}` === vlan) ?? {};
    const switchPorts = (swPortList ?? []).flatMap(({ sn, list }) => (list ?? []).map((port) => `${sn} ${port}`));
    const lanPorts = (vuVlanPortList?.[0]?.port ?? []).flatMap((mark, position) =>
      `${mark}` === '-1' ? [`LAN ${position}`] : [],
    );
    return [...switchPorts, ...lanPorts];
  };
  const shownPorts = portsIn(shownVlans, oldNetwork);
  return portsIn(currentVlans, currentNetwork).some((port) => !shownPorts.includes(port));
};
