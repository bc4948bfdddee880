import { renderHook } from '@testing-library/react-native';
import { appEvents } from '#/core/events';
import { useCardEvent } from './useCardEvent';

let mockFocused = true;
jest.mock('#/core/inFront', () => ({ useIsInFront: () => mockFocused }));

test('of two pages of a network only the one in front does what its cards ask for', () => {
  const [onSite, cloud] = [jest.fn(), jest.fn()];
  const below = renderHook(() => useCardEvent('listenDoToolbox', onSite));
  mockFocused = false;
  below.rerender({});
  mockFocused = true;
  renderHook(() => useCardEvent('listenDoToolbox', cloud));
  appEvents.emit('listenDoToolbox', { key: 'dhcp_snooping' });
  expect([onSite.mock.calls.length, cloud.mock.calls]).toEqual([0, [[{ key: 'dhcp_snooping' }]]]);
});
