import { I18n } from '#/core/text/I18n';
import { useSimulator } from '#/testing/simulator';
import { mainDeviceOf } from '../../../simulator/air';
import type { Device, Lan } from '../../../simulator/world';
import { getDirectConnectApInfo } from './directConnect';
import { encipherDevicePassword, kestroLogin, loginKestro } from './login';
import { kestroSysinfo } from './systemInfo';

const sim = useSimulator();
let gateway: Device;

beforeEach(() => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  gateway = mainDeviceOf(sim.world, sim.world.lans[0] as Lan) as Device;
  Object.assign(gateway, { password: 'Network-2026', failedLogins: 0, lockedUntil: 0 });
});

const login = (password: string, enciphered = false) =>
  kestroLogin('admin', password, 3, { stop: false }, false, enciphered);

test.each([`it's "quoted" \`twice\``, ' blanks  inside ', 'пароль-密码-ñ', "a'b\\c$d"])(
  'the password %s opens a session',
  async (password) => {
    gateway.password = password;
    const sid = await login(password);
    expect(sid).toBeTruthy();
    expect(await login(encipherDevicePassword(password), true)).toBeTruthy();
    expect(await kestroSysinfo(sid)).toMatchObject({ productType: 'VUX', serial_num: gateway.serialNumber });
  },
);

test('a wrong password is sent once, and the device says when few tries are left', async () => {
  expect(await login('wrong')).toBe('');
  expect(gateway.failedLogins).toBe(1);

  gateway.failedLogins = 6;
  await expect(login('wrong')).rejects.toThrow(I18n.t('common.kestroErrorPassword', { num: 3 }));
  expect(gateway.failedLogins).toBe(7);

  gateway.lockedUntil = sim.world.clock.now() + 60000;
  const result = await loginKestro('192.168.110.1', 'admin', 'Network-2026', 50, { stop: false });
  expect(result).toEqual({ success: false, msg: expect.stringMatching(/^Too many failed tries.*\d+ s/) });
});

test('a stopped login sends nothing', async () => {
  expect(await kestroLogin('admin', 'wrong', 3, { stop: true })).toBeUndefined();
  expect(gateway.failedLogins).toBe(0);
});

test("the access point that the phone is on gets the network's password", async () => {
  const joined = { ...(await getDirectConnectApInfo({ kestroPassword: 'Network-2026' })) };
  expect(joined).toMatchObject({ code: 0, msg: '', apInfo: { productType: 'KIV' }, token254: expect.any(String) });
  const point = sim.world.devices.find(({ serialNumber }) => serialNumber === joined.apInfo?.serial_num) as Device;
  const refused = (msg: string) => ({ code: -2, msg });
  const wrong = { kestroPassword: 'wrong' };
  expect(await getDirectConnectApInfo(wrong)).toEqual(refused(I18n.t('utils.mayPwdIncorrect')));
  point.failedLogins = 6;
  expect(await getDirectConnectApInfo(wrong)).toEqual(refused(I18n.t('common.kestroErrorPassword', { num: 3 })));
});
