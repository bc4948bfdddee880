/*
 * Keeps the risk checks of a network as a list in its `documents`, newest first, and derives their
 * progress from the world's clock at each request. A client starts a check, polls its progress,
 * reads the result, asks for a fix and polls the state of that. The findings aren't stored: `find`
 * runs anew on the network as it is at that moment, so a repaired risk vanishes from the result of
 * an older check too. Repairs run on timers of the clock and change the radios in the world.
 */
import { demandWriting, devicesOf, lanOfNetwork, networkOf, networksOf, onlineStatusOf } from '../cloudWorld';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';
import type { Device, Doc, Network, SsidEntry, World } from '../world';

// The cloud checks a network for risks. It finds faults of the simulated devices, and repairs them there.

type Risk = Doc & { name: string };
/**
 * A kind of risk. `find` returns undefined when the network doesn't have it, otherwise the fields
 * to report, to which `risksOf` adds the name. An item without `repair` is reported, but a fix
 * leaves it out. `stubbornRisks` refers to items by their name, so a new name has to be changed
 * there too.
 */
type CheckItem = {
  name: string;
  find(world: World, network: Network): Omit<Risk, 'name'> | undefined;
  repair?(world: World, network: Network): void;
};

const CROWDED_PERCENT = 36;
/**
 * One radio at the limit is enough: a device with `chutil` 10 and 36 counts, one with 10 and 35
 * doesn't.
 */
export const crowdedDevicesOf = (world: World, network: Network) =>
  devicesOf(world, network).filter(({ radios }) => radios.some(({ chutil }) => chutil >= CROWDED_PERCENT));

/**
 * A power that is a word becomes NaN, which isn't below 50, so it doesn't make a device weak.
 * Neither does 50 itself.
 */
export const weakDevicesOf = (world: World, network: Network) =>
  devicesOf(world, network).filter(({ radios }) => radios.some(({ power }) => Number(power) < 50));

/**
 * Returns undefined for no devices, because `risksOf` would list an object with a count of 0 as a
 * risk.
 */
const riskOfDevices = (devices: Device[], fields: Doc) =>
  devices.length ? { riskDeviceCount: devices.length, ...fields } : undefined;
const repairableRiskOf = (devices: Device[]) =>
  riskOfDevices(devices, { supportFixList: devices.map(({ serialNumber: sn }) => ({ sn })) });

const groups: { name: string; items: CheckItem[] }[] = [
  {
    name: 'Wi-Fi',
    items: [
      {
        name: 'Crowded channels',
        find: (world, network) => repairableRiskOf(crowdedDevicesOf(world, network)),
        repair: (world, network) => {
          // Sets all radios of a device that was found, not just the crowded one. The new value
          // must stay below `CROWDED_PERCENT`, or the risk would still be found after its repair.
          for (const radio of crowdedDevicesOf(world, network).flatMap(({ radios }) => radios)) radio.chutil = 12;
        },
      },
      {
        name: 'Radios with little power',
        find: (world, network) => repairableRiskOf(weakDevicesOf(world, network)),
        repair: (world, network) => {
          for (const radio of weakDevicesOf(world, network).flatMap(({ radios }) => radios)) radio.power = 100;
        },
      },
      {
        name: 'Wi-Fi without a password',
        find: (world, network) => {
          const ssids: SsidEntry[] = lanOfNetwork(world, network.lnid)?.documents.wireless?.ssidList ?? [];
          const openSsids = ssids.filter(({ encryptionMode }) => encryptionMode === 'open');
          if (!openSsids.length) return undefined;
          const names = openSsids.map(({ ssidName }) => ssidName).join(', ');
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
          const offlineDevices = devices.filter((device) => onlineStatusOf(world, device) !== 'ON');
          // Has an entry for each device, while the count covers just those offline: with one of
          // three offline, the count is 1 and the list has three entries.
          const unSupportFixList = devices.map((device) => ({
            sn: device.serialNumber,
            resultState: offlineDevices.includes(device) ? 'ERROR' : 'OK',
            suggestion: 'Check its power supply and its network cable.',
          }));
          return riskOfDevices(offlineDevices, { unSupportFixList });
        },
      },
    ],
  },
];

/**
 * This order decides when an item has its turn in the progress, and which repair comes first.
 */
const allItems = groups.flatMap(({ items }) => items);

export const risksOf = (world: World, network: Network): { itemList: Risk[] }[] =>
  groups.map(({ items }) => ({
    itemList: items.flatMap(({ name, find }) => {
      const risk = find(world, network);
      return risk ? [{ name, ...risk }] : [];
    }),
  }));

type Repair = { name: string; ends: number; fails: boolean };
/** `isAccepted`: a repair was requested and has not begun yet. */
type Check = { id: string; createTime: number; starts: number; repairs: Repair[]; isAccepted?: boolean };

const CHECK_MS = 20000;
const REPAIR_MS = 8000;
const REPAIR_DELAY_MS = 4000;

/**
 * Creates the list on first use and returns the stored array itself, so a check that a caller puts
 * into it is kept.
 */
