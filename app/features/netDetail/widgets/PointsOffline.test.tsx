import { screen } from '@testing-library/react-native';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { queryClient } from '#/core/useRead';
import NetDevInfo from '#/features/devDetail/list/NetDevInfo';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import * as devicesList from '#/model/devices/getDevicesList';
import { noteRestart, noteSentAway } from '#/model/devices/sentAway';
import { networkOf } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Counts } from '#/model/topology/TopoLayer';
import { DevicesNow } from '../networkPage/Figures';
import { useScreenOnSite } from '../screenOnSite.fixture';
import { PointsOffline } from './PointsOffline';

jest.mock('#/components/header/useHeader', () => ({ useHeader: () => {} }));

/** In place of what the page has read. */
let mockState: object | undefined;
jest.mock('../networkPage/networkState', () => {
  const networkState = jest.requireActual('../networkPage/networkState');
  return { ...networkState, useNetworkState: (...target: []) => mockState ?? networkState.useNetworkState(...target) };
});

const { sim, show } = useScreenOnSite();

const listOf = (network: NetworkRecord) => (
  <NetDevInfo route={{ key: 'a', name: 'NetDevInfo', params: { network, fromNimbo: true } }} />
);
const noteOf = (network: NetworkRecord) => <PointsOffline network={network} fromNimbo />;
const figureOf = (network: NetworkRecord) => <DevicesNow network={network} fromNimbo />;

test.each([
  ['the network’s page', noteOf, 'Restarting: Reception', '1 access point offline'],
  ['the list of devices', listOf, 'Restarting: Reception', 'Offline: Meeting room'],
  // The number doesn't tell which ones are offline.
  ['the number of devices, later', figureOf, 'Restarting', 'Restarting'],
])(
  'an access point that the user has restarted isn’t called offline, others are: %s',
  async (_, pageOf, restartingText, offlineText) => {
    const pointCalled = (name: string) => {
      const device = sim.world.devices.find(({ hostName }) => hostName === name);
      if (!device) throw new Error(`no ${name}`);
      return device;
    };
    const [restartedPoint, brokenPoint] = [pointCalled('Reception'), pointCalled('Meeting room')];
    const network = networkOf(sim, 'maplestreet001');
    const productTypeCountList = [{ productType: 'KIV', iconName: '', onlineCount: 5, offlineCount: 0, totalCount: 5 }];
    const { serialNumber } = restartedPoint;
    noteRestart({ ...network, productTypeCountList }, { serialNumber, onlineStatus: 'ON' } as DeviceRecord);
    restartedPoint.awayUntil = Number.POSITIVE_INFINITY;
    show(pageOf(network));
    await screen.findByText(restartingText, {}, { timeout: 10000 });
    expect(screen.queryByText(I18n.t('devDetail.why'))).toBeNull();

    brokenPoint.status = 'OFF';
    store.dispatch(appActions.clearCloudDeviceList());
    await queryClient.refetchQueries({ type: 'active' });
    await screen.findByText(offlineText);
    brokenPoint.status = 'ON';
    store.dispatch(appActions.clearCloudDeviceList());
  },
  20000,
);

const restartOne = (network: NetworkRecord) =>
  noteRestart(network, { serialNumber: network.lnid, onlineStatus: 'ON' } as DeviceRecord);
const updateAll = (network: NetworkRecord) => noteSentAway(network, 'updating');

test.each([
  ['one restarts', restartOne, 4, ['Restarting']],
  ['they are updated', updateAll, 3, [I18n.t('deviceUpdate.upgrading')]],
])('if it can’t be read which devices are offline, their number tells it: %s', async (lnid, order, online, texts) => {
  const countsOf = (onlineCount: number): Counts => ({ onlineCount, offlineCount: 5 - onlineCount, totalCount: 5 });
  const layersWith = (onlineCount: number) => [
    { ...countsOf(onlineCount), index: 0, name: 'apLayer' as const, members: [] },
  ];
  const network: NetworkRecord = { lnid, layers: layersWith(5) };
  order(network);
  network.layers = layersWith(online);
  mockState = { counts: countsOf(online) };
  const refusal = { success: false, msg: 'busy', deviceList: [] };
  const read = jest.spyOn(devicesList, 'getDevicesList').mockResolvedValue(refusal);
  show(noteOf(network));
  for (const text of texts) await screen.findByText(text);
  expect(screen.queryAllByText(/./)).toHaveLength(texts.length);
  read.mockRestore();
  mockState = undefined;
});
