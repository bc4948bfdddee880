import { render } from '@testing-library/react-native';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import NetInfoDetailTabs from './NetInfoDetailTabs';

const mockOpened = jest.fn();
jest.mock('./NetworkPage', () => ({
  NetworkPage: ({ route }: { route: { params: { network: NetworkRecord } } }) => {
    require('react').useEffect(() => void mockOpened(route.params.network.lnid), []);
    return null;
  },
}));

test('another network that opens in the same place is a visit of its own', () => {
  const update = jest.spyOn(networkStore, 'updateNetwork').mockResolvedValue(undefined as never);
  const page = (lnid: string, enterNimboNetTimes: number) => {
    const params = { network: { lnid, enterNimboNetTimes } as NetworkRecord, localOnly: false, fromNimbo: true };
    return <NetInfoDetailTabs route={{ key: 'page', name: 'NetInfoDetailTabs', params }} />;
  };
  const { rerender } = render(page('office', 4));
  rerender(page('office', 5));
  rerender(page('hotel', 0));
  expect(mockOpened.mock.calls).toEqual([['office'], ['hotel']]);
  expect(update.mock.calls.map(([{ lnid, enterNimboNetTimes }]) => [lnid, enterNimboNetTimes])).toEqual([
    ['office', 5],
    ['hotel', 1],
  ]);
});
