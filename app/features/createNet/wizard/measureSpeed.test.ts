import type { DownloadProgress, UploadProgress } from '#/platform/measurement';
import { measureSpeed, type Speeds } from './measureSpeed';

type Progress = Partial<DownloadProgress & UploadProgress>;

const mockHandlers = new Map<string, (progress: Progress) => void>();
const mockBegun: string[] = [];
const mockWifi = { ssid: 'Harbour' };
jest.mock('#/services/device/measurement', () => ({
  initSpeedTest: () => {},
  startDownloadTest: () => mockBegun.push('down'),
  startUploadTest: () => mockBegun.push('up'),
  stopSpeedTest: () => mockBegun.push('stop'),
  speedTestAddListener: (event: string, _: string, handler: (progress: Progress) => void) => {
    mockHandlers.set(event, handler);
    return { remove: () => mockHandlers.delete(event) };
  },
}));
jest.mock('#/services/device/phoneWifi', () => ({
  checkWifiConnect: async (_: unknown, ssid: string) => ({ success: mockWifi.ssid === ssid }),
}));

const down = (progress: object) => mockHandlers.get('downloadProgress')?.(progress);
const up = (progress: object) => mockHandlers.get('uploadProgress')?.(progress);
const server = { status: 'server', startTime: 7, serverInfo: '{"server":[{"url":"http://a"}]}' };

let shown: Speeds;
const ended = jest.fn();
const begin = (ssid?: string) => {
  ended.mockClear();
  mockBegun.length = 0;
  return measureSpeed(ssid, (speeds) => (shown = speeds), ended);
};

beforeEach(() => {
  jest.useFakeTimers();
  mockWifi.ssid = 'Harbour';
});
afterEach(() => jest.useRealTimers());

test('measures down, then up, and hears only its own test', () => {
  begin('Harbour');
  down({ status: 'testing', startTime: 3, downloadTemp: 900 });
  down({ status: 'failed', startTime: 3, errorCode: 'CONNECT_TIMEOUT' });
  down(server);
  down({ status: 'finished', startTime: 3, downloadAvg: 900 });
  expect([shown.isRunning, shown.down]).toEqual([true, undefined]);
  for (let rate = 1; rate <= 12; rate++) down({ status: 'testing', startTime: 7, downloadTemp: rate });
  expect([shown.down, shown.downs]).toEqual([12, [0, 1, 2, 3, 4, 5, 6, 7, 8, 9]]);
  up({ status: 'finished', startTime: 3, uploadAvg: 900 });
  down({ status: 'finished', startTime: 7, downloadAvg: 80 });
  up({ status: 'testing', startTime: 9, uploadTemp: 20 });
  up({ status: 'finished', startTime: 9, uploadAvg: 30 });
  expect(mockBegun).toEqual(['down', 'up']);
  expect(ended.mock.calls).toEqual([[expect.objectContaining({ isRunning: false, down: 80, up: 30 })]]);
  expect([ended.mock.calls[0][0].fault, mockHandlers.size]).toEqual([undefined, 0]);
});

test.each([
  ['no list of servers', () => down({ status: 'failed', startTime: 1, errorCode: 'FETCH_SERVER_FAIL' })],
  ['no speed', () => [server, { status: 'finished', startTime: 7, downloadAvg: 0 }].forEach(down)],
  ['the phone has left the Wi-Fi', () => Object.assign(mockWifi, { ssid: 'Next door' })],
  ['the test says nothing more', () => down(server)],
])('%s: it ends and says so', async (_, happens) => {
  begin('Harbour');
  happens();
  await jest.advanceTimersByTimeAsync(32000);
  expect(ended.mock.calls).toEqual([[expect.objectContaining({ isRunning: false, fault: expect.any(String) })]]);
  expect([mockHandlers.size, jest.getTimerCount()]).toEqual([0, 0]);
});

test('from afar the Wi-Fi does not matter; a page that closes ends the test, which begins nothing more', async () => {
  const stop = begin();
  mockWifi.ssid = '';
  await jest.advanceTimersByTimeAsync(3000);
  expect(ended).not.toHaveBeenCalled();
  stop('closed');
  stop('closed');
  down(server);
  expect(mockBegun).toEqual(['down', 'stop']);
  expect(ended).toHaveBeenCalledTimes(1);
});
