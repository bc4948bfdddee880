import { configure } from '#/core/settings';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import {
  emptyFilter,
  filterLabel,
  filterProjectList,
  pressOption,
  resetOptions,
  searchProjects,
} from './projectFilter';

const DAY = 24 * 3600000;
const current = 2_000_000_000_000;
const project = (lnid: string, sceneType: string | undefined, days: number, more: Partial<NetworkRecord> = {}) => ({
  lnid,
  networkName: `Project ${lnid}`,
  sceneType,
  createTime: current - days * DAY,
  ...more,
});
const projects: NetworkRecord[] = [
  project('hotel', 'HOTEL', 365, { onlineCount: 3, issueNum: 2 }),
  project('darkHotel', 'HOTEL', 366, { onlineCount: 0, issueNum: 0 }),
  project('bridge', 'COMMON', 10, { onlineCount: 2, isBridgeProject: true }),
  project('church', 'CHURCH', 729),
  project('bare', undefined, 730),
  project('bridgeScene', 'BRIDGE', 1000, { onlineCount: 1 }),
];

/** Presses options by their place: `[0, 'HOTEL']` or `[1, 0]`. */
const choose = (...choices: [number, string | number][]) =>
  choices.reduce((filter, [index, which]) => {
    const option = filter[index]?.find((each, position) => position === which || each.sceneType === which);
    return option ? pressOption(filter, index, option) : filter;
  }, emptyFilter());
const found = (filter: ReturnType<typeof choose>) =>
  filterProjectList(projects, filter, current).map(({ lnid }) => lnid);

beforeAll(() => void configure({ edition: 'intl' }));

test.each<[Parameters<typeof choose>, string]>([
  [[], 'hotel darkHotel bridge church bare bridgeScene'],
  [[[0, 'ONLINE']], 'hotel bridge bridgeScene'],
  [[[0, 'HOTEL']], 'hotel darkHotel'],
  [
    [
      [0, 'ONLINE'],
      [0, 'HOTEL'],
    ],
    'hotel',
  ],
  [[[0, 'BRIDGE']], 'bridgeScene bridge'],
  [[[0, 'OTHER']], 'church bare bridgeScene'],
  [[[1, 0]], 'hotel'],
  [[[1, 1]], 'darkHotel bridge church bare bridgeScene'],
  [[[2, 0]], 'hotel bridge'],
  [[[2, 1]], 'darkHotel church'],
  [[[2, 2]], 'bare bridgeScene'],
  [
    [
      [0, 'HOTEL'],
      [2, 1],
    ],
    'darkHotel',
  ],
])('%j finds %s', (choices, expected) => {
  expect(found(choose(...choices)).join(' ')).toBe(expected);
});

test('several types can be chosen, but only one age; the bar names what is chosen', () => {
  const filter = choose([0, 'HOTEL'], [0, 'SMB'], [2, 0], [2, 1]);
  expect([0, 1, 2].map((index) => filterLabel(filter, index))).toEqual(['Hotel, Office', 'Alarms', '1 to 2 years ago']);
  expect(filterLabel(resetOptions(filter, 0), 0)).toBe('Type');
  expect(filterLabel(choose([2, 1], [2, 1]), 2)).toBe('Created');
});

test('a search looks into the names, whatever their case', () => {
  expect(searchProjects(projects, ' DARK').map(({ lnid }) => lnid)).toEqual(['darkHotel']);
  expect(searchProjects(projects, ' ')).toHaveLength(projects.length);
});
