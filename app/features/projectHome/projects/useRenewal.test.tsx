import { act, renderHook } from '@testing-library/react-native';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { noteRestart } from '#/model/devices/sentAway';
import { networkStore } from '#/model/store/networkStore';
import { OWN } from './projectTabs';
import { useRenewal } from './useRenewal';

let mockIsInFront = true;
let mockIsWhole = true;
const mockSync = jest.fn(async () => {});
jest.mock('#/core/inFront', () => ({ ...jest.requireActual('#/core/inFront'), useIsInFront: () => mockIsInFront }));
jest.mock('#/model/sync/syncNetworks', () => ({
  syncNetworks: () => mockSync(),
  syncShareNetworks: async () => {},
  isListWhole: () => mockIsWhole,
}));

let hasInternet: boolean | undefined;
const openList = () => renderHook(() => useRenewal(OWN, true, hasInternet));

beforeAll(() => networkStore.createNetwork({ lnid: 'inn', syncNimboStatus: 'SYNCOK' }));

test('the open list is read again when it may have changed, but not at once again', async () => {
  jest.useFakeTimers();
  hasInternet = undefined;
  const { rerender, unmount } = openList();
  const countReads = async (minutes: number) => {
    rerender({});
    await act(() => jest.advanceTimersByTimeAsync(minutes * 60000));
    const { length } = mockSync.mock.calls;
    mockSync.mockClear();
    return length;
  };
  const steps: [what: string, happen: () => void, minutes: number, reads: number][] = [
    ['The user opens it', () => {}, 0, 1],
    ['The first check finds Internet', () => (hasInternet = true), 19, 0],
    ['It is old', () => {}, 1, 1],
    ['Another screen covers it', () => (mockIsInFront = false), 30, 0],
    ['The user comes back after a long time', () => (mockIsInFront = true), 0, 1],
    ['Another screen covers it for a moment', () => (mockIsInFront = false), 1, 0],
    ['The user comes back soon', () => (mockIsInFront = true), 0, 0],
    ['The Internet is gone', () => (hasInternet = false), 0, 0],
    ['The Internet is back', () => (hasInternet = true), 0, 1],
    ['Devices come back to the cloud', () => {}, 10, 4],
    ['They are back', () => {}, 10, 0],
    ['Devices restart', () => noteRestart({ lnid: 'inn' }, { serialNumber: 'G1R1' } as DeviceRecord), 10, 2],
    ['The cloud returns a part of the list', () => (mockIsWhole = false), 4, 2],
  ];
  const counted: [string, number][] = [];
  for (const [what, happen, minutes] of steps) {
    happen();
    counted.push([what, await countReads(minutes)]);
  }
  expect(counted).toEqual(steps.map(([what, , , reads]) => [what, reads]));
  unmount();
  jest.useRealTimers();
});
