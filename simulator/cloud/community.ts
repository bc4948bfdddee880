/*
 * Counts, lists and groups the community devices kept in a network's documents, and lets the
 * warnings about them be handled. Most answers are built anew from these documents on each
 * request. A warning moves along `nextStates` through a PUT request; once it is in PROCESSING, a
 * timer on the world's clock marks it as recovered and switches its device on. `communityAlarms`
 * offers the same warnings to other modules.
 */
import { networkOf, pageOf } from '../cloudWorld';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';
import type { CommunityDevice } from '../site/community';
import type { Doc, Network, World } from '../world';

// The doors, cameras and gates of a residential area that belongs to a network.

const communityDevicesOf = ({ documents }: Network): CommunityDevice[] => documents.communityDevices ?? [];
/**
 * Hands out the stored objects, so a changed `handleStatus` lasts. The empty array for a network
 * without warnings is not stored.
 */
const warningsOf = ({ documents }: Network): Doc[] => documents.communityWarnings ?? [];

/**
 * The keys appear in paths and answer fields, the values in the devices' `kind` and the warnings'
 * `deviceType`. `groupings` needs the same keys.
 */
const kinds = { entranceguard: 'entranceGuard', camera: 'camera', barriergate: 'barrierGate' } as const;

const COMMUNITY = '/service/api/smartcommunity/community';
const networkOfRequest = (request: SimulatedCloudRequest) => networkOf(request, request.query.group_id);

route('GET', `${COMMUNITY}/info`, (request) => {
  const devices = communityDevicesOf(networkOfRequest(request));
  const data: Doc = {};
  for (const [name, kind] of Object.entries(kinds)) {
    const ownDevices = devices.filter((device) => device.kind === kind);
    const count = (state: string) => ownDevices.filter(({ onlineStatus }) => onlineStatus === state).length;
    data[`${name}Num`] = ownDevices.length;
    data[`${name}OnlineNum`] = count('ON');
    data[`${name}OfflineNum`] = count('OFF');
    data[`${name}NeverOnlineNum`] = count('NEVER_ONLINE');
  }
  return { data };
});

route('GET', `${COMMUNITY}/warnlist`, (request) => ({ data: warningsOf(networkOfRequest(request)) }));

const rowOf = ({ id, deviceIp, deviceName, roomNum, onlineStatus }: CommunityDevice): Doc => ({
  id,
  deviceIp,
  deviceName,
  roomNum,
  onlineStatus,
});

type Group = { area_name: string; list: unknown[] };

/**
 * Groups keep the order in which their names first appear: devices in A, B, A give group A with
 * two rows, then B with one. `listOf` can group each part again, which makes nested levels.
 */
const groupByArea = (
  devices: CommunityDevice[],
  name: (device: CommunityDevice) => string,
  listOf: (part: CommunityDevice[]) => unknown[] = (part) => part.map(rowOf),
): Group[] => {
  const names = [...new Set(devices.map(name))];
  return names.map((area_name) => ({
    area_name,
    list: listOf(devices.filter((device) => name(device) === area_name)),
  }));
};

const areaOf = ({ area }: CommunityDevice) => area;
const partOf = ({ part = 'unClassify' }: CommunityDevice) => part;

/**
 * Flats are grouped by part and then by floor, doors by part alone, and controllers stay a plain
 * list. A role without devices gets no entry, and a device with another role appears in none of
 * them.
 */
const groupDoors = (devices: CommunityDevice[]) => {
  const devicesWithRole = (role: string) => devices.filter((device) => device.role === role);
  const flats = devicesWithRole('innerMachine');
  const doors = devicesWithRole('doorMachine');
  const controllers = devicesWithRole('controler');
  const groupByFloor = (part: CommunityDevice[]) => groupByArea(part, ({ floor = '' }) => floor);
  return [
    ...(flats.length
      ? [{ area_type: 'innerMachine', area_name: 'Flats', list: groupByArea(flats, partOf, groupByFloor) }]
      : []),
    ...(doors.length ? [{ area_type: 'doorMachine', area_name: 'Doors', list: groupByArea(doors, partOf) }] : []),
    ...(controllers.length ? [{ area_type: 'controler', area_name: 'Controllers', list: controllers.map(rowOf) }] : []),
  ];
};