const checksOf = ({ documents }: Network): Check[] => {
  documents.riskChecks ??= [];
  return documents.riskChecks;
};
/**
 * Gives 25 five seconds after the start, and stays at 100 once `CHECK_MS` have passed.
 */
const percentOf = (world: World, { starts }: Check) =>
  Math.min(100, Math.floor((100 * (world.clock.now() - starts)) / CHECK_MS));
const stateOf = (world: World, check: Check) => ({
  state: percentOf(world, check) < 100 ? 'CHECKING' : 'FINISH',
  createTime: check.createTime,
  networkDiagnosisId: check.id,
});

/**
 * The path names the check but not its network, so this searches the networks of the request. It
 * returns the network as well, since a `Check` holds no reference to it.
 */
const demandCheck = (request: SimulatedCloudRequest) => {
  for (const network of networksOf(request)) {
    const check = checksOf(network).find(({ id }) => id === request.params.id);
    if (check) return { network, check };
  }
  throw new Refusal(4050, 'The check does not exist');
};

const DIAGNOSIS = '/service/api/networkdiagnosis';

route('GET', `${DIAGNOSIS}/group/:groupId/last`, (request) => {
  const [lastCheck] = checksOf(networkOf(request, request.params.groupId));
  return lastCheck ? stateOf(request.world, lastCheck) : {};
});

route('POST', `${DIAGNOSIS}/group/:groupId/start`, (request) => {
  const { world } = request;
  const checks = checksOf(demandWriting(request, networkOf(request, request.params.groupId)));
  const [lastCheck] = checks;
  // While a check is under way, a further start returns that one, with the same id, instead of
  // adding another.
  if (lastCheck && percentOf(world, lastCheck) < 100) return stateOf(world, lastCheck);
  // Progress counts from `starts`, which is in the world's clock. `createTime` is the computer's
  // time and is merely reported.
  const check = { id: `check-${world.nextId()}`, createTime: Date.now(), starts: world.clock.now(), repairs: [] };
  checks.unshift(check);
  return stateOf(world, check);
});

route('GET', `${DIAGNOSIS}/:id/progress`, (request) => {
  const { world } = request;
  const { network, check } = demandCheck(request);
  const finishPercent = percentOf(world, check);
  const stateOfItem = (item: CheckItem) => {
    // Spreads the percentage evenly over the items. With four items, 25 percent gives 1 for the
    // first, which is done, 0 for the second, which is running, and -1 for the third, which waits.
    const done = (finishPercent * allItems.length) / 100 - allItems.indexOf(item);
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

route('GET', `${DIAGNOSIS}/:id/result`, (request) => {
  const { network } = demandCheck(request);
  return { list: risksOf(request.world, network) };
});

/** Repairs one risk after the other. Those named in the network's document `stubbornRisks` fail. */
route('POST', `${DIAGNOSIS}/:id/fix`, (request) => {
  const { world } = request;
  const { network, check } = demandCheck(request);
  demandWriting(request, network);
  // `isAccepted` covers the delay until the repairs are planned, `isUnderWay` the time from then
  // to the end of the last one. Without the former, a second request during the delay would plan
  // everything twice.
  const isUnderWay = check.repairs.some(({ ends }) => ends > world.clock.now());
  if (check.isAccepted || isUnderWay) return {};
  check.isAccepted = true;
  // Drops the outcome of an earlier fix, so that `fix/state` returns an empty list until the new
  // repairs are planned.
  check.repairs = [];
  world.clock.after(REPAIR_DELAY_MS, () => {
    const now = world.clock.now();
    const stubbornRisks: string[] = network.documents.stubbornRisks ?? [];
    // Looks for risks when the delay is over, not when the request came, so a fault that has gone
    // by then gets no repair.
    const failedItems = allItems.filter((item) => item.repair && item.find(world, network));
    check.isAccepted = false;
    // Two risks found at time 0 end at 8000 and 16000.
    check.repairs = failedItems.map(({ name }, i) => ({
      name,
      ends: now + (i + 1) * REPAIR_MS,
      fails: stubbornRisks.includes(name),
    }));
    // `i` counts the stubborn risks too, so that each repair takes effect at the time given in
    // `ends`. A stubborn risk gets no timer, and its fault stays.
    failedItems.forEach((item, i) => {
      if (!stubbornRisks.includes(item.name))
        world.clock.after((i + 1) * REPAIR_MS, () => item.repair?.(world, network));
    });
  });
  return {};
});

route('GET', `${DIAGNOSIS}/:id/fix/state`, (request) => {
  const { repairs } = demandCheck(request).check;
  const now = request.world.clock.now();
  // A failure shows once its time is over. Until then a stubborn risk reads `START` like the
  // others.
  const list = repairs.map(({ name, ends, fails }) => ({
    name,
    fixState: ends > now ? 'START' : fails ? 'FAILED' : 'FINISH',
  }));
  const count = (state: string) => list.filter(({ fixState }) => fixState === state).length;
  return { fixCount: count('START'), failedCount: count('FAILED'), list };
});
