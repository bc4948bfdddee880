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

// Earlier versions kept their projects in another store and another form.

type OldDevice = Omit<BridgeDevice, 'pswd'> & { groupId?: string; kestropassword?: string; createTime?: unknown };

type NetBridgeRecord = {
  projectName?: string;
  /** Such as "2021-03-04 10:20:30". */
  time?: string;
  group?: Record<string, { time?: string; groupName?: string }> | null;
  info?: Record<string, OldDevice> | null;
};

const NetBridge = new LocalJsonStore<NetBridgeRecord>('NetBridge');

/** Gives ids that are the same at each try. Two that were made in the same second are told apart. */
const idsOf = (kind: 'p' | 'g', phoneId: string) => {
  const given = new Map<string, number>();
  return (time = '') => {
    const id = `${kind}_${phoneId}_${time.replace(/[-:]/g, '').replace(' ', '')}`;
    const before = given.get(id) ?? 0;
    given.set(id, before + 1);
    return before ? `${id}_${before}` : id;
  };
};

const toDevice = (key: string, { kestropassword, groupId: _, ...device }: OldDevice): BridgeDevice => {
  const now = Date.now();
  return {
    ...device,
    ...{ mac: (device.mac || key).toUpperCase(), pswd: kestropassword },
    ...{ isDelete: false, createTime: now, lstMTime: now },
  };
};

const groupsOf = ({ group, info }: NetBridgeRecord, idOf: (time?: string) => string): BridgeGroup[] => {
  const known = group ?? {};
  const devicesOf = (isIn: (groupId?: string) => boolean) =>
    Object.entries(info ?? {})
      .filter(([, { groupId }]) => isIn(groupId))
      .map(([key, device]) => toDevice(key, device));
  const groups = Object.entries(known).map(([key, { time, groupName = '' }]) =>
    newGroup(
      idOf(time),
      groupName,
      devicesOf((groupId) => groupId === key),
    ),
  );
  const others = devicesOf((groupId) => !groupId || !(groupId in known));
  return others.length ? [...groups, newGroup(idOf('others'), I18n.t('netBridgeMng.otherBridges'), others)] : groups;
};

const missingIn = (project: BridgeProject | null | undefined, groups: BridgeGroup[]) =>
  groups.filter(({ groupId }) => !project?.groups?.some((known) => known.groupId === groupId));

/** Brings the older projects over. They leave their store only when the new one has really been written. */
export const nbDbProcessOldDb = async (): Promise<void> => {
  const records = NetBridge.query();
  if (!records.length) return;
  const phoneId = await getUniqueId().catch(() => '');
  const projectIdOf = idsOf('p', phoneId);
  const taken = records.map((record) => {
    const lnid = projectIdOf(record.time);
    const groups = groupsOf(record, idsOf('g', phoneId));
    // An earlier try may have been cut off.
    const known = findBridgeItem(lnid);
    if (known) submitBridgeChange({ lnid, groups: [...(known.groups ?? []), ...missingIn(known, groups)] });
    else createBridgeItem(record.projectName ?? '', lnid, groups);
    return { lnid, groups };
  });
  const written = await readWrittenProjects();
  const isWritten = ({ lnid, groups }: (typeof taken)[number]) => {
    const project = written.find((one) => one.lnid === lnid);
    return project && !missingIn(project, groups).length;
  };
  if (taken.every(isWritten)) await NetBridge.clearAll();
};

/** Two records of one bridge: what the newer one doesn't tell stays. */
const joined = (one: BridgeDevice, other: BridgeDevice): BridgeDevice => {
  const [older, newer] = (one.lstMTime ?? 0) > (other.lstMTime ?? 0) ? [other, one] : [one, other];
  const { pswd, validCameraIP: cameras = [] } = older;
  const more = newer.validCameraIP?.filter((ip) => !cameras.includes(ip)) ?? [];
  return { ...older, ...newer, pswd: newer.pswd || pswd, validCameraIP: [...cameras, ...more] };
};

const bridgesOf = (devices: BridgeDevice[]): BridgeDevice[] => {
  const bridges = new Map<string, BridgeDevice>();
  for (const { cameras = [], ...device } of devices) {
    const mac = device.mac.toUpperCase();
    const own = { ...device, mac, validCameraIP: [...(device.validCameraIP ?? []), ...cameras] };
    const before = bridges.get(mac);
    bridges.set(mac, before ? joined(before, own) : own);
  }
  return [...bridges.values()];
};

/**
 * Earlier versions kept the cameras behind a bridge under two names and its MAC as it was scanned, and wrote another record
 * when it was paired again.
 */
export const nbDbDoCameras = (): void => {
  for (const { lnid, groups = [] } of listBridgeItem()) {
    const own = groups.map((group) => ({ ...group, devices: bridgesOf(group.devices) }));
    if (JSON.stringify(own) !== JSON.stringify(groups)) submitBridgeChange({ lnid, groups: own });
  }
};

/** Reads the projects when the application starts, also those of earlier versions. */
export const openBridgeProjects = async (): Promise<void> => {
  await Promise.all([loadBridgeProjects(), NetBridge.load()]);
  await nbDbProcessOldDb();
  nbDbDoCameras();
};
