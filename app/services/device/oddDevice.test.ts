import { I18n } from '#/core/text/I18n';
import { kestroCmdArrUrl } from './batch';
import { kestroLoginDev, loginKestro } from './login';
import { useOddDevice } from './oddDevice.fixture';

const device = useOddDevice();

const login = (tryLimit: number, stopFlag = { stop: false }) =>
  kestroLoginDev(device.url, 'admin', 'secret', tryLimit, stopFlag);

test('a device that answers with a page is too old, and is asked once', async () => {
  device.answers = ['<html>'];
  await expect(login(50)).rejects.toMatchObject({ message: I18n.t('utils.notSupportOldModelDev'), code: 501 });
  expect(device.requests).toHaveLength(1);
});

test('other failures are tried again up to the limit, and a later success counts', async () => {
  device.answers = [null];
  await expect(login(0)).rejects.toThrow(I18n.t('utils.tryConnNTime', { tryCountEn: 1 }));
  expect(device.requests).toHaveLength(1);

  device.answers = [null, { code: 5, error: 'busy' }, { code: 0, data: { sid: 's7' } }];
  expect(await login(2)).toBe('s7');

  device.answers = [{ code: 5, error: 'busy' }];
  const result = await loginKestro(device.url, 'admin', 'secret', 1, { stop: false });
  expect(result).toEqual({ success: false, msg: I18n.t('utils.tryConnNTime', { tryCountEn: 2 }) });
});

test.each([
  ['by HTTP', 401],
  ['without a word', { code: 0 }],
  ['in words of its own', { code: 1, error: 'Invalid user name or password' }],
  ['with an answer that holds no session', { code: 0, data: { result: 'fail' } }],
])('a password refused %s is not tried again', async (_, answer) => {
  device.answers = [answer];
  expect(await login(50)).toBe('');
  expect(device.requests).toHaveLength(1);
});

test('the password never leaves the phone in the clear', async () => {
  device.answers = [{ code: 0, data: { sid: 's7' } }];
  await login(0);
  expect(device.requests[0]?.body).toEqual({
    method: 'login',
    params: {
      username: 'admin',
      password: expect.stringMatching(/^\S{40,}$/),
      encry: true,
      time: expect.stringMatching(/^\d{10}$/),
    },
  });
  expect(JSON.stringify(device.requests)).not.toContain('secret');
});

test('a refused group of commands still returns the reply to each command', async () => {
  device.answers = [{ code: 1, data: '[{"code":0},{"code":1}]' }];
  const data = [{ code: 0 }, { code: 1 }];
  expect(await kestroCmdArrUrl(device.url, 's7', [])).toMatchObject({ success: false, code: 1, data });
});
