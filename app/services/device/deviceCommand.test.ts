import { deviceCommand, inDeviceWords } from './deviceCommand';
import { useOddDevice } from './oddDevice.fixture';
import { shellValue } from './shellValue';

const device = useOddDevice();

const row = { method: 'devSta.get', module: 'poe', data: { func: 'json_info' } } as const;
const read = {
  guarded: deviceCommand({ ...row, form: 'guarded' }),
  inDeviceWords: deviceCommand({ ...row, ...inDeviceWords }),
  record: deviceCommand({ ...row, form: 'record' }),
};

const ended = 'The session with the device has ended. Sign in to the device again.';
const noAccess = 'No answer. Check the connection and try again.';
const cannot = (reason: string) => `That can't be done right now. Error: ${reason}`;
const notSigned = "The device's session has ended. Sign in to the device again.";

test('a success gives the data in every form', async () => {
  device.answers = [{ code: 0, data: { watts: 12 } }];
  expect(await read.guarded(device.url, 's1')).toEqual({ watts: 12 });
  expect(await read.inDeviceWords(device.url, 's1')).toEqual({ watts: 12 });
  expect(await read.record(device.url, 's1')).toEqual({ code: 0, success: true, msg: '', data: { watts: 12 } });
  expect(device.requests[0]).toEqual({
    path: '/cgi-bin/luci/api/cmd?auth=s1',
    body: { method: 'devSta.get', params: { device: 'mobile', module: 'poe', data: { func: 'json_info' } } },
  });
});

test.each([
  ['an ended session', { code: 2, error: 'expired' }, 401, ended, 'Error: expired', 'expired'],
  ['an HTTP error', 403, 403, cannot('Failed (403)'), 'Error: Failed (403)', 'Failed (403)'],
  ['a refusal', { code: 7, error: 'busy' }, 7, 'busy', 'Error: busy', 'busy'],
  ['a busy device', { code: 0, data: { code: 1, err: { code: 1, msg: 'busy' } } }, 1, 'busy', 'Error: busy', 'busy'],
  ['a page instead of a reply', '<html>', 501, cannot(notSigned), `Error: ${notSigned}`, notSigned],
  ['half a reply', '{"code": 0, "da', 501, cannot(notSigned), `Error: ${notSigned}`, notSigned],
  ['no reply', null, 0, cannot(noAccess), `Error: ${noAccess}`, noAccess],
])('%s ends as the form says', async (_, answer, code, guarded, inWords, msg) => {
  device.answers = [answer];
  await expect(read.guarded(device.url, 's1')).rejects.toMatchObject({ message: guarded, code });
  await expect(read.inDeviceWords(device.url, 's1')).rejects.toMatchObject({ message: inWords, code });
  expect(await read.record(device.url, 's1')).toMatchObject({ success: false, msg });
});

test("a record's message is the device's error, whatever else the reply holds", async () => {
  device.answers = [{ code: 7, error: 'busy', msg: '', success: true }];
  expect(await read.record(device.url, 's1')).toMatchObject({ code: 7, success: false, msg: 'busy' });
});

test('a code that comes as text counts as its number, unless a command needs a number', async () => {
  const shell = deviceCommand({ method: 'devSta.set', module: 'systemShell', form: 'record', needsNumber: true });
  device.answers = [{ code: '0', data: 'ok' }];
  expect(await read.guarded(device.url, 's1')).toBe('ok');
  expect(await read.record(device.url, 's1')).toMatchObject({ code: 0, success: true });
  expect(await shell(device.url, 's1')).toMatchObject({ success: false });
});

test('an answer without a code, as from older devices, is no success', async () => {
  device.answers = [{ status: 'ok' }];
  await expect(read.guarded(device.url, 's1')).rejects.toMatchObject({ code: -1000 });
  expect(await read.record(device.url, 's1')).toMatchObject({ success: false });
});

test('a shell line is sent only if its values have the named form', async () => {
  const ping = deviceCommand((address: string) => ({
    host: device.url,
    method: 'devSta.set',
    module: 'systemShell',
    data: () => ({ cmd: `ping -c 2 ${shellValue('ipv4', address)}` }),
    form: 'guarded',
  }));
  device.answers = [{ code: 0, data: 'ok' }];
  await expect(ping('192.168.1.7')).resolves.toBe('ok');
  for (const bad of ['1.1.1.1; reboot', '1.1.1.1\n', '$(reboot)', '1.1.1', '999.1.1.1', '']) {
    await expect(ping(bad)).rejects.toThrow("can't be done");
  }
  expect(device.requests).toHaveLength(1);
  expect(shellValue('id', 'harbor_view-01')).toBe('harbor_view-01');
  for (const bad of ['a"b', "a'b", 'a b', 'a;b', 'a`b`', 'a\n']) expect(() => shellValue('id', bad)).toThrow();
  expect(() => shellValue('url', 'http://a.example/$(reboot)')).toThrow();
});
