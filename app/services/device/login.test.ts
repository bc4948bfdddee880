import { I18n } from '#/core/text/I18n';
import { useSimulator } from '#/testing/simulator';
import { mainDeviceOf } from '../../../simulator/air';
import type { Device, Lan } from '../../../simulator/world';
import { type DeviceNetwork, setNetworkStore } from './deviceNetwork';
import { getDirectConnectApInfo } from './directConnect';
import { encipherDevicePassword, kestroLogin, kestroReLogin, loginKestro, type PasswordScreen } from './login';
import { kestroSysinfo } from './systemInfo';

const sim = useSimulator();
const stored: DeviceNetwork[] = [];
let gateway: Device;

beforeEach(() => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  stored.length = 0;
  setNetworkStore((network: DeviceNetwork) => stored.push({ ...network }));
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

test('a wrong password costs one try each, and the device says when it becomes serious', async () => {
  expect(await login('wrong')).toBe('');
  expect(gateway.failedLogins).toBe(1);

  gateway.failedLogins = 6;
  await expect(login('wrong')).rejects.toThrow(I18n.t('common.kestroErrorPassword', { num: 3 }));
  expect(gateway.failedLogins).toBe(7);

  gateway.lockedUntil = sim.world.clock.now() + 60000;
  const result = await loginKestro('192.168.110.1', 'admin', 'Network-2026', 50, { stop: false });
  expect(result).toEqual({ success: false, msg: expect.stringMatching(/^Too many failed tries.*\d+ seconds/) });
});

test('a stopped login asks nothing', async () => {
  expect(await kestroLogin('admin', 'wrong', 3, { stop: true })).toBeUndefined();
  expect(gateway.failedLogins).toBe(0);
});

/** A user who answers each question with the next of these; null cancels. */
const userWho = (...answers: (string | null)[]) => {
  const screen: PasswordScreen & { asked: number } = {
    asked: 0,
    onInputPwdCancel: jest.fn(),
    setState: ({ onInputPwdConfirm, onInputPwdCancel }) => {
      if (!onInputPwdConfirm) return;
      screen.asked += 1;
      const answer = answers.shift();
      if (typeof answer === 'string') onInputPwdConfirm(answer);
      else onInputPwdCancel?.();
    },
  };
  return screen;
};

describe('signing in again', () => {
  test('a typed password replaces the stored one only once the device took it', async () => {
    const network: DeviceNetwork = { lnid: 'n1', kestroPassword: 'old' };
    const screen = userWho('typo', 'Network-2026');
    const sid = await kestroReLogin(network, 3, { stop: false }, screen);
    expect(screen.asked).toBe(2);
    expect(gateway.failedLogins).toBe(0);
    expect(stored).toEqual([{ lnid: 'n1', kestroPassword: 'Network-2026', kestroUserToken: sid }]);
  });

  test('who cancels keeps the stored password, which is not tried again', async () => {
    const network: DeviceNetwork = { kestroPassword: 'old' };
    const flag = { stop: false };
    const screen = userWho('typo', null, null);
    await expect(kestroReLogin(network, 2, flag, screen)).rejects.toThrow(I18n.t('utils.reLoginFail'));
    expect(screen.onInputPwdCancel).toHaveBeenCalledTimes(2);
    expect(gateway.failedLogins).toBe(2);
    expect(flag.stop).toBe(true);
    expect(network).toEqual({ kestroPassword: 'old' });
  });

  test('who stopped waiting is asked nothing', async () => {
    const flag = { stop: false };
    const screen = userWho('Network-2026');
    const login = kestroReLogin({ kestroPassword: 'old' }, 3, flag, screen);
    flag.stop = true;
    expect(await login).toBeUndefined();
    expect(screen.asked).toBe(0);
  });

  test('a password that is typed when the time is over serves the next login', async () => {
    const flag = { stop: false };
    const user = userWho('Network-2026');
    const slow: PasswordScreen = {
      ...user,
      setState: (prompt) => {
        flag.stop = true;
        user.setState(prompt);
      },
    };
    expect(await kestroReLogin({ lnid: 'n1', kestroPassword: 'old' }, 3, flag, slow)).toBeUndefined();
    expect(gateway.failedLogins).toBe(1);
    expect(stored).toEqual([{ lnid: 'n1', kestroPassword: 'Network-2026' }]);
  });

  test('a password that was changed meanwhile stays', async () => {
    const network: DeviceNetwork = { lnid: 'n1', kestroPassword: 'Network-2026' };
    const login = kestroReLogin(network, 1, { stop: false });
    network.kestroPassword = 'changed';
    const kestroUserToken = await login;
    expect(network.kestroPassword).toBe('changed');
    expect(stored).toEqual([{ lnid: 'n1', kestroUserToken }]);
  });

  test('without a question a refused password ends it', async () => {
    expect(await kestroReLogin({ kestroPassword: 'old' }, 3, { stop: false }, undefined, false)).toBeUndefined();
    expect(gateway.failedLogins).toBe(1);
  });
});

test('the joined device is asked with the password of the network', async () => {
  const joined = { ...(await getDirectConnectApInfo({ kestroPassword: 'Network-2026' })) };
  expect(joined).toMatchObject({ code: 0, msg: '', apInfo: { productType: 'VUX' }, token254: expect.any(String) });
  const refused = (msg: string) => ({ code: -2, msg });
  const wrong = { kestroPassword: 'wrong' };
  expect(await getDirectConnectApInfo(wrong)).toEqual(refused(I18n.t('utils.mayPwdIncorrect')));
  gateway.failedLogins = 6;
  expect(await getDirectConnectApInfo(wrong)).toEqual(refused(I18n.t('common.kestroErrorPassword', { num: 3 })));
});