const groupings = {
  entranceguard: groupDoors,
  camera: (devices: CommunityDevice[]) => groupByArea(devices, partOf),
  barriergate: (devices: CommunityDevice[]) => devices.map(rowOf),
};

const REPAIR_MS = 60000;

/**
 * The device is looked up when the time is over, not when the repair starts. If none has the
 * warning's address by then, the warning still recovers.
 */
const repairLater = (world: World, network: Network, warning: Doc) =>
  world.clock.after(REPAIR_MS, () => {
    warning.handleStatus = 'RECOVERED';
    const device = communityDevicesOf(network).find(({ deviceIp }) => deviceIp === warning.deviceIp);
    if (device) device.onlineStatus = 'ON';
  });

/**
 * PROCESSING and RECOVERED have no entry, so a request can't move a warning out of them. This also
 * keeps a second PROCESSING request from starting another repair.
 */
const nextStates: Record<string, string[]> = {
  UNTREATED: ['PROCESSING', 'FURTHER_PROCESS'],
  FURTHER_PROCESS: ['PROCESSING'],
};

for (const [name, kind] of Object.entries(kinds)) {
  route('GET', `${COMMUNITY}/${name}/info`, (request) => {
    const devices = communityDevicesOf(networkOfRequest(request)).filter((device) => device.kind === kind);
    const floorsOf = (building: string) =>
      devices.flatMap(({ area, floor }) => (area === building && floor ? [floor] : []));
    // Spreading `false` adds nothing, so only the answer for entrance guards has `buildingInfo`.
    return {
      data: devices.map(rowOf),
      classifyDataNew: groupByArea(devices, areaOf, groupings[name as keyof typeof groupings]),
      ...(name === 'entranceguard' && {
        buildingInfo: [...new Set(devices.map(areaOf))].map((build) => ({
          build,
          floors: [...new Set(floorsOf(build))],
        })),
      }),
    };
  });
  route('PUT', `${COMMUNITY}/${name}/info`, (request) => {
    const network = networkOfRequest(request);
    const { id, handleStatus } = request.body;
    // Ids are compared as text, so 7 and "7" match. The kind must fit the path too, so a camera's
    // warning can't be changed through the path of the gates.
    const warning = warningsOf(network).find(
      (otherWarning) => `${otherWarning.id}` === `${id}` && otherWarning.deviceType === kind,
    );
    if (!warning) throw new Refusal(4004, 'The warning does not exist');
    if (!nextStates[warning.handleStatus]?.includes(handleStatus))
      throw new Refusal(5, 'The warning is in other hands');
    warning.handleStatus = handleStatus;
    if (handleStatus === 'PROCESSING') repairLater(request.world, network, warning);
    return {};
  });
}

const HOUR = 3600000;
const HISTORY_LENGTH = 46;

route('GET', `${COMMUNITY}/onoff_history`, (request) => {
  const { id, type } = request.query;
  // `type` is a value of `kinds`, such as `barrierGate`, not the lower-case name used in the other
  // paths.
  const device = communityDevicesOf(networkOfRequest(request)).find(
    (otherDevice) => otherDevice.id === id && otherDevice.kind === type,
  );
  if (!device) throw new Refusal(4004, 'The device does not exist');
  if (device.onlineStatus === 'NEVER_ONLINE') return { data: [] };
  const isOn = device.onlineStatus === 'ON';
  // Rounding down to the full hour keeps the times the same for requests within that hour.
  const now = Math.floor(request.world.clock.now() / HOUR) * HOUR;
  // Newest first, and the newest event matches the present state. An online device has ON 7 hours
  // ago, OFF 14 hours ago and so on, back to 322 hours.
  const events = Array.from({ length: HISTORY_LENGTH }, (_, i) => ({
    status: (i % 2 === 0) === isOn ? 'ON' : 'OFF',
    time: now - (i + 1) * 7 * HOUR,
  }));
  return { data: pageOf(events, request.query) };
});

/** Returns the warnings as rows in the cloud's list of all alarms. */
export const communityAlarms = (network: Network): Doc[] =>
  warningsOf(network).map(({ id, deviceType, deviceIp, handleStatus, warnCreateTime, warnLog }) => ({
    id,
    warnType: 16001,
    warnTypeDesc: 'Community',
    warnLog,
    createTime: warnCreateTime,
    identityKey: `${deviceType}-${deviceIp}`,
    isEliminate: handleStatus === 'RECOVERED',
  }));
