import { waitFor } from '@testing-library/react-native';
import { commonDelay } from '#/core/helpers/time';
import { queryClient } from '#/core/useRead';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { mayWrite } from '#/model/share/isShared';
import { networkOf, onSite, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { useSimulator } from '#/testing/simulator';
import { askForNetwork, readNetwork, stateKey } from './readNetwork';

const sim = useSimulator();
const line = useFaultyLine(sim);

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
});
afterAll(() => queryClient.clear());

test('after a visit by the other way, a network is read anew, even if an earlier read still runs', async () => {
  const hotel = await onSite(sim, 'harborview0001');
  const lan = sim.world.lans.find(({ id }) => id === 'hotel');
  if (lan) lan.internet = false;
  let arrive = () => {};
  const near = new Promise<void>((resolve) => (arrive = resolve));
  line.fault = async ({ route }) => void (route.includes('/device/list') && (await near));
  await askForNetwork(hotel);
  await commonDelay(100);
  void readNetwork(hotel, false);
  queryClient.setQueryData(stateKey(hotel, false), hotel);
  await commonDelay(300);
  await askForNetwork(hotel);
  line.mend();
  arrive();
  const isRead = { status: 'success', fetchStatus: 'idle' };
  await waitFor(() => expect(queryClient.getQueryState(stateKey(hotel, true))).toMatchObject(isRead), {
    timeout: 10000,
  });
  expect(hotel).toMatchObject({ onlineCount: 0, totalCount: 29 });
  expect(queryClient.getQueryData(stateKey(hotel, false))).toBeUndefined();
});

test('the user may change a shared network as soon as its owner allows that', async () => {
  const guest = sim.world.accounts.find(({ account }) => account === 'colleague@example.com');
  const hotel = sim.world.networks.find(({ lnid }) => lnid === 'harborview0001');
  if (!guest || !hotel) throw new Error('They are gone.');
  const share = { accountId: guest.id, privilege: 'READ' as 'READ' | 'WRITE', shareCode: '', since: 0 };
  hotel.shares = [share];
  await signIn(guest.account);
  const network: NetworkRecord = { ...networkOf(sim, hotel.lnid), isShared: true, syncNimboStatus: 'SYNCOK' };
  await readNetwork(network, true);
  expect(mayWrite(network)).toBe(false);
  share.privilege = 'WRITE';
  await readNetwork(network, true);
  expect(mayWrite(network)).toBe(true);
});
