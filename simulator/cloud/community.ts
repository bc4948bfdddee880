import { networkOf, paged } from '../cloudWorld';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';
import type { CommunityDevice } from '../site/community';
import type { Doc, Network, World } from '../world';

// The doors, cameras and gates of a residential area that belongs to a network.

const devicesOf = ({ documents }: Network): CommunityDevice[] => documents.communityDevices ?? [];
const warningsOf = ({ documents }: Network): Doc[] => documents.communityWarnings ?? [];

const kinds = { entranceguard: 'entranceGuard', camera: 'camera', barriergate: 'barrierGate' } as const;

const at = '/service/api/smartcommunity/community';
const asked = (request: SimulatedCloudRequest) => networkOf(request, request.query.group_id);

route('GET', `${at}/info`, (request) => {
  const devices = devicesOf(asked(request));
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

route('GET', `${at}/warnlist`, (request) => ({ data: warningsOf(asked(request)) }));

const rowOf = ({ id, deviceIp, deviceName, roomNum, onlineStatus }: CommunityDevice): Doc => ({
  id,
  deviceIp,
  deviceName,
  roomNum,
  onlineStatus,
});

type Group = { area_name: string; list: unknown[] };

const groupBy = (
  devices: CommunityDevice[],
  name: (device: CommunityDevice) => string,
  within: (part: CommunityDevice[]) => unknown[] = (part) => part.map(rowOf),
): Group[] => {
  const names = [...new Set(devices.map(name))];
  return names.map((area_name) => ({
    area_name,
    list: within(devices.filter((device) => name(device) === area_name)),
  }));
};

const areaOf = ({ area }: CommunityDevice) => area;
const partOf = ({ part = 'unClassify' }: CommunityDevice) => part;

const atDoors = (devices: CommunityDevice[]) => {
  const are = (role: string) => devices.filter((device) => device.role === role);
  const flats = are('innerMachine');
  const doors = are('doorMachine');
  const controllers = are('controler');
  const byFloor = (part: CommunityDevice[]) => groupBy(part, ({ floor = '' }) => floor);
  return [
    ...(flats.length ? [{ area_type: 'innerMachine', area_name: 'Flats', list: groupBy(flats, partOf, byFloor) }] : []),
    ...(doors.length ? [{ area_type: 'doorMachine', area_name: 'Doors', list: groupBy(doors, partOf) }] : []),
    ...(controllers.length ? [{ area_type: 'controler', area_name: 'Controllers', list: controllers.map(rowOf) }] : []),
  ];
};

const places = {
  entranceguard: atDoors,
  camera: (devices: CommunityDevice[]) => groupBy(devices, partOf),
  barriergate: (devices: CommunityDevice[]) => devices.map(rowOf),
};

const REPAIR_MS = 60000;

const mend = (world: World, network: Network, warning: Doc) =>
  world.clock.after(REPAIR_MS, () => {
    warning.handleStatus = 'RECOVERED';
    const device = devicesOf(network).find(({ deviceIp }) => deviceIp === warning.deviceIp);
    if (device) device.onlineStatus = 'ON';
  });

const nextStates: Record<string, string[]> = {
  UNTREATED: ['PROCESSING', 'FURTHER_PROCESS'],
  FURTHER_PROCESS: ['PROCESSING'],
};

for (const [name, kind] of Object.entries(kinds)) {
  route('GET', `${at}/${name}/info`, (request) => {
    const devices = devicesOf(asked(request)).filter((device) => device.kind === kind);
    const floorsOf = (building: string) =>
      devices.flatMap(({ area, floor }) => (area === building && floor ? [floor] : []));
    return {
      data: devices.map(rowOf),
      classifyDataNew: groupBy(devices, areaOf, places[name as keyof typeof places]),
      ...(name === 'entranceguard' && {
        buildingInfo: [...new Set(devices.map(areaOf))].map((build) => ({
          build,
          floors: [...new Set(floorsOf(build))],
        })),
      }),
    };
  });
  route('PUT', `${at}/${name}/info`, (request) => {
    const network = asked(request);
    const { id, handleStatus } = request.body;
    const warning = warningsOf(network).find((entry) => `${entry.id}` === `${id}` && entry.deviceType === kind);
    if (!warning) throw new Refusal(4004, 'The warning does not exist');
    if (!nextStates[warning.handleStatus]?.includes(handleStatus))
      throw new Refusal(5, 'The warning is in other hands');
    warning.handleStatus = handleStatus;
    if (handleStatus === 'PROCESSING') mend(request.world, network, warning);
    return {};
  });
}

const HOUR = 3600000;
const HISTORY_LENGTH = 46;

route('GET', `${at}/onoff_history`, (request) => {
  const { id, type } = request.query;
  const device = devicesOf(asked(request)).find((otherDevice) => otherDevice.id === id && otherDevice.kind === type);
  if (!device) throw new Refusal(4004, 'The device does not exist');
  if (device.onlineStatus === 'NEVER_ONLINE') return { data: [] };
  const isOn = device.onlineStatus === 'ON';
  const now = Math.floor(request.world.clock.now() / HOUR) * HOUR;
  const events = Array.from({ length: HISTORY_LENGTH }, (_, i) => ({
    status: (i % 2 === 0) === isOn ? 'ON' : 'OFF',
    time: now - (i + 1) * 7 * HOUR,
  }));
  return { data: paged(events, request.query) };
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
