import { DEVICE_FACTORY_PASSWORD } from '#/core/deviceAccount';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import type { BridgeDevice, BridgeGroup, BridgePlacement, BridgeProject, BridgeRole } from './BridgeProject';
import {
  createBridgeItem,
  deleteBridgeProject,
  findBridgeItem,
  isExstsProjectByName,
  listBridgeItem,
  submitBridgeChange,
} from './bridgeProjects';
import { addDevice } from './bridgeStatistics';

// The projects of older bridges, their groups and bridges. Changes are stored at once and return 0, or -1 if the
// project, group or bridge is missing.

const DONE = 0;
const MISSING = -1;

type Id = string | null | undefined;

const exists = ({ isDelete }: { isDelete?: boolean }) => !isDelete;
const groupsOf = (projectId: Id): BridgeGroup[] => findBridgeItem(projectId)?.groups ?? [];
/** Returns the group with this id, without an id all groups. */
const groupsWithId = (groups: BridgeGroup[], groupId: Id) =>
  groups.filter((group) => exists(group) && (!groupId || group.groupId === groupId));

export const newGroup = (groupId: string, groupName: string, devices: BridgeDevice[] = []): BridgeGroup => {
  const now = Date.now();
  return { groupId, groupName, createTime: now, lstMTime: now, isDelete: false, devices };
};

/** Creates a project with its first group. Returns null, or why it failed. */
export const nbDbAddBridgeProject = (
  projectId: string,
  projectName: string,
  groupId: string,
  groupName: string,
): string | null => {
  if (isExstsProjectByName(projectName)) return I18n.t('netBridgeMng.existSameProject');
  const project = createBridgeItem(projectName, projectId, [newGroup(groupId, groupName)]);
  return project ? null : I18n.t('netBridgeMng.createProjectFail');
};

export const nbDbdeleteProject = (projectId: string): void => deleteBridgeProject(projectId);

export const nbDbGetGroupsByProject = (projectId: Id): BridgeGroup[] => groupsOf(projectId).filter(exists);

export const nbDbGetGroup = (projectId: Id, groupId: Id): BridgeGroup | null =>
  nbDbGetGroupsByProject(projectId).find((group) => group.groupId === groupId) ?? null;

export const nbDbGetGroupByGroupName = (projectId: Id, groupName: string): BridgeGroup | null =>
  nbDbGetGroupsByProject(projectId).find((group) => group.groupName === groupName) ?? null;

export const nbDbGetGroupNumberByProject = (projectId: Id): number => nbDbGetGroupsByProject(projectId).length;

/** Stores what `change` makes of a project's groups. If that is undefined, nothing changes. */
const changeGroups = (projectId: Id, change: (groups: BridgeGroup[]) => BridgeGroup[] | undefined) => {
  const project = findBridgeItem(projectId);
  const groups = project && change(project.groups ?? []);
  if (!groups) return MISSING;
  submitBridgeChange({ lnid: project.lnid, groups });
  return DONE;
};

export const nbDbAddGroup = (projectId: Id, groupId: string, groupName: string) =>
  changeGroups(projectId, (groups) => [...groups, newGroup(groupId, groupName)]);

export const nbDbUpdateGrouptName = (projectId: Id, groupId: string, groupName: string) =>
  changeGroups(projectId, (groups) => {
    const group = groups.find((otherGroup) => otherGroup.groupId === groupId);
    if (!group) return undefined;
    group.groupName = groupName;
    group.lstMTime = Date.now();
    return groups;
  });

/** Deletes its bridges, too. */
export const nbDbDeleteGroup = (projectId: Id, { groupId }: Pick<BridgeGroup, 'groupId'>) =>
  changeGroups(projectId, (groups) => groups.filter((group) => group.groupId !== groupId));

/** Returns the bridges of one group, without its id those of the whole project. */
export const nbDbgetDeviceByProjectId = (projectId: Id, groupId?: Id): BridgeDevice[] =>
  groupsWithId(groupsOf(projectId), groupId).flatMap(({ devices }) => devices.filter(exists));

