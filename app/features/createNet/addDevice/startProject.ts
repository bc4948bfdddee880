import { Refused } from '#/core/changes/ensureSuccess';
import { checkName, type NameResult } from '#/core/helpers/validate';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { clearAddDeviceHistoryList } from '#/model/create/addDeviceHistory';
import { phoneZone } from '#/model/create/phoneZone';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { createLnid } from '#/model/store/names';
import { networkStore } from '#/model/store/networkStore';
import { getOwner, isOwnedBy } from '#/model/store/ownership';
import { pushNetworkToServer } from '#/model/sync/pushNetworkToServer';
import { validateName } from '#/model/validateName';
import { deleteGroup } from '#/services/cloud/networkSettings';
import { callInTenant } from '#/services/cloud/tenants';
import { addToNetwork, isDeviceIn, nameDevice } from './addToNetwork';
import type { NewDevice, Source } from './NewDevice';

/** The user's projects that were begun with this device. */
const projectsOfDevice = ({ deviceSn }: NewDevice): NetworkRecord[] => {
  const isOwn = isOwnedBy(getOwner());
  return networkStore.queryNetwork({
    filter: (network) => network.mainDeviceSn === deviceSn && network.syncNimboStatus !== 'DELETE' && isOwn(network),
  });
};

/** Returns the project that still has no device. */
export const findUnfinishedProject = (device: NewDevice): NetworkRecord | undefined =>
  projectsOfDevice(device).find(({ awaitsFirst, totalCount }) => awaitsFirst && !totalCount);

/** Returns the project of this name that has devices. An earlier try may have made it without an answer. */
const findFinishedProject = (device: NewDevice, name: string) =>
  projectsOfDevice(device).find(({ networkName, totalCount }) => networkName === name && totalCount);

/** Checks the name of the project that begins with this device. */
export const checkProjectName = (device: NewDevice, name: string): NameResult => {
  const unfinishedProject = findUnfinishedProject(device);
  // The cloud may have made the name longer than users can.
  if (unfinishedProject?.nimboGroupId && unfinishedProject.networkName === name) return { success: true, message: '' };
  return unfinishedProject?.networkName === name || findFinishedProject(device, name)
    ? checkName(name, 'progectName')
    : validateName(name);
};

export type Project = { name: string; businessType: string };

/**
 * Returns the unfinished project that an earlier try has begun with this device, or stores a new one. If the user has
 * chosen another name or type since that try, a new one takes its place, and the old one is marked for deletion. If the
 * cloud has the old one already, it stays.
 */
const findOrCreateRecord = async (
  device: NewDevice,
  { name: networkName, businessType }: Project,
): Promise<NetworkRecord> => {
  const unfinishedProject = findUnfinishedProject(device);
  const isUnchanged =
    unfinishedProject?.networkName === networkName && (unfinishedProject.businessType ?? '') === businessType;
  if (unfinishedProject && (unfinishedProject.nimboGroupId || isUnchanged)) return unfinishedProject;
  // The cloud may have the old one, and can't change it. The next synchronisation deletes it.
  if (unfinishedProject) await networkStore.updateNetwork({ lnid: unfinishedProject.lnid, syncNimboStatus: 'DELETE' });
  const now = Date.now();
  return networkStore.createNetwork({
    lnid: createLnid(device.deviceSn),
    lgid: '0',
    nimboUserId: getOwner(),
    networkName,
    businessType,
    mainDeviceSn: device.deviceSn,
    mainProductClass: device.deviceModel,
    mainProductType: device.deviceType,
    syncNimboStatus: 'NOSYNC',
    createTime: now,
    lastAccessTime: now,
    timezone: phoneZone().timezone,
    isAppCreate: true,
    createNetworkWay: 'scan',
    // Until its first device is added.
    awaitsFirst: true,
  });
};

/** Deletes a new project whose first device was refused. */
const deleteProject = async (network: NetworkRecord) => {
  const { nimboGroupId = 0, lnid } = network;
  const answer = await callInTenant(network, () => deleteGroup(nimboGroupId));
  if (answer.success) await networkStore.deleteNetwork(lnid);
  // The next synchronisation deletes it.
  else if (answer.isUnanswered) await networkStore.updateNetwork({ lnid, syncNimboStatus: 'DELETE' });
};

/**
 * Creates a project in the cloud, with its first device. If an earlier call has done so already, though its answer got
 * lost, returns that project. Throws with a text for the user. If the cloud refuses the device, deletes the new project
 * again. After other failures the next call continues it, even after a restart of the application.
 */
export const startProject = async (device: NewDevice, project: Project, source: Source): Promise<NetworkRecord> => {
  const { nimboAuth } = store.getState().app;
  if (!nimboAuth) throw new Error(I18n.t('cloudCommon.sessionNotValid'));
  const finishedProject = findFinishedProject(device, project.name);
  if (finishedProject && !(await isDeviceIn(finishedProject, device.deviceSn)))
    // The name belongs to a project with other devices.
    throw new Error(validateName(project.name).message);
  const isNew = !findUnfinishedProject(device)?.nimboGroupId;
  const network = finishedProject ?? (await findOrCreateRecord(device, project));
  await pushNetworkToServer(network, nimboAuth);
  if (!network.nimboGroupId) throw new Error(network.syncErrorMsg || I18n.t('addDevice.notInCloud'));
  // The history still lists the devices of an earlier project.
  clearAddDeviceHistoryList();
  if (finishedProject) {
    await nameDevice(finishedProject, device);
    return finishedProject;
  }
  try {
    await addToNetwork(network, device, source);
  } catch (error) {
    // Other users may have worked in a project that the cloud already had.
    if (isNew && error instanceof Refused) await deleteProject(network);
    throw error;
  }
  await networkStore.updateNetwork({ lnid: network.lnid, awaitsFirst: false });
  return network;
};
