/*
 * Small lookups in the stored bridge projects, along with fixed answers to questions about
 * synchronising. Lookups that find nothing return null or undefined and don't throw.
 */
import type { BridgeDevice, BridgeGroup, BridgeProject } from './BridgeProject';
import { findBridgeItem, listBridgeItem, projects } from './bridgeProjects';
import { nbDbGetGroupByGroupName } from './nbDb';

// Unused today.

export const findBridgeItemByProjectName = (name: string): BridgeProject | null =>
  projects.query({ filter: ({ networkName }) => networkName === name })[0] ?? null;

export const findNetBridgeGroupByGroupName = nbDbGetGroupByGroupName;

export const clearBridgeProjects = (): Promise<void> => projects.clearAll();

// These projects are never synchronised.
export const getUnSyncBridgeProjectCount = (): number => listBridgeItem().filter(({ hasSync }) => !hasSync).length;
/**
 * Nothing runs in the background, so the answer is constant, and `syncBridgeProjects` resolves
 * without doing anything.
 */
export const isBridgeSyncing = (): boolean => false;
export const syncBridgeProjects = async (): Promise<void> => {};

/** Returns the group's bridges, null if the project is missing, or undefined if the group is. */
export const nbDbGetDevicesByGroupId = (projectId: string, groupId: string): BridgeDevice[] | null | undefined => {
  // A project that exists but has no `groups` gives null too, just like a missing one.
  const groups = findBridgeItem(projectId)?.groups;
  return groups ? groups.find((group) => group.groupId === groupId)?.devices : null;
};

/**
 * The MAC is compared exactly, so its case matters. Records marked as deleted count as absent.
 */
export const nbDbGetDeviceFromGroup = ({ devices }: BridgeGroup, mac: string): BridgeDevice | null =>
  devices.find((device) => device.mac === mac && !device.isDelete) ?? null;
