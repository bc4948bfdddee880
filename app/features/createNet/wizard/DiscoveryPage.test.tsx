import { render, screen } from '@testing-library/react-native';
import { replace } from '#/core/navigation';
import { DiscoveryPage } from './DiscoveryPage';

let mockIsInFront = false;
jest.mock('#/core/inFront', () => ({ ...jest.requireActual('#/core/inFront'), useIsInFront: () => mockIsInFront }));
jest.mock('#/components/header/useHeader', () => ({ useHeader: () => {} }));
jest.mock('#/core/navigation', () => ({
  ...jest.requireActual('#/core/navigation'),
  isOpen: () => true,
  replace: jest.fn(),
  setParams: () => {},
}));
const mockFound = { code: 0, isNewNetwork: false, network: { lnid: 'inn' } };
jest.mock('./useDiscovery', () => ({
  useDiscovery: (_: object, onEnd: (found: object) => void) => {
    require('react').useEffect(() => onEnd(mockFound), []);
    return { outcome: mockFound, searchOptions: { current: {} } };
  },
}));

test('a network that is set up already is opened once the user is back from the help', () => {
  const page = () => <DiscoveryPage route={{ key: 'search', params: { SSID: 'Inn' } }} title="" onBegin={() => {}} />;
  render(page());
  expect(replace).not.toHaveBeenCalled();
  mockIsInFront = true;
  screen.rerender(page());
  expect(jest.mocked(replace).mock.calls).toMatchObject([['NetInfoDetailTabsLocal', { network: { lnid: 'inn' } }]]);
});
