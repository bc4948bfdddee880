import { waitFor } from '@testing-library/react-native';
import { commonDelay } from '#/core/helpers/time';
import * as navigation from '#/core/navigation';
import { queryClient } from '#/core/useRead';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { signIn } from '#/model/signIn.fixture';
import { networkStore } from '#/model/store/networkStore';
import { syncEnd } from '#/model/sync/syncRun';
import * as reachability from '#/platform/reachability';
import { useSimulator } from '#/testing/simulator';
import { beginWork } from './lifecycle';

const sim = useSimulator();
const line = useFaultyLine(sim);
const listen = jest.spyOn(reachability, 'addConnectionListener');

const connect = (isConnected: boolean) => {
  for (const [listener] of listen.mock.calls) listener({ type: 'wifi', isConnected, isConnectionExpensive: false });
};

beforeAll(async () => {
  for (const name of ['log', 'debug'] as const) jest.spyOn(console, name).mockImplementation(() => {});
  await signIn();
  beginWork();
});

test('a user who returns sees which devices he can still reach from afar: their tunnels close after an hour', () => {
  const key = ['tunnelTargets', 'maplestreet001'];
  queryClient.setQueryData(key, []);
  connect(true);
  expect(queryClient.getQueryState(key)?.isInvalidated).toBe(true);
});

test('when the connection is back, the list in front is read again, and once more only if the cloud failed', async () => {
  const shownScreen = jest.spyOn(navigation, 'currentNav');
  shownScreen.mockReturnValue({ index: 0, routes: [{ routeName: 'Project' }] });
  for (const isFailing of [true, false]) {
    line.fault = () => (isFailing ? 'cut' : undefined);
    connect(true);
    await commonDelay(2000);
    line.mend();
    await commonDelay(2500);
    await syncEnd();
    expect(line.requests.some(({ route }) => route.includes('/networks/list'))).toBe(isFailing);
  }
  shownScreen.mockRestore();
}, 40000);

test('a network that was made offline goes to the cloud when the connection is back', async () => {
  await networkStore.createNetwork({ lnid: 'cellar', lgid: '0', networkName: 'Cellar', syncNimboStatus: 'NOSYNC' });
  const isInCloud = async (isConnected: boolean) => {
    connect(isConnected);
    await syncEnd();
    return sim.world.networks.some(({ lnid }) => lnid === 'cellar');
  };
  expect([await isInCloud(false), await isInCloud(true)]).toEqual([false, true]);

  // The cloud fails for some seconds just as the connection returns.
  await networkStore.createNetwork({ lnid: 'attic', lgid: '0', networkName: 'Attic', syncNimboStatus: 'NOSYNC' });
  line.fault = () => 'cut';
  await isInCloud(true);
  await commonDelay(5000);
  line.mend();
  await waitFor(() => expect(sim.world.networks.some(({ lnid }) => lnid === 'attic')).toBe(true), { timeout: 20000 });
}, 40000);
