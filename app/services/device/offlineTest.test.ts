import { commonDelay } from '#/core/helpers/time';
import { overlays } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';
import { useOddDevice } from './oddDevice.fixture';
import { offDevTestLocal } from './offlineTest';
import { isErrorMsg } from './spare/system';

jest.mock('#/core/helpers/time', () => ({
  ...jest.requireActual('#/core/helpers/time'),
  commonDelay: jest.fn(() => new Promise((resolve) => setTimeout(resolve, 5))),
}));

const device = useOddDevice();
const diagnosis = { diag_info: [{ sn: 'A1' }] };
const problem = (key: string, response: object | null = null) => ({
  response,
  errorMsg: { code: -1, msg: I18n.t(key), success: false },
});

test('the diagnosis is started until the device answers, then read until it has a record', async () => {
  device.answers = [
    null,
    { code: 0 },
    { code: 0, data: { code: 1 } },
    { code: 0, data: 'wait' },
    { code: 0, data: diagnosis },
  ];
  expect(await offDevTestLocal({ kestroUserToken: 's1' })).toEqual({
    response: diagnosis,
    errorMsg: { code: 0, msg: '', success: true },
  });
  const methods = device.requests.map(({ body }) => body.method);
  expect(methods).toEqual(['devSta.set', 'devSta.set', 'devSta.set', 'devSta.get', 'devSta.get']);
});

test.each([
  ['refuses', [{ code: 5, error: 'no' }], 'utils.communityWithDevIssue'],
  ['ends the session', [{ code: 0, data: 'ok' }, { code: 2 }], 'utils.communityWithDevIssue'],
  ['never answers', [{ code: 0 }], 'utils.devTimeoutTry', 60],
])('a device that %s gives a text', async (_, answers, key, limit = 5000) => {
  device.answers = [...answers];
  expect(await offDevTestLocal({}, limit)).toEqual(problem(key));
});

test('a device that finds nothing has answered, too', async () => {
  const nobody = { diagTime: 7, diag_info: [] };
  device.answers = [{ code: 0, data: nobody }];
  expect(await offDevTestLocal({}, 5000)).toEqual(problem('utils.foundDevFailTry', nobody));
  device.answers = [{ code: 0, data: { diagTime: 7 } }];
  expect(await offDevTestLocal({}, 5000)).toEqual(problem('utils.foundDevFailTry', nobody));
  device.answers = [{ code: 0, data: { code: 1 } }];
  expect(await offDevTestLocal({}, 5000)).toEqual(problem('utils.foundDevFailTry'));
});

test('a stopped test returns nothing', async () => {
  const nothing = { response: null, errorMsg: null };
  device.answers = [{ code: 0 }];
  const flag = { stop: false };
  const test = offDevTestLocal({}, 5000, flag);
  flag.stop = true;
  expect(await test).toEqual(nothing);

  device.answers = [{ code: 0, data: diagnosis }];
  flag.stop = false;
  const pause = jest.mocked(commonDelay);
  pause.mockResolvedValueOnce().mockImplementationOnce(async () => {
    flag.stop = true;
  });
  expect(await offDevTestLocal({}, 5000, flag)).toEqual(nothing);
});

test('the user is told about the device that prevents a test', () => {
  const shownMessages = () => overlays.list().map(({ entry }) => (entry.kind === 'alert' ? entry.message : ''));
  isErrorMsg(true, 'master-off');
  isErrorMsg(false, '');
  expect(shownMessages()).toEqual([]);
  isErrorMsg(false, 'master-off', [{ serial_num: 'S1', product_class: 'VU50' }]);
  isErrorMsg(false, 'ready text');
  expect(shownMessages()).toEqual([I18n.t('netInfo.offlineTip', { deviceCodeEn: 'VU50', snEn: 'S1' }), 'ready text']);
});
