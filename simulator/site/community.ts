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

/** Gives a network the doors, cameras and gates of a residential area. Some have a fault. */
export const addCommunity = (network: Network, subnet: number, now: number) => {
  const devices: CommunityDevice[] = [];
  const add = (device: Omit<CommunityDevice, 'id' | 'deviceIp' | 'onlineStatus'>) => {
    const index = devices.length + 1;
    devices.push({
      id: `community-${index}`,
      deviceIp: `10.${subnet}.${index >> 8}.${index & 255}`,
      onlineStatus: 'ON',
      ...device,
    });
  };
  for (const { area, floors, units } of buildings) {
    for (const part of units) {
      for (let floor = 1; floor <= floors; floor++) {
        // Shops take the ground floor of the first staircase.
        if (floor === 1 && area === '1 Elm' && part === '1 West') continue;
        for (const flat of ['01', '02']) {
          const roomNum = `${floor}${flat}`;
          const deviceName = `Flat ${roomNum}`;
          add({ kind: 'entranceGuard', role: 'innerMachine', area, part, floor: `${floor}`, deviceName, roomNum });
        }
      }
      add({ kind: 'entranceGuard', role: 'doorMachine', area, part, deviceName: `Front door ${part}` });
    }
    add({ kind: 'entranceGuard', role: 'controler', area, deviceName: 'Door controller' });
  }
  const cameras: [string, string | undefined, string[]][] = [
    ['Car park', 'Level 1', ['Ramp', 'Lift']],
    ['Car park', 'Level 2', ['Bicycles']],
    ['Car park', undefined, ['Exit']],
    ['Playground', undefined, ['Swings', 'Football']],
  ];
  for (const [area, part, names] of cameras) {
    for (const deviceName of names) add({ kind: 'camera', area, part, deviceName });
  }
  for (const deviceName of ['Main gate in', 'Main gate out'])
    add({ kind: 'barrierGate', area: 'Main entrance', deviceName });
  add({ kind: 'barrierGate', area: 'Lakeside', deviceName: 'Delivery gate' });

  const find = (name: string) => devices.find(({ deviceName }) => deviceName === name);
  const [ramp, gate, door] = ['Ramp', 'Main gate out', 'Front door 2 Middle'].map(find);
  for (const broken of [ramp, gate, door]) if (broken) broken.onlineStatus = 'OFF';
  Object.assign(find('Bicycles') ?? {}, { onlineStatus: 'NEVER_ONLINE' });
  const warning = (device: CommunityDevice | undefined, handleStatus: string, minutes: number): Doc => ({
    id: 7000 + minutes,
    deviceType: device?.kind,
    deviceIp: device?.deviceIp,
    handleStatus,
    warnCreateTime: now - minutes * MINUTE,
    warnLog: `${device?.deviceName} (${device?.area}) does not answer.`,
  });
  network.documents.communityDevices = devices;
  network.documents.communityWarnings = [
    warning(ramp, 'UNTREATED', 12),
    warning(gate, 'UNTREATED', 50),
    warning(door, 'FURTHER_PROCESS', 300),
    warning(find('Lift'), 'RECOVERED', 1500),
  ];
};
