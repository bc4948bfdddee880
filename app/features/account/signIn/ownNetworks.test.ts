/*
 * Takes one network through a sign-out and two later logins. Its `placeDue` must keep it on the
 * phone, hidden from others, until its owner returns and a synchronisation can deliver it.
 */
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { signIn } from '#/model/signIn.fixture';
import { networkStore } from '#/model/store/networkStore';
import { syncNetworks } from '#/model/sync/syncNetworks';
import { useSimulator } from '#/testing/simulator';
import { leaveNetworks, takeOverNetworks } from './ownNetworks';

const sim = useSimulator();
const line = useFaultyLine(sim);
const INSTALLER = 'installer@example.com';
const COLLEAGUE = 'colleague@example.com';

test('a kind of place that has yet to reach the cloud outlasts signing out', async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  const inCloud = () => sim.world.networks.find(({ lnid }) => lnid === 'site');
  await signIn(INSTALLER);
  await networkStore.createNetwork({
    ...{ lnid: 'site', networkName: 'Site', syncNimboStatus: 'NOSYNC' },
    placeDue: { scene: 'HOTEL', alias: '' },
  });
  // Only the request for the place is cut. A network that is otherwise in the cloud would be
  // deleted by `leaveNetworks` if `placeDue` didn't hold it back.
  line.fault = ({ route }) => (route.includes('updscene') ? 'cut' : undefined);
  await syncNetworks();
  expect(inCloud()?.sceneType).not.toBe('HOTEL');

  store.dispatch(appActions.clearAccount());
  await leaveNetworks(INSTALLER);
  expect(networkStore.queryNetwork()).toEqual([]);
  line.mend();
  // The colleague comes first, because his login must neither send the place nor delete the
  // network.
  for (const account of [COLLEAGUE, INSTALLER]) {
    await signIn(account);
    await takeOverNetworks(account);
    await syncNetworks();
    expect(inCloud()?.sceneType === 'HOTEL').toBe(account === INSTALLER);
  }
});
