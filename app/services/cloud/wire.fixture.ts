import http from 'node:http';
import type { AddressInfo } from 'node:net';
import { configure, developmentSettings } from '#/core/settings';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';

/** One request as it arrived. For the proxy: what the proxy was asked to do. */
export type CaughtRequest = { road: string; method: string; route: string; data?: unknown; timeout?: number };

export const login = { account: 'ann@example.com', userFlag: 'flag', key: 'key', accountId: 7 };

const roads: [string, string][] = [
  ['/cloud/cx/proxy/nimbo/key/key', 'proxy'],
  ['/cloud/cx/proxy/nimbo/key/noKey', 'proxyNoKey'],
  ['/cloud/cx/proxy/nimbo4', 'proxyIntl'],
  ['/cloud4/ai', 'nimbo4AI'],
  ['/cloud4', 'nimbo4'],
  ['/cloud/cx', 'direct'],
];

const read = (method: string, url: string, text: string): CaughtRequest => {
  const body = text ? JSON.parse(text) : undefined;
  const [path, road] = roads.find(([start]) => url.startsWith(start)) ?? ['', ''];
  if (road.startsWith('proxy')) return { road, ...body };
  return { road, method, route: url.slice(path.length), ...(body === undefined ? {} : { data: body }) };
};

/** A test cloud: `requests` holds the requests that it got, `reply` returns its answers. A user is signed in. */
export const useWire = () => {
  const wire = {
    requests: [] as CaughtRequest[],
    /** A reply of `null` breaks the connection off. */
    reply: (_request: CaughtRequest): unknown => ({ code: 0 }),
  };
  const server = http.createServer({ keepAliveTimeout: 0 }, async (request, response) => {
    let text = '';
    for await (const part of request) text += part;
    const caughtRequest = read(request.method ?? '', request.url ?? '', text);
    wire.requests.push(caughtRequest);
    const reply = wire.reply(caughtRequest);
    if (reply === null) response.destroy();
    else response.end(typeof reply === 'string' ? reply : JSON.stringify(reply));
  });
  beforeAll(async () => {
    await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
    configure(developmentSettings(`http://127.0.0.1:${(server.address() as AddressInfo).port}`));
    jest.spyOn(console, 'log').mockImplementation(() => {});
    jest.spyOn(console, 'debug').mockImplementation(() => {});
  });
  beforeEach(() => {
    wire.requests = [];
    wire.reply = () => ({ code: 0 });
    store.dispatch(appActions.setNimboAuth(login));
  });
  afterAll(() => {
    server.close();
    server.closeAllConnections();
  });
  return wire;
};

export type ProxiedRow = [call: () => Promise<unknown>, request: string, data?: unknown, timeout?: number];
export type OtherRow = [call: () => Promise<unknown>, request: string, road: string, data?: unknown];

const named = <C extends readonly [unknown, string, ...unknown[]]>(cases: C[]) =>
  cases.map((row) => ({ name: row[1], row }));

const fields = ['msg', 'data', 'list', 'info', 'dataList', 'deviceList', 'groups', 'count', 'totalCount', 'logList'];
const withoutValues = Object.fromEntries(fields.map((name) => [name, null]));

/**
 * Tests the method and route of each call, and the proxy's timeout: 8 s unless the row has another. Tests that no call
 * throws or wrongly reports success, except those that `exceptions` matches.
 */
export const testRows = (
  wire: ReturnType<typeof useWire>,
  proxied: ProxiedRow[],
  others: OtherRow[],
  exceptions = /^$/,
) => {
  // A request is repeated if the answer lacks its data.
  const whole = () => ({
    ...{ code: 0, data: [], list: [], managers: [], deviceList: [] },
    info: { list: [], macList: [] },
  });

  test.each(named(proxied))('$name', async ({ row: [call, request, data, timeout = 8000] }) => {
    wire.reply = whole;
    await call();
    const [method, route] = request.split(' ');
    expect(wire.requests).toEqual([{ road: 'proxy', method, route, timeout, ...(data === undefined ? {} : { data }) }]);
  });

  test.each(named(others))('$name', async ({ row: [call, request, road, data] }) => {
    wire.reply = whole;
    await call();
    const [method, route] = request.split(' ');
    expect(wire.requests).toEqual([{ road, method, route, ...(data === undefined ? {} : { data }) }]);
  });

  const calls = [...proxied, ...others].filter(([, request]) => !exceptions.test(request));

  test.each<{ reply: unknown }>([
    { reply: {} },
    { reply: [] },
    { reply: 'busy' },
    { reply: { code: 3, msg: 'no' } },
    { reply: null },
  ])('no call fails or claims success on $reply', async ({ reply }) => {
    wire.reply = () => reply;
    for (const [call, request] of calls) {
      const result = await call();
      expect({ request, result }).not.toMatchObject({ result: { success: true } });
      expect({ request, result }).not.toMatchObject({ result: { code: 0 } });
      if (reply === null) expect({ request, result }).toMatchObject({ result: { msg: expect.stringMatching(/./) } });
    }
  });

  test('fields that are null count as missing', async () => {
    wire.reply = () => ({ ...withoutValues, code: 0 });
    const answers = await Promise.all(calls.map(async ([call, request]) => ({ request, result: await call() })));
    expect(answers.filter(({ result }) => (result as { success?: boolean }).success === false)).toEqual([]);
  });
};
