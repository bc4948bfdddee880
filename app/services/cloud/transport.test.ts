import http from 'node:http';
import type { AddressInfo } from 'node:net';
import { configure, developmentSettings, settings } from '#/core/settings';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { kestroPost, kestroPostUrl } from '#/services/device/transport';
import { loqKestroGetUrl, loqKestroPostUrl, tazPostUrl } from '#/services/switch/transport';
import { type CloudRequest, cloudCall } from './cloudCall';
import { nimboGet, nimboPost, request2 } from './transport';

type SeenRequest = { method?: string; url?: string; headers: http.IncomingHttpHeaders; body: string };
/**
 * May leave the response open or destroy it, to act out a time-out or a lost connection.
 */
type Answer = (response: http.ServerResponse, seenRequest: SeenRequest) => void;

const seenRequests: SeenRequest[] = [];
let answer: Answer;
const json =
  (body: unknown, status = 200): Answer =>
  (response) =>
    response.writeHead(status, { 'content-type': 'application/json' }).end(JSON.stringify(body));

const server = http.createServer((request, response) => {
  let body = '';
  request.on('data', (part) => {
    body += part;
  });
  request.on('end', () => {
    const { method, url, headers } = request;
    // Recorded before the answer, so that requests which never get one are counted too.
    seenRequests.push({ method, url, headers, body });
    answer(response, { method, url, headers, body });
  });
});

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  // Port 0 lets the system choose a free port. It is known only once the server listens, so
  // `configure` has to come after this.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  configure(developmentSettings(`http://127.0.0.1:${(server.address() as AddressInfo).port}`));
});
afterAll(() => {
  server.close();
  // `close` only stops new connections; open ones would otherwise keep the server alive.
  server.closeAllConnections();
});
beforeEach(() => {
  seenRequests.length = 0;
});

const cmd = '/cgi-bin/luci/api/cmd?auth={sid}';

test('a device command carries its session and gives the reply as it is', async () => {
  answer = json({ code: 4, msg: 'busy' });
  expect(await kestroPost(cmd, 'a&b', { method: 'devSta.get' })).toEqual({ code: 4, msg: 'busy' });
  expect(seenRequests[0]).toMatchObject({
    url: '/lan/192.168.110.1/80/cgi-bin/luci/api/cmd?auth=a%26b',
    body: '{"method":"devSta.get"}',
  });
});

test('a request is repeated only after a time-out, and a login never', async () => {
  // Never ends the response, so each attempt runs into its limit of 250 ms.
  answer = () => {};
  const options = { intervalMs: 1 };
  await expect(kestroPost(cmd, 1, {}, options, 250)).rejects.toMatchObject({ kind: 'timeout' });
  // The first attempt and one repeat.
  expect(seenRequests).toHaveLength(2);
  await expect(kestroPost('/cgi-bin/luci/api/auth', 1, {}, options, 250)).rejects.toMatchObject({ kind: 'timeout' });
  // The login added just one request to the two before.
  expect(seenRequests).toHaveLength(3);
  // A dropped connection counts as offline, not as a time-out, so the next call adds a single
  // request: 3 + 1 = 4.
  answer = (response) => response.destroy();
  await expect(kestroPost(cmd, 1, {}, options)).rejects.toMatchObject({
    kind: 'offline',
    message: I18n.t('common.noAccess'),
  });
  expect(seenRequests).toHaveLength(4);
  // With `retryTimes: 0` nothing is sent, as the count stays at 4, and the failure is returned
  // instead of thrown.
  expect(await kestroPost(cmd, 1, {}, { retryTimes: 0 })).toEqual({ code: -1000, error: I18n.t('common.noAccess') });
  expect(seenRequests).toHaveLength(4);
});

// A 401, or a 403 without a text, means an ended session and gets code 401. Unreadable content
// gets 501 although its HTTP status is 200.
test.each<[string, Answer, object]>([
  ['a page instead of JSON', (r) => r.end('<html>Login</html>'), { code: 501 }],
  ['half a document', (r) => r.end('{"code":0,"da'), { code: 501 }],
  ['nothing', (r) => r.end(), { code: 501 }],
  ['an ended session', json({ code: 2 }, 403), { code: 401, kind: 'session' }],
  ['a refused password', json({}, 401), { code: 401, kind: 'session' }],
  ['a crash', json({}, 500), { code: 500 }],
])('a device that answers %s fails with a clear kind', async (_, reply, failure) => {
  answer = reply;
  await expect(kestroPost(cmd, 1)).rejects.toMatchObject(failure);
});