export const nbDbGetDeviceNumberByProject = (projectId: Id, groupId: Id, role: BridgeRole): number =>
  nbDbgetDeviceByProjectId(projectId, groupId).filter((device) => device.role === role).length;

const bridgesIn = ({ groups, lnid, networkName }: BridgeProject, wantedGroupId: Id, mac: string) =>
  groupsWithId(groups ?? [], wantedGroupId).flatMap(({ groupId, groupName, devices }) =>
    devices
      .filter((device) => device.mac === mac && exists(device))
      .map((device) => ({ ...device, lnid, networkName, groupId, groupName })),
  );

/**
 * Returns a copy of a bridge's record with its project and group. Without ids, searches everywhere. If the bridge is in
 * several places, as earlier versions allowed, the opened project and group come first.
 */
export const nbDbGetDevice = (projectId: Id, groupId: Id, mac: string): (BridgeDevice & BridgePlacement) | null => {
  const projects = projectId ? [findBridgeItem(projectId)] : listBridgeItem();
  const foundBridges = projects.flatMap((project) => (project ? bridgesIn(project, groupId, mac) : []));
  const { BridgeProjectId, BridgeGroupId } = store.getState().app;
  const bridgesOfProject = foundBridges.filter(({ lnid }) => lnid === BridgeProjectId);
  return (
    bridgesOfProject.find((bridge) => bridge.groupId === BridgeGroupId) ??
    bridgesOfProject[0] ??
    foundBridges[0] ??
    null
  );
};

/** Removes the bridge's project and group, which are never stored with it. */
const withoutPlacement = <T extends Partial<BridgePlacement>>({
  lnid: _lnid,
  networkName: _networkName,
  groupId: _groupId,
  groupName: _groupName,
  ...device
}: T) => device;

/**
 * Changes the given fields of an older wireless bridge in the phone's store. Without `projectId`, looks for the bridge
 * in all projects.
 */
export const nbDbUpdateDevice = (
  projectId: Id,
  groupId: Id,
  device: Partial<BridgeDevice & BridgePlacement> & Pick<BridgeDevice, 'mac'>,
) => {
  const placement = projectId ? { lnid: projectId, groupId } : nbDbGetDevice(null, groupId, device.mac);
  return changeGroups(placement?.lnid, (groups) => {
    const knownBridge = groupsWithId(groups, placement?.groupId)
      .flatMap(({ devices }) => devices)
      .find(({ mac }) => mac === device.mac);
    if (!knownBridge) return undefined;
    Object.assign(knownBridge, withoutPlacement(device));
    knownBridge.lstMTime = Date.now();
    return groups;
  });
};

/** Adds a bridge to a group. If it is there already, fields that the new record lacks stay, such as its password. */
export const nbDbInsertDevice = (projectId: Id, groupId: string, device: BridgeDevice & Partial<BridgePlacement>) => {
  const isKnown = nbDbUpdateDevice(projectId, groupId, device) === DONE;
  if (isKnown) return DONE;
  const result = changeGroups(projectId, (groups) => {
    const group = groups.find((otherGroup) => otherGroup.groupId === groupId);
    const now = Date.now();
    group?.devices.push({ ...withoutPlacement(device), createTime: now, lstMTime: now });
    return group && groups;
  });
  if (result === DONE) addDevice(device);
  return result;
};

export const nbDbdeleteDevice = (projectId: Id, groupId: Id, mac: string) =>
  changeGroups(projectId, (groups) => {
    const group = groupsWithId(groups, groupId).find(({ devices }) => devices.some((bridge) => bridge.mac === mac));
    if (group) group.devices = group.devices.filter((bridge) => bridge.mac !== mac);
    return groups;
  });

/** Returns the last password that the bridge accepted, or the factory password. */
export const nbDbGetKestroPassword = (projectId: Id, groupId: Id, mac: string): string =>
  nbDbGetDevice(projectId, groupId, mac)?.pswd || DEVICE_FACTORY_PASSWORD;
