/*
 * Runs rebootNetwork against the simulator and checks that failures come back as results, not as
 * exceptions. The cases share one simulated world and build on each other: the second restart of
 * the clinic is refused because of the first.
 */
import { networkOf, onSite, signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import { NO_RIGHT, rebootNetwork } from './rebootNetwork';

const sim = useSimulator();
/**
 * A function, so that it looks at the world as it is when called.
 */
const hotelDevices = () => sim.world.devices.filter(({ networkId }) => networkId === 'harborview0001');

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
});

test('it tells what became of it, whatever went wrong', async () => {
  const clinic = networkOf(sim, 'riverside00001');
  expect(await rebootNetwork({ lnid: 'phone-only' }, true)).toEqual({
    success: false,
    msg: expect.stringContaining("isn't in the cloud yet"),
  });
  expect(await rebootNetwork(clinic, true)).toMatchObject({ success: true, code: 0 });
  // They are all restarting now.
  expect(await rebootNetwork(clinic, true)).toMatchObject({
    success: false,
    code: 13021,
    msg: 'No device is online that could be restarted.',
  });
  const cafe = sim.world.networks.find(({ lnid }) => lnid === 'oldtowncafe001');
  // Leaves whoever shares this network with the right to read only, which has to end in NO_RIGHT.
  for (const share of cafe?.shares ?? []) share.privilege = 'READ';
  expect(await rebootNetwork(networkOf(sim, 'oldtowncafe001'), true)).toMatchObject({ success: false, code: NO_RIGHT });
  const hotel = await onSite(sim, 'harborview0001');
  // Makes sure that the hotel has devices at all, as a success without any would prove nothing.
  expect(hotelDevices().length).toBeGreaterThan(0);
  expect(await rebootNetwork(hotel, false)).toEqual({ success: true, msg: '' });
});