test('a refusal with a text of the device is returned as the reply', async () => {
  answer = json({ code: 5, msg: 'no' }, 403);
  expect(await kestroPost(cmd, 1)).toEqual({ code: 5, msg: 'no' });
  // Without `msg`, the text in `result` takes its place, even with status 500.
  answer = json({ code: 7, result: 'full' }, 500);
  expect(await kestroPost(cmd, 1)).toEqual({ code: 7, msg: 'full' });
});

test('nothing is sent in the clear to a public address', async () => {
  await expect(kestroPostUrl('http://93.184.215.14', cmd, 1)).rejects.toMatchObject({ code: 0 });
  // Begins like a private address but is a host name, so comparing only the beginning would let it
  // pass.
  await expect(kestroPostUrl('192.168.110.1.example.com', cmd, 1)).rejects.toMatchObject({ code: 0 });
  expect(seenRequests).toHaveLength(0);
});

test('switch pages get forms and a password, and never fail', async () => {
  answer = json({ code: 0, result: 'done' });
  // A list repeats its field for each value, and "&" inside a value becomes "%26", since a bare
  // one would start a new field.
  expect(await loqKestroPostUrl('10.0.0.2', '/a.cgi', 'pä:ss', { vid: ['1', '2'], name: 'a&b' })).toMatchObject({
    code: 0,
    msg: 'done',
  });
  expect(seenRequests[0]?.body).toBe('vid=1&vid=2&name=a%26b');
  expect(seenRequests[0]?.headers).toMatchObject({
    'req-from': 'mobile',
    authorization: `Basic ${Buffer.from('admin:pä:ss').toString('base64')}`,
  });
  // A credential that is already a Digest header is sent unchanged, not packed into a Basic one as
  // a password.
  await loqKestroGetUrl('10.0.0.2', '/a.cgi', 'Digest username="admin"');
  expect(seenRequests[1]?.headers.authorization).toBe('Digest username="admin"');

  answer = json({}, 401);
  expect(await loqKestroGetUrl('10.0.0.2', '/a.cgi', 'x')).toEqual({ code: 401, msg: I18n.t('netBridgeMng.pwdError') });
  answer = (response) => response.destroy();
  expect(await loqKestroPostUrl('10.0.0.2', '/a.cgi', 'x')).toMatchObject({ code: -1001 });
});

test("a managed switch's cookies go back to it and to no other switch", async () => {
  // The date has a comma of its own, so the joined header can't simply be split at commas.
  const cookies = ['SID=abc; expires=Thu, 01 Jan 2037 00:00:00 GMT; path=/', 'LANG=en'];
  answer = (response) => response.writeHead(200, { 'x-set-cookie': cookies.join(', ') }).end('ok');
  const reply = await tazPostUrl('10.0.0.3', '/login.do', 'auth=x');
  expect(reply).toMatchObject({ code: 0, data: 'ok', headers: { 'set-cookie': cookies } });
  await tazPostUrl('10.0.0.3', '/web_config.do', 'x');
  await tazPostUrl('10.0.0.4', '/web_config.do', 'x');
  // The first request had no cookies yet. The second returns the pairs without `expires` and
  // `path`, and the third goes to another switch.
  expect(seenRequests.map(({ headers }) => headers['x-cookie'])).toEqual([undefined, 'SID=abc; LANG=en', undefined]);
});

