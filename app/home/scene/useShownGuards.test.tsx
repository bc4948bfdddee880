import { act, renderHook } from '@testing-library/react-native';
import type { AclStaInfo } from '#/model/clients/aclClients';
import { useShownGuards } from './useShownGuards';

let mockIsInFront = true;
jest.mock('#/core/inFront', () => ({ useIsInFront: () => mockIsInFront }));
beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

const leo: AclStaInfo = { mac: '3a62.0c00.0563', alias: 'Leo', isConfigAcl: true };
const mia: AclStaInfo = { mac: '3a62.0c00.0564', alias: 'Mia', isConfigAcl: true };

type Reading = { staList?: AclStaInfo[]; isReading: boolean };

const openTab = (initialProps: Reading) => {
  const { result, rerender } = renderHook(({ staList, isReading }: Reading) => useShownGuards(staList, isReading), {
    initialProps,
  });
  return {
    result,
    read: (staList: AclStaInfo[]) => rerender({ staList, isReading: false }),
    leaveAndReturn: (staList: AclStaInfo[]) => {
      for (const isInFront of [false, true]) {
        mockIsInFront = isInFront;
        rerender({ staList, isReading: false });
      }
    },
  };
};

test('the items wait only a moment for the limits, and a late card only comes when the user returns', () => {
  const { result, read, leaveAndReturn } = openTab({ isReading: true });
  expect(result.current).toBeUndefined();
  act(() => jest.advanceTimersByTime(2000));
  expect(result.current).toEqual([]);
  read([leo]);
  expect(result.current).toEqual([]);
  leaveAndReturn([leo]);
  expect(result.current).toEqual([leo]);
});

test('limits that are added or removed on another phone move nothing while the user looks', () => {
  const { result, read, leaveAndReturn } = openTab({ staList: [leo], isReading: false });
  const awayLeo = { ...leo, onlineStatus: 'OFF' };
  read([awayLeo, mia]);
  expect(result.current).toEqual([awayLeo]);
  // A client that is offline and has no limits is in no list.
  read([mia]);
  expect(result.current).toEqual([{ ...awayLeo, isConfigAcl: false }]);
  leaveAndReturn([mia]);
  expect(result.current).toEqual([mia]);
});
