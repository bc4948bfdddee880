import { devicesOf, lanOfNetwork, mayWrite, networkOf, networksOf, onlineStatus } from '../cloudWorld';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';
import type { Device, Doc, Network, SsidEntry, World } from '../world';

// The cloud checks a network for risks. It finds faults of the simulated devices, and repairs them there.

type Found = Doc & { name: string };
type Item = {
  name: string;
  find(world: World, network: Network): Omit<Found, 'name'> | undefined;
  repair?(world: World, network: Network): void;
};

const CROWDED_PERCENT = 36;
const crowded = (world: World, network: Network) =>
  devicesOf(world, network).filter(({ radios }) => radios.some(({ chutil }) => chutil >= CROWDED_PERCENT));

const dimmed = (world: World, network: Network) =>
  devicesOf(world, network).filter(({ radios }) => radios.some(({ power }) => Number(power) < 50));

const ofDevices = (devices: Device[], more: Doc) =>
  devices.length ? { riskDeviceCount: devices.length, ...more } : undefined;
const fixable = (devices: Device[]) =>
  ofDevices(devices, { supportFixList: devices.map(({ serialNumber: sn }) => ({ sn })) });

const groups: { name: string; items: Item[] }[] = [
  {
    name: 'Wi-Fi',
    items: [
      {
        name: 'Crowded channels',
        find: (world, network) => fixable(crowded(world, network)),
        repair: (world, network) => {
          for (const radio of crowded(world, network).flatMap(({ radios }) => radios)) radio.chutil = 12;
        },
      },
      {
        name: 'Radios with little power',
        find: (world, network) => fixable(dimmed(world, network)),
        repair: (world, network) => {
          for (const radio of dimmed(world, network).flatMap(({ radios }) => radios)) radio.power = 100;
        },
      },
      {
        name: 'Wi-Fi without a password',
        find: (world, network) => {
          const ssids: SsidEntry[] = lanOfNetwork(world, network.lnid)?.documents.wireless?.ssidList ?? [];
          const open = ssids.filter(({ encryptionMode }) => encryptionMode === 'open');
          if (!open.length) return undefined;
          const names = open.map(({ ssidName }) => ssidName).join(', ');
          return { resultDesc: `Anybody can join ${names}.`, suggestion: 'Give it a password or a portal page.' };
        },
      },
    ],
  },
  {
    name: 'Devices',
    items: [
      {
        name: 'Devices offline',
        find: (world, network) => {
          const devices = devicesOf(world, network);
          const away = devices.filter((device) => onlineStatus(world, device) !== 'ON');
          const unSupportFixList = devices.map((device) => ({
            sn: device.serialNumber,
            resultState: away.includes(device) ? 'ERROR' : 'OK',
            suggestion: 'Check its power supply and its network cable.',
          }));
          return ofDevices(away, { unSupportFixList });
        },
      },
    ],
  },
];

const all = groups.flatMap(({ items }) => items);

export const risksOf = (world: World, network: Network): { itemList: Found[] }[] =>
  groups.map(({ items }) => ({
    itemList: items.flatMap(({ name, find }) => {
      const found = find(world, network);
      return found ? [{ name, ...found }] : [];
    }),
  }));

type Repair = { name: string; ends: number; fails: boolean };
/** `isAccepted`: a repair was requested and has not begun yet. */
type Check = { id: string; createTime: number; starts: number; repairs: Repair[]; isAccepted?: boolean };

const CHECK_MS = 20000;
const REPAIR_MS = 8000;
const REPAIR_DELAY_MS = 4000;

const checksOf = ({ documents }: Network): Check[] => {
  documents.riskChecks ??= [];
  return documents.riskChecks;
};
const percentOf = (world: World, { starts }: Check) =>
  Math.min(100, Math.floor((100 * (world.clock.now() - starts)) / CHECK_MS));
const stateOf = (world: World, check: Check) => ({
  state: percentOf(world, check) < 100 ? 'CHECKING' : 'FINISH',
  createTime: check.createTime,
  networkDiagnosisId: check.id,
});

const checkOf = (request: SimulatedCloudRequest) => {
  for (const network of networksOf(request)) {
    const check = checksOf(network).find(({ id }) => id === request.params.id);
    if (check) return { network, check };
  }
  throw new Refusal(4050, 'The check does not exist');
};

const at = '/service/api/networkdiagnosis';

route('GET', `${at}/group/:groupId/last`, (request) => {
  const [last] = checksOf(networkOf(request, request.params.groupId));
  return last ? stateOf(request.world, last) : {};
});

route('POST', `${at}/group/:groupId/start`, (request) => {
  const { world } = request;
  const checks = checksOf(mayWrite(request, networkOf(request, request.params.groupId)));
  const [last] = checks;
  if (last && percentOf(world, last) < 100) return stateOf(world, last);
  const check = { id: `check-${world.nextId()}`, createTime: Date.now(), starts: world.clock.now(), repairs: [] };
  checks.unshift(check);
  return stateOf(world, check);
});

route('GET', `${at}/:id/progress`, (request) => {
  const { world } = request;
  const { network, check } = checkOf(request);
  const finishPercent = percentOf(world, check);
  const stateOfItem = (item: Item) => {
    const done = (finishPercent * all.length) / 100 - all.indexOf(item);
    if (done < 0) return 'WAIT';
    if (done < 1) return 'RUNNING';
    return item.find(world, network) ? 'RISK' : 'OK';
  };
  const checkItemGroupList = groups.map(({ name, items }) => ({
    name,
    itemList: items.map((item) => ({ name: item.name, state: stateOfItem(item) })),
  }));
  return { ...stateOf(world, check), finishPercent, checkItemGroupList };
});

route('GET', `${at}/:id/result`, (request) => {
  const { network } = checkOf(request);
  return { list: risksOf(request.world, network) };
});

/** Repairs one risk after the other. Those named in the network's document `stubbornRisks` fail. */
route('POST', `${at}/:id/fix`, (request) => {
  const { world } = request;
  const { network, check } = checkOf(request);
  mayWrite(request, network);
  const isUnderWay = check.repairs.some(({ ends }) => ends > world.clock.now());
  if (check.isAccepted || isUnderWay) return {};
  check.isAccepted = true;
  check.repairs = [];
  world.clock.after(REPAIR_DELAY_MS, () => {
    const now = world.clock.now();
    const stubborn: string[] = network.documents.stubbornRisks ?? [];
    const wrong = all.filter((item) => item.repair && item.find(world, network));
    check.isAccepted = false;
    check.repairs = wrong.map(({ name }, i) => ({
      name,
      ends: now + (i + 1) * REPAIR_MS,
      fails: stubborn.includes(name),
    }));
    wrong.forEach((item, i) => {
      if (!stubborn.includes(item.name)) world.clock.after((i + 1) * REPAIR_MS, () => item.repair?.(world, network));
    });
  });
  return {};
});

route('GET', `${at}/:id/fix/state`, (request) => {
  const { repairs } = checkOf(request).check;
  const now = request.world.clock.now();
  const list = repairs.map(({ name, ends, fails }) => ({
    name,
    fixState: ends > now ? 'START' : fails ? 'FAILED' : 'FINISH',
  }));
  const count = (state: string) => list.filter(({ fixState }) => fixState === state).length;
  return { fixCount: count('START'), failedCount: count('FAILED'), list };
});