describe('cloud', () => {
  const login = (key: string) =>
    store.dispatch(appActions.setNimboAuth({ account: 'a@example.com', userFlag: 'u', key }));
  const expired: string[] = [];
  const watched = store.dispatch;
  beforeAll(() => {
    store.dispatch = ((action: { type: string }) => {
      // Reads the key before the action is passed on, since the state may not hold it afterwards.
      if (action.type === 'keyExpire') expired.push(`${store.getState().app.nimboAuth?.key}`);
      return watched(action);
    }) as typeof store.dispatch;
  });
  afterAll(() => {
    store.dispatch = watched;
  });

  test('requests carry the login key, and its expiry ends that login and no later one', async () => {
    login('first');
    answer = json({ code: 2, msg: 'token missing' });
    await expect(nimboPost('/x?key={key}', {})).rejects.toMatchObject({ code: 401 });
    expect(seenRequests[0]?.url).toBe('/cloud/cx/x?key=first');
    expect(expired).toEqual(['first']);

    answer = (response) => {
      // The user signs in again while the request is under way. Its key is then no longer the
      // current one, so code 17 still throws but must not end the new login.
      login('second');
      json({ code: 17 })(response, {} as SeenRequest);
    };
    await expect(nimboPost('/x?key={key}', {})).rejects.toThrow(I18n.t('account.errorAccount'));
    expect(expired).toEqual(['first']);

    answer = json({ code: 2, msg: 'access key missing' });
    // The address has no placeholder, but contains the current key itself, which also makes the
    // request count as keyed.
    const upload = request2(`${settings.endpoints.nimbo}/upload/second`, { method: 'POST' });
    await expect(upload).rejects.toMatchObject({ kind: 'session' });
    expect(expired).toEqual(['first', 'second']);
  });

  test('an error of a request without a login key ends no login', async () => {
    login('still-good');
    // `beforeEach` empties only `seenRequests`, so the keys from the test before are still here.
    expired.length = 0;
    const reply = { code: 2, msg: 'a field is missing' };
    answer = json(reply);
    // Neither a placeholder nor the current key is in this path, so "missing" is taken as an
    // ordinary reply. The same reply ends the login below, where the address holds the key.
    expect(await nimboPost('/proxy/nimbo/key/noKey', {})).toEqual(reply);
    answer = json({ code: 17 });
    // Code 17 throws with or without a key, but ends a login only with one.
    await expect(nimboPost('/login/password', {})).rejects.toThrow(I18n.t('account.errorAccount'));
    expect(expired).toEqual([]);

    answer = json(reply);
    await expect(nimboPost('/x?accessKey=still-good', {})).rejects.toMatchObject({ code: 401 });
    expect(expired).toEqual(['still-good']);
  });

  test('a signed request tells the user that he is signed out', async () => {
    store.dispatch(appActions.clearAccount());
    const failure = { code: -1, msg: 'The coupons could not be read' };
    const read = cloudCall((): CloudRequest => ({ via: 'partner', method: 'GET', route: '/coupons', failure }));
    const msg = 'access key missing';
    for (const refusal of [
      { code: 2, msg },
      { status_code: 2, status_msg: msg },
    ]) {
      // Both spellings of the fields must lead to the session text, not to the call's own
      // `failure`.
      answer = json(refusal);
      expect(await read()).toMatchObject({ success: false, msg: I18n.t('cloudCommon.sessionNotValid') });
    }
    // These services report a missing form field in the same words.
    answer = json({ status_code: 2, status_msg: 'userName missing' });
    // `status_msg` must name a key before "missing", which "userName missing" doesn't, so the
    // session text must not appear.
    expect(await read()).toMatchObject({ success: false, msg: '' });
  });

  test('any other reply is returned, even a text, but no incomplete reply and no login page of a Wi-Fi', async () => {
    // Code 2 alone doesn't end a session: the text must also contain "missing".
    answer = json({ code: 2, msg: 'not allowed' });
    expect(await nimboGet('/x')).toEqual({ code: 2, msg: 'not allowed' });
    answer = (response) => response.end('aGVsbG8=');
    expect(await nimboGet('/x')).toBe('aGVsbG8=');
    // Neither parses as JSON, and they start with "<" and "{", which marks them as broken. The
    // text above starts with a letter and is returned as it is.
    for (const broken of ['<!doctype html><title>Hotel Wi-Fi</title>', '{"code":0,"list":[{"id":1}']) {
      answer = (response) => response.end(broken);
      await expect(nimboGet('/x')).rejects.toThrow(I18n.t('common.noAccess'));
    }
  });
});
