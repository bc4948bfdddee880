import { kestroSetKestroPassword } from '#/model/onSite/adminPassword';
import { kestroReLogin } from '#/model/onSite/reLogin';
import { networkOf } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import type { Device } from '../../../../simulator/world';
import { loginRouter } from './loginRouter';

const sim = useSimulator();

test('a command-line router that missed a change of all passwords gets the new one, and the user isn’t asked', async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  sim.world.newPhone.ssid = 'Riverside';
  const network = { ...networkOf(sim, 'riverside00001'), kestroPassword: 'Network-2026' };
  const router = sim.world.devices.find(({ productClass }) => productClass === 'KOV200-P') as Device;
  const give = async (newPassword: string) => {
    await kestroReLogin(network, 1, { stop: false });
    await kestroSetKestroPassword(network, { newPassword }, false);
    expect(network.kestroPassword).toBe(newPassword);
  };
  await give('Better-2027');
  await give('Better-2028');
  // Once more, for devices that had no power.
  await give('Better-2028');
  expect(router.password).toBe('Network-2026');
  const record = { serialNumber: router.serialNumber, localIp: router.ip };
  expect(await loginRouter(network, record as Parameters<typeof loginRouter>[1])).toBe(true);
  expect(router.password).toBe('Better-2028');
});
