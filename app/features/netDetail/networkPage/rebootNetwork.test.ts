import { readRestart } from '#/model/devices/sentAway';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { networkOf, onSite, signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import { rebootNetwork } from './rebootNetwork';

const sim = useSimulator();
const line = useFaultyLine(sim, '/');
const hotelDevices = () => sim.world.devices.filter(({ networkId }) => networkId === 'harborview0001');

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
});

test('if a restart fails, the user reads why', async () => {
  const clinic = networkOf(sim, 'riverside00001');
  await expect(rebootNetwork({ lnid: 'phone-only' }, true)).rejects.toThrow('not confirmed');
  await rebootNetwork(clinic, true);
  // They are all restarting now.
  await expect(rebootNetwork(clinic, true)).rejects.toThrow('not confirmed');
  const cafe = sim.world.networks.find(({ lnid }) => lnid === 'oldtowncafe001');
  for (const share of cafe?.shares ?? []) share.privilege = 'READ';
  await expect(rebootNetwork(networkOf(sim, 'oldtowncafe001'), true)).rejects.toThrow('may not');
  const hotel = await onSite(sim, 'harborview0001');
  expect(hotelDevices().length).toBeGreaterThan(0);
  await rebootNetwork(hotel, false);
});

test('a refused restart is not followed', async () => {
  line.fault = ({ route }) => (route.includes('/device/reboot') ? { code: 1, msg: 'busy' } : undefined);
  await expect(rebootNetwork(networkOf(sim, 'maplestreet001'), true)).rejects.toThrow('not confirmed');
  expect((await readRestart('maplestreet001')).restart).toBeUndefined();
  line.mend();
});

test('a user who has been signed out reads that, not to look after the devices', async () => {
  line.fault = () => ({ code: 2, msg: 'access key missing' });
  await expect(rebootNetwork(networkOf(sim, 'harborview0001'), true)).rejects.toThrow('signed out');
  line.mend();
  await signIn();
});

test.each([true, false])(
  'a restart whose answer is lost is followed, and it is not called failed: %s',
  async (fromNimbo) => {
    const lnid = fromNimbo ? 'maplestreet001' : 'harborview0001';
    for (const device of hotelDevices()) device.awayUntil = 0;
    const network = fromNimbo ? networkOf(sim, lnid) : await onSite(sim, lnid);
    const order = fromNimbo ? '/device/reboot' : 'devReboot';
    line.fault = ({ route, data }) => (`${route} ${JSON.stringify(data)}`.includes(order) ? 'lost' : undefined);
    await expect(rebootNetwork(network, fromNimbo)).rejects.toThrow('No answer came');
    expect((await readRestart(lnid)).restart).toBeDefined();
    line.mend();
  },
);
