import { render } from '@testing-library/react-native';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { askToHandOver } from './askToHandOver';
import { NetworkPage } from './NetworkPage';

const mockQuery = { isFetching: true };
const mockNothing = () => null;
let later: (() => void) | undefined;
const mockLater = (onLater?: () => void) => {
  later = onLater;
  return null;
};
jest.mock('./networkState', () => ({
  useNetworkState: () => ({ query: { ...mockQuery }, storedCounts: {}, counts: {} }),
  useRenewal: () => {},
}));
jest.mock('./askToHandOver', () => ({ ...jest.requireActual('./askToHandOver'), askToHandOver: jest.fn() }));
jest.mock('../widgets/DefaultWifiCheck', () => ({
  ...jest.requireActual('../widgets/DefaultWifiCheck'),
  DefaultWifiCheck: ({ onLater }: { onLater?: () => void }) => mockLater(onLater),
}));
jest.mock('../scene/programmes/Rating', () => ({ Rating: () => mockNothing() }));
jest.mock('../scene/programmes/SceneProgramTab', () => ({ SceneProgramTab: () => mockNothing() }));
jest.mock('../toolbox/NetworkTools', () => ({ NetworkTools: () => mockNothing() }));
jest.mock('../widgets/NetInfoWarn', () => ({ NetInfoWarn: () => mockNothing() }));
jest.mock('../widgets/WebTunnel', () => ({ WebTunnel: () => mockNothing() }));
jest.mock('./SceneChoices', () => ({ SceneChoices: () => mockNothing() }));
jest.mock('./ScenePrograms', () => ({ ScenePrograms: () => mockNothing() }));
jest.mock('#/components/header/useHeader', () => ({ useHeader: () => {} }));
jest.mock('#/core/navigation', () => ({ setParams: () => {}, useBackButton: () => {} }));

test.each([
  ['@Tolvar-m2B90', 'online', 0],
  ['@Tolvar-m2B90', 'offline', 0],
  ['Linden Street 3', 'online', 1],
])('with the Wi-Fi %s, %s, the installer is asked %d times to hand a new home over', (ssidName, state, times) => {
  jest.mocked(askToHandOver).mockClear();
  const home = { createTime: Date.now(), masterList: [{ productType: 'WIM' }] } as NetworkRecord;
  const route = { key: 'a', name: 'NetInfoDetailTabs', params: { network: home, fromNimbo: true } } as const;
  const page = () => <NetworkPage route={route as never} />;
  mockQuery.isFetching = true;
  const { rerender } = render(page());
  // The Wi-Fi of an offline router can't be changed.
  Object.assign(home, { skills: state === 'online' ? ['configWifi'] : [], ssidList: [{ ssidName }] });
  // The page reads again while it is open.
  for (const isFetching of [false, true, false]) {
    mockQuery.isFetching = isFetching;
    rerender(page());
  }
  expect(askToHandOver).toHaveBeenCalledTimes(times);
  // The question for the Wi-Fi is answered.
  later?.();
  later?.();
  expect(askToHandOver).toHaveBeenCalledTimes(1);
});
