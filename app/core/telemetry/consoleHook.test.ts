import { Urls } from '#/core/constants/Urls';
import { installConsoleHook } from '#/core/telemetry/consoleHook';
import { clearLogs, dumpList, logInit, pushLog } from '#/core/telemetry/logRingBuffer';

const originalLog = console.log;
const platformLog = jest.fn();

beforeEach(() => {
  platformLog.mockClear();
  console.log = platformLog;
  installConsoleHook();
  clearLogs();
});
afterEach(() => {
  console.log = originalLog;
});

describe('console hook', () => {
  test('keeps a line with its time, and hands the arguments on', () => {
    const record = { a: 1 };
    console.log('state', undefined, record, 2, new Error('broken'));
    expect(dumpList()).toEqual([expect.stringMatching(/^\[\d\d:\d\d:\d\d:\d{3}\]state\{"a":1\}2Error: broken$/)]);
    expect(platformLog.mock.calls[0][2]).toBe(record);
  });

  test('masks an argument that the one before it names, and not the body behind an address', () => {
    console.log('new password:', 'geheim');
    console.log('POST', 'http://192.168.110.1/api/auth', 'method=login');
    expect(dumpList()).toEqual([
      expect.stringMatching(/new password:\*\*\*$/),
      expect.stringMatching(/api\/authmethod=login$/),
    ]);
  });

  test('leaves styled lines to the console', () => {
    console.log('%cstyled', 'color: red');
    console.log('group log end');
    expect(dumpList()).toEqual([]);
    expect(platformLog).toHaveBeenCalledTimes(2);
  });

  test('survives what cannot be logged', () => {
    const cyclic: Record<string, unknown> = { name: 'loop' };
    cyclic.self = cyclic;
    const hostile = Object.defineProperty({}, 'field', {
      enumerable: true,
      get: () => {
        throw new Error('no');
      },
    });
    console.log(cyclic, 1n);
    console.log(hostile);
    expect(dumpList()[0]).toContain('{"name":"loop","self":"[circular]"}1');
    expect(platformLog).toHaveBeenCalledTimes(2);
  });
});

test('the log buffer drops the oldest lines, and the list of networks from an ordinary dump', () => {
  pushLog();
  logInit(undefined, 3);
  const list = `POST ${Urls.nimboPath.networkList}`;
  for (const line of ['1', '2', list, '4']) pushLog(line);
  expect(dumpList()).toEqual(['2', '4']);
  expect(dumpList(true, true)).toEqual(['4', list, '2']);
  expect(dumpList(false, true)).toHaveLength(3);
});
