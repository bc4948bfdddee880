import { act, render } from '@testing-library/react-native';
import { ask } from '#/components/overlay/ask';
import NewRouterOffer from './NewRouterOffer';

const FACTORY_SSID = '@Tolvar-m2B90';
let mockSsid = '';
let mockScreenKey = '';
jest.mock('#/components/overlay/ask', () => ({ ask: jest.fn() }));
jest.mock('#/features/projectHome', () => ({ useTurn: (isWanted: boolean) => isWanted }));
jest.mock('#/core/rememberScreen', () => ({
  rememberScreen: () => {
    const screenKey = mockScreenKey;
    return () => mockScreenKey === screenKey;
  },
}));
jest.mock('#/services/device/phoneWifi', () => ({ readCurrentSsid: async () => mockSsid }));
jest.mock('#/model/create/unfinishedProjects', () => ({
  readUnfinishedProjects: async () => [{ foundOn: '@Tolvar-m2B90' }],
}));

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test.each<[string, { ssid?: string; screenKey?: string }, number]>([
  ['isn’t offered if it gets its new Wi-Fi after all', { ssid: 'Linden' }, 0],
  ['isn’t offered over the page that the user has opened', { screenKey: 'PrePareNet' }, 0],
  ['is offered if its Wi-Fi stays', {}, 1],
])('a router whose setup was interrupted %s', async (_, { ssid = FACTORY_SSID, screenKey = 'Project' }, offers) => {
  [mockSsid, mockScreenKey] = [FACTORY_SSID, 'Project'];
  render(<NewRouterOffer />);
  await act(() => jest.advanceTimersByTimeAsync(1000));
  [mockSsid, mockScreenKey] = [ssid, screenKey];
  await act(() => jest.advanceTimersByTimeAsync(60000));
  expect(ask).toHaveBeenCalledTimes(offers);
});
