import type { Doc, Network } from '../world';

/** A device of a residential area. */
export type CommunityDevice = {
  id: string;
  kind: 'entranceGuard' | 'camera' | 'barrierGate';
  /** Building, car park, entrance. */
  area: string;
  /** At doors: what it is. */
  role?: 'innerMachine' | 'doorMachine' | 'controler';
  /** Staircase, or a part of the area. */
  part?: string;
  floor?: string;
  deviceIp: string;
  deviceName: string;
  roomNum?: string;
  onlineStatus: 'ON' | 'OFF' | 'NEVER_ONLINE';
};

const MINUTE = 60000;

const buildings = [
  { area: '1 Elm', floors: 6, units: ['1 West', '2 Middle', '3 East'] },
  { area: '2 Oak', floors: 4, units: ['1 Left', '2 Right'] },
  { area: '3A Ash', floors: 3, units: ['1'] },
  { area: '4 Yew', floors: 3, units: ['1'] },
  { area: '5 Fir', floors: 2, units: ['1'] },
  { area: '10 Lime', floors: 2, units: ['1'] },
];

type DeviceAtPlace = Omit<CommunityDevice, 'id' | 'deviceIp' | 'onlineStatus'>;

/** Returns the intercoms in the flats beside a staircase, two on each floor. */
const intercomsAt = (area: string, part: string, floors: number): DeviceAtPlace[] => {
  const intercoms: DeviceAtPlace[] = [];
  for (let floor = 1; floor <= floors; floor++) {
    // Shops take the ground floor of the first staircase.
    if (floor === 1 && area === '1 Elm' && part === '1 West') continue;
    for (const roomNum of [`${floor}01`, `${floor}02`]) {
      const place = { area, part, floor: `${floor}`, roomNum };
      intercoms.push({ kind: 'entranceGuard', role: 'innerMachine', ...place, deviceName: `Flat ${roomNum}` });
    }
  }
  return intercoms;
};

/** Returns the devices at the doors of a building: intercoms, front doors, and the controller of the doors. */
const doorDevicesOf = ({ area, floors, units }: (typeof buildings)[number]): DeviceAtPlace[] => [
  ...units.flatMap((part): DeviceAtPlace[] => [
    ...intercomsAt(area, part, floors),
    { kind: 'entranceGuard', role: 'doorMachine', area, part, deviceName: `Front door ${part}` },
  ]),
  { kind: 'entranceGuard', role: 'controler', area, deviceName: 'Door controller' },
];

const cameras: DeviceAtPlace[] = [
  { kind: 'camera', area: 'Car park', part: 'Level 1', deviceName: 'Ramp' },
  { kind: 'camera', area: 'Car park', part: 'Level 1', deviceName: 'Lift' },
  { kind: 'camera', area: 'Car park', part: 'Level 2', deviceName: 'Bicycles' },
  { kind: 'camera', area: 'Car park', deviceName: 'Exit' },
  { kind: 'camera', area: 'Playground', deviceName: 'Swings' },
  { kind: 'camera', area: 'Playground', deviceName: 'Football' },
];

const gates: DeviceAtPlace[] = [
  { kind: 'barrierGate', area: 'Main entrance', deviceName: 'Main gate in' },
  { kind: 'barrierGate', area: 'Main entrance', deviceName: 'Main gate out' },
  { kind: 'barrierGate', area: 'Lakeside', deviceName: 'Delivery gate' },
];

/**
 * Gives a network the doors, cameras and gates of a residential area. Some are offline, and there are warnings about
 * them.
 */
export const addCommunity = (network: Network, subnet: number, now: number) => {
  const devices = [...buildings.flatMap(doorDevicesOf), ...cameras, ...gates].map(
    (device, index): CommunityDevice => ({
      id: `community-${index + 1}`,
      deviceIp: `10.${subnet}.${(index + 1) >> 8}.${(index + 1) & 255}`,
      onlineStatus: 'ON',
      ...device,
    }),
  );
  const findDevice = (name: string) => devices.find(({ deviceName }) => deviceName === name);
  const [ramp, gate, door] = ['Ramp', 'Main gate out', 'Front door 2 Middle'].map(findDevice);
  for (const device of [ramp, gate, door]) if (device) device.onlineStatus = 'OFF';
  Object.assign(findDevice('Bicycles') ?? {}, { onlineStatus: 'NEVER_ONLINE' });
  const makeWarning = (device: CommunityDevice | undefined, handleStatus: string, minutesAgo: number): Doc => ({
    id: 7000 + minutesAgo,
    deviceType: device?.kind,
    deviceIp: device?.deviceIp,
    handleStatus,
    warnCreateTime: now - minutesAgo * MINUTE,
    warnLog: `${device?.deviceName} (${device?.area}) does not answer.`,
  });
  network.documents.communityDevices = devices;
  network.documents.communityWarnings = [
    makeWarning(ramp, 'UNTREATED', 12),
    makeWarning(gate, 'UNTREATED', 50),
    makeWarning(door, 'FURTHER_PROCESS', 300),
    makeWarning(findDevice('Lift'), 'RECOVERED', 1500),
  ];
};
