/*
 * Measures speed, delay and interference against the simulator, in real time, and compares the
 * results with the line and Wi-Fi that it is set to imitate. The measuring functions report
 * through events, so the helpers turn one run into a promise: they add a listener, start the test
 * and remove the listener at the last event. All tests share one `measurement`, whose server list
 * is set once beforehand, and they change the simulated world to create each situation.
 */
import axios from 'axios';
import { settings } from '#/core/settings';
import { measurement } from '#/platform/measurement';
import { wifi } from '#/platform/wifi';
import { useSimulator } from '#/testing/simulator';
import type { MeasurementEvents } from './types';

// Where phones and browsers give a blob, Node gives a text.
axios.interceptors.response.use((reply) =>
  reply.config.responseType === 'blob' ? { ...reply, data: { size: reply.data.length } } : reply,
);

const sim = useSimulator();

type Event = { status: string; downloadAvg?: number; uploadAvg?: number; errorCode?: string };

/** Runs a test to its end. Returns its last event, and the statuses of all its events, without repetitions. */
const runTest = (name: 'downloadProgress' | 'uploadProgress' | 'downloadLocalProgress', start: () => void) =>
  new Promise<Event & { statuses: string[] }>((resolve) => {
    const statuses: string[] = [];
    const listener = measurement.addListener(name, 'speed', (event) => {
      // 'testing' comes with each progress report. Keeping only changes gives a list that doesn't
      // depend on how many reports there were.
      if (statuses.at(-1) !== event.status) statuses.push(event.status);
      // Errors also arrive here, as 'failed'. A stopped test reports neither status, so this
      // promise would never resolve for one.
      if (event.status !== 'finished' && event.status !== 'failed') return;
      listener.remove();
      resolve({ ...event, statuses });
    });
    start();
  });

/**
 * Each start leads to a single event, also on failure, when the delay is -1. So the listener can
 * go at the first one.
 */
const measureDelay = () =>
  new Promise((resolve) => {
    const listener = measurement.addListener('speedDelayTest', 'speed', (event) => {
      listener.remove();
      resolve(event);
    });
    measurement.startDelayTest();
  });

const line = { download: 20, upload: 8 };
/** The rate of the Wi-Fi where the phone is, in Mbps. */
const WIFI = 93.6;

beforeAll(() => {
  // This only stores the address. Each test run reads the list anew, so a lost connection shows up
  // later.
  measurement.init(`${settings.endpoints.nimbo4}/ovraapp/speedtest/servers`);
  sim.world.newPhone.documents = { line };
});

test('the measured rates are those of the simulated line', async () => {
  const download = await runTest('downloadProgress', () => measurement.testDownload(3));
  // Only downloads report 'server', once the list is read and before the nearest server is sought.
  expect(download.statuses).toEqual(['server', 'testing', 'finished']);
  expect(download.downloadAvg).toBeGreaterThan(line.download * 0.8);
  expect(download.downloadAvg).toBeLessThan(line.download * 1.2);
  const { uploadAvg } = await runTest('uploadProgress', () => measurement.testupLoad(3));
  expect(uploadAvg).toBeGreaterThan(line.upload * 0.8);
  expect(uploadAvg).toBeLessThan(line.upload * 1.2);
  expect(await measureDelay()).toMatchObject({ speedDelay: expect.any(Number), isp: 'Example Telecom' });
});

test("the phone's Wi-Fi is measured with a file that the access point keeps for it", async () => {
  const address = settings.endpoints.kestro254;
  // The upload below sends 'sid' as its session, so the devices must know it first. 'old sid' is
  // not added, and its upload has to be rejected.
  for (const { sessions } of sim.world.devices) sessions.set('sid', { sid: 'sid', since: 0, lastUsed: 0 });
  const download = () =>
    runTest('downloadLocalProgress', () =>
      measurement.startLocalDownloadTest(`${address}/www-wifi-test/wifiTest.file`),
    );
  expect(await measurement.createTmpFile('wifiTest.file', 3 << 20)).toBe(0);
  await expect(measurement.speedTestUpload(address, 'wifiTest.file', 3 << 20, 'old sid')).rejects.toThrow();
  // The result is in Kbps with 1024 to 1 Mbps, hence the division. If 3 MiB, or 3145728 bytes,
  // take 400 ms, the function returns about 64425, which is 62.9 Mbps.
  const upload = (await measurement.speedTestUpload(address, 'wifiTest.file', 3 << 20, 'sid')) / 1024;
  const { downloadAvg } = await download();
  // A busy machine serves less than the Wi-Fi would carry.
  for (const rate of [upload, downloadAvg]) {
    expect(rate).toBeGreaterThan(WIFI * 0.2);
    expect(rate).toBeLessThan(WIFI * 1.2);
  }
  await measurement.speedTestDeleteRemoteFile(address, 'sid');
  // With the file deleted, the same download has to fail.
  expect(await download()).toMatchObject({ status: 'failed' });
});

test('a stopped test reports nothing, and a test without Internet fails', async () => {
  const onProgress = jest.fn();
  const listener = measurement.addListener('downloadProgress', 'speed', onProgress);
  measurement.testDownload(1);
  // Stopping in the same tick aborts the run before the server list can arrive, so not even
  // 'server' is reported.
  measurement.speedTestStop();
  // Longer than the one second that the test would have measured, so late events would be noticed.
  await new Promise((resolve) => setTimeout(resolve, 1500));
  listener.remove();
  expect(onProgress).not.toHaveBeenCalled();

  for (const lan of sim.world.lans) lan.internet = false;
  const { statuses, errorCode } = await runTest('downloadProgress', () => measurement.testDownload(1));
  // Reading the list is the first step that needs the Internet. Its failure has an error code of
  // its own, and no 'server' event precedes it.
  expect([statuses, errorCode]).toEqual([['failed'], 'FETCH_SERVER_FAIL']);
  expect(await runTest('uploadProgress', () => measurement.testupLoad(1))).toMatchObject({ status: 'failed' });
  expect(await measureDelay()).toMatchObject({ speedDelay: -1 });
});

test('the phone’s own Wi-Fi is in the scan, but does not disturb itself', async () => {
  const { lans, newPhone, phones, strangers } = sim.world;
  const ssid = lans[0]?.documents.wireless.ssidList[0];
  strangers.length = 0;
  for (const phone of [newPhone, ...phones.values()]) phone.near = [`${lans[0]?.id}`];
  // Without a joined Wi-Fi there is no channel to judge, and `isInterfereOk` would be undefined
  // instead of true.
  await wifi.findAndConnect(ssid.ssidName, ssid.password);
  const { isInterfereOk, scanResult } = await new Promise<MeasurementEvents['interfereTest']>((resolve) => {
    const listener = measurement.addListener('interfereTest', 'speed', (event) => {
      listener.remove();
      resolve(event);
    });
    measurement.interfereTest();
  });
  expect(JSON.parse(scanResult)).toContainEqual(expect.objectContaining({ ssid: ssid.ssidName }));
  expect(isInterfereOk).toBe(true);
});
