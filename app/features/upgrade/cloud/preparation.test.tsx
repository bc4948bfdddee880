import { QueryClientProvider } from '@tanstack/react-query';
import { render, screen, waitFor } from '@testing-library/react-native';
import { queryClient } from '#/core/useRead';
import { withShortTimeouts } from '#/model/faultyLine.fixture';
import { networkOf, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { useSimulator } from '#/testing/simulator';
import { beginUpgrade, callOff } from './beginUpgrade';
import { getNewestJobId, updateAllIn } from './cloudUpgradeApi';
import { deviceUpgradeProcess } from './deviceUpgradeProcess';
import UpgradeDevice from './UpgradeDevice';
import Upgrading from './Upgrading';

const opened: [name: string, params: { isScheduleJob?: boolean }][] = [];
jest.mock('#/core/navigation', () => ({
  ...jest.requireActual('#/core/navigation'),
  navigate: (...route: (typeof opened)[number]) => opened.push(route),
  replace: (...route: (typeof opened)[number]) => opened.push(route),
}));
jest.mock('#/core/storage/untilDone', () => ({ untilDone: () => () => {} }));
jest.mock('#/components/header/useHeader', () => ({ useHeader: () => {} }));
jest.mock('./CardList', () => ({ CardList: ({ above }: { above: unknown }) => above }));

const sim = useSimulator();
let hotel: NetworkRecord;

beforeAll(async () => {
  for (const name of ['log', 'debug'] as const) jest.spyOn(console, name).mockImplementation();
  await signIn();
  hotel = networkOf(sim, 'harborview0001');
});
let clock: jest.SpyInstance | undefined;
afterEach(() => {
  queryClient.clear();
  clock?.mockRestore();
});

type Job = { aborted?: boolean; starts: number; ends: number };

/** The cloud goes on listing a cancelled upgrade for this time. */
const ABORT_DELAY_MS = 100;
const LIST_DELAY_MS = 100;

/** Has the cloud list a new plan soon, an upgrade that begins at once only when `list` is called, and cancel late. */
const delayJobs = () => {
  const jobs: Job[] = [];
  const unlistedJobs: Job[] = [];
  const list = () => jobs.splice(0, 0, ...unlistedJobs.splice(0));
  const unshift = (job: Job) => {
    let abortedAt = Number.POSITIVE_INFINITY;
    const abort = () => {
      abortedAt = Date.now();
    };
    Object.defineProperty(job, 'aborted', { get: () => Date.now() > abortedAt + ABORT_DELAY_MS, set: abort });
    if (job.starts > sim.world.clock.now()) setTimeout(list, LIST_DELAY_MS);
    return unlistedJobs.push(job);
  };
  const network = sim.world.networks.find(({ lnid }) => lnid === hotel.lnid);
  Object.assign(network?.documents ?? {}, { upgradeJobs: Object.assign(jobs, { unshift }) });
  return { jobs, list };
};

const PLAN = 'Planned for';
const NO_PLAN = 'Nothing is planned any more';
const PREPARATION = 'Preparing the upgrade';
const PROGRESS = 'Installing the new firmware';

/** What the button "Firmware upgrade" opens. */
const pageOf = ([name, { isScheduleJob }]: (typeof opened)[number]) => (isScheduleJob ? PLAN : name);

test.each([
  // The user plans, begins and calls off. "list": the cloud lists what he has begun. "over": it has ended, or another
  // user has cancelled it. "wait": three minutes pass. Then follow what the page of his last order shows, and what the
  // button "Firmware upgrade" opens.
  ['plan', PLAN, PLAN],
  ['plan, over', NO_PLAN, 'UpgradeDevice'],
  ['plan, call off', NO_PLAN, 'UpgradeDevice'],
  ['plan, call off, plan', PLAN, PLAN],
  ['begin', PREPARATION, 'Upgrading'],
  ['begin, list', PROGRESS, 'Upgrading'],
  ['plan, call off, begin', PREPARATION, 'Upgrading'],
  ['plan, call off, begin, list', PROGRESS, 'Upgrading'],
  ['begin, list, over, begin', PREPARATION, 'Upgrading'],
  ['begin, list, over', 'UpgradeLog', 'UpgradeDevice'],
  // The cloud has accepted it, but never begins.
  ['begin, wait', 'UpgradeLog', 'UpgradeDevice'],
])('%s: %s', async (events, shown, next) => {
  const { jobs, list } = delayJobs();
  const happenings: Record<string, () => unknown> = {
    plan: () => beginUpgrade(hotel, () => updateAllIn(hotel.nimboGroupId, true, 4, true), true),
    begin: () => beginUpgrade(hotel, () => updateAllIn(hotel.nimboGroupId)),
    list,
    'call off': async () => {
      const id = `${await getNewestJobId(hotel)}`;
      expect(await withShortTimeouts(() => callOff(hotel, id))).toBe(true);
    },
    over: () => Object.assign(jobs[0] ?? {}, { ends: 0 }),
    wait: () => {
      const later = Date.now() + 3 * 60000;
      clock = jest.spyOn(Date, 'now').mockReturnValue(later);
    },
  };
  for (const event of events.split(', ')) {
    // Devices come back with their old firmware.
    for (const device of sim.world.devices) Object.assign(device, { awayUntil: 0, documents: { firmware: 'kept' } });
    await happenings[event]?.();
  }
  for (const device of sim.world.devices) device.awayUntil = 0;

  opened.length = 0;
  const params = { network: hotel, fromNimbo: true };
  const isPlan = events.lastIndexOf('plan') > events.lastIndexOf('begin');
  render(
    <QueryClientProvider client={queryClient}>
      {isPlan ? (
        <UpgradeDevice route={{ key: 'a', name: 'UpgradeDevice', params: { ...params, isScheduleJob: true } }} />
      ) : (
        <Upgrading route={{ key: 'b', name: 'Upgrading', params }} />
      )}
    </QueryClientProvider>,
  );
  if (shown === 'UpgradeLog') await waitFor(() => expect(opened.map(pageOf)).toEqual([shown]));
  else await screen.findByText(new RegExp(`^${shown}`));
  screen.unmount();

  opened.length = 0;
  await deviceUpgradeProcess(undefined, hotel, true);
  expect(opened.map(pageOf)).toEqual([next]);
});
