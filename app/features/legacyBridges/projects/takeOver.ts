import { LocalJsonStore } from '#/core/storage/LocalJsonStore';
import { I18n } from '#/core/text/I18n';
import { getUniqueId } from '#/platform/phone';
import type { BridgeDevice, BridgeGroup, BridgeProject } from './BridgeProject';
import {
  createBridgeItem,
  findBridgeItem,
  listBridgeItem,
  loadBridgeProjects,
  readWrittenProjects,
  submitBridgeChange,
} from './bridgeProjects';
import { newGroup } from './nbDb';

// Takes over projects of earlier versions, which had another store and another form.

type OldDevice = Omit<BridgeDevice, 'pswd'> & { groupId?: string; kestropassword?: string; createTime?: unknown };

type NetBridgeRecord = {
  projectName?: string;
  /** Such as "2021-03-04 10:20:30". */
  time?: string;
  group?: Record<string, { time?: string; groupName?: string }> | null;
  info?: Record<string, OldDevice> | null;
};

const NetBridge = new LocalJsonStore<NetBridgeRecord>('NetBridge');

/** Returns the same ids at each attempt. Numbers those with the same second. */
const idsOf = (kind: 'p' | 'g', phoneId: string) => {
  const usedIds = new Map<string, number>();
  return (time = '') => {
    const id = `${kind}_${phoneId}_${time.replace(/[-:]/g, '').replace(' ', '')}`;
    const useCount = usedIds.get(id) ?? 0;
    usedIds.set(id, useCount + 1);
    return useCount ? `${id}_${useCount}` : id;
  };
};

const toDevice = (key: string, { kestropassword, groupId: _, ...device }: OldDevice): BridgeDevice => {
  const now = Date.now();
  return {
    ...device,
    mac: (device.mac || key).toUpperCase(),
    pswd: kestropassword,
    isDelete: false,
    createTime: now,
    lstMTime: now,
  };
};

/**
 * Returns the groups of a project that an earlier version has stored, with their wireless bridges, in the form of the
 * new store. Bridges without a group come into an additional one. `idOf` makes the group's id.
 */
const groupsOf = ({ group, info }: NetBridgeRecord, idOf: (time?: string) => string): BridgeGroup[] => {
  const oldGroups = group ?? {};
  const oldDevices = Object.entries(info ?? {});
  const groups: BridgeGroup[] = [];
  for (const [oldId, { time, groupName = '' }] of Object.entries(oldGroups)) {
    const devices = oldDevices.filter(([, { groupId }]) => groupId === oldId);
    groups.push(
      newGroup(
        idOf(time),
        groupName,
        devices.map(([key, device]) => toDevice(key, device)),
      ),
    );
  }
  const otherDevices = oldDevices.filter(([, { groupId }]) => !groupId || !(groupId in oldGroups));
  if (otherDevices.length) {
    const otherBridges = otherDevices.map(([key, device]) => toDevice(key, device));
    groups.push(newGroup(idOf('others'), I18n.t('netBridgeMng.otherBridges'), otherBridges));
  }
  return groups;
};

/** Returns those of the groups that the project doesn't have yet. */
const groupsMissingIn = (project: BridgeProject | null | undefined, groups: BridgeGroup[]) =>
  groups.filter(({ groupId }) => !project?.groups?.some((knownGroup) => knownGroup.groupId === groupId));

/**
 * Copies the projects of older wireless bridges from the store of an earlier version to the new one. Deletes the old
 * ones only once all have been written there.
 */
export const nbDbProcessOldDb = async (): Promise<void> => {
  const records = NetBridge.query();
  if (!records.length) return;
  const phoneId = await getUniqueId().catch(() => '');
  const projectIdOf = idsOf('p', phoneId);
  const copiedProjects = records.map((record) => {
    const lnid = projectIdOf(record.time);
    const groups = groupsOf(record, idsOf('g', phoneId));
    // An earlier attempt may have been interrupted.
    const knownProject = findBridgeItem(lnid);
    if (knownProject)
      submitBridgeChange({ lnid, groups: [...(knownProject.groups ?? []), ...groupsMissingIn(knownProject, groups)] });
    else createBridgeItem(record.projectName ?? '', lnid, groups);
    return { lnid, groups };
  });
  const storedProjects = await readWrittenProjects();
  const isWritten = ({ lnid, groups }: (typeof copiedProjects)[number]) => {
    const project = storedProjects.find((otherProject) => otherProject.lnid === lnid);
    return project && !groupsMissingIn(project, groups).length;
  };
  if (copiedProjects.every(isWritten)) await NetBridge.clearAll();
};

/** Merges two records of one bridge. Fields that the newer one lacks stay. */
const mergeRecords = (bridge: BridgeDevice, otherBridge: BridgeDevice): BridgeDevice => {
  const [older, newer] =
    (bridge.lstMTime ?? 0) > (otherBridge.lstMTime ?? 0) ? [otherBridge, bridge] : [bridge, otherBridge];
  const { pswd, validCameraIP: cameras = [] } = older;
  const newCameras = newer.validCameraIP?.filter((ip) => !cameras.includes(ip)) ?? [];
  return { ...older, ...newer, pswd: newer.pswd || pswd, validCameraIP: [...cameras, ...newCameras] };
};

/** Returns one record for each bridge, with all its cameras. */
const bridgesOf = (devices: BridgeDevice[]): BridgeDevice[] => {
  const bridges = new Map<string, BridgeDevice>();
  for (const { cameras = [], ...device } of devices) {
    const mac = device.mac.toUpperCase();
    const mergedBridge: BridgeDevice = { ...device, mac, validCameraIP: [...(device.validCameraIP ?? []), ...cameras] };
    const earlierRecord = bridges.get(mac);
    bridges.set(mac, earlierRecord ? mergeRecords(earlierRecord, mergedBridge) : mergedBridge);
  }
  return [...bridges.values()];
};

/**
 * Tidies records of earlier versions: these had two fields for cameras, the MAC as it was scanned, and another record
 * for each pairing.
 */
export const nbDbDoCameras = (): void => {
  for (const { lnid, groups = [] } of listBridgeItem()) {
    const tidyGroups = groups.map((group): BridgeGroup => ({ ...group, devices: bridgesOf(group.devices) }));
    if (JSON.stringify(tidyGroups) !== JSON.stringify(groups)) submitBridgeChange({ lnid, groups: tidyGroups });
  }
};

/** Loads the projects at the start, including those of earlier versions. */
export const openBridgeProjects = async (): Promise<void> => {
  await Promise.all([loadBridgeProjects(), NetBridge.load()]);
  await nbDbProcessOldDb();
  nbDbDoCameras();
};
