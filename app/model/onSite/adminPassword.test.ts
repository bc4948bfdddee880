import { networkOf } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import type { Device } from '../../../simulator/world';
import { kestroSetKestroPassword } from './adminPassword';
import { routerAt } from './deviceAccess';
import { openUnasked } from './knownPasswords';
import { kestroReLogin } from './reLogin';

const sim = useSimulator();

test('a command-line router keeps its password when all devices get another one, and opens without a question', async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  sim.world.newPhone.ssid = 'Riverside';
  const network = { ...networkOf(sim, 'riverside00001'), kestroPassword: 'Network-2026' };
  const router = sim.world.devices.find(({ productClass }) => productClass === 'KOV200-P') as Device;
  const open = () => openUnasked(network, router.ip, routerAt(router.ip).open);

  // The second time for devices that had no power.
  for (const _ of ['once', 'again']) {
    await kestroReLogin(network, 1, { stop: false });
    await kestroSetKestroPassword(network, { newPassword: 'Better-2027' }, false);
    expect([network.kestroPassword, router.password]).toEqual(['Better-2027', 'Network-2026']);
    expect(await open()).toBeTruthy();
  }
});
