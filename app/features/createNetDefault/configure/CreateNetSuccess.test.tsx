import { render } from '@testing-library/react-native';
import { navigate } from '#/core/navigation';
import type { Created } from '#/features/createNet';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import CreateNetSuccess from './CreateNetSuccess';

jest.mock('#/core/navigation', () => ({ ...jest.requireActual('#/core/navigation'), navigate: jest.fn() }));
jest.mock('#/features/createNet', () => ({
  ResultPage: ({ created, onWifi }: { created: Created; onWifi: (network: NetworkRecord) => void }) => {
    require('react').useEffect(() => onWifi(created.network), []);
    return null;
  },
}));

test('the Wi-Fis of a new home belong to its stored record, which the cloud may complete later', () => {
  const network = { lnid: 'home' } as NetworkRecord;
  const mainDevice = { productType: 'WIM', productClass: 'ZO-K1' };
  const networkData = { masterList: [mainDevice] };
  const params = { network, mainDevice, networkData, resultCount: 1, resultDeviceList: [] } as unknown as Created;
  render(<CreateNetSuccess route={{ key: 'created', name: 'CreateNetSuccess', params }} />);
  const [screen, opened] = jest.mocked(navigate).mock.calls[0] as unknown as [string, { network: NetworkRecord }];
  expect(screen).toBe('HomeWifiList');
  expect(opened.network).toBe(network);
  expect(network.masterList).toEqual([mainDevice]);
});
