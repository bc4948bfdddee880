import { measurement, type PingResult } from '#/platform/measurement';
import { wifi } from '#/platform/wifi';
import { useSimulator } from '#/testing/simulator';

const sim = useSimulator({ speed: 50 });

const ping = (address: string) =>
  new Promise<PingResult>((resolve) => {
    const listener = measurement.addListener('pingTestCallback', 'pingtest', (result) => {
      listener.remove();
      resolve(result);
    });
    measurement.pingTest(address, 5, 64, 1);
  });

test('a Wi-Fi is joined with its password only, and pings answer from the place it belongs to', async () => {
  sim.world.newPhone = { ...sim.world.newPhone, ssid: '', ip: '', known: {} };
  expect(await wifi.getSSID()).toBe('<unknown ssid>');
  expect(await wifi.getIP()).toBe('0.0.0.0');
  expect(await ping('192.168.10.1')).toMatchObject({ lossRate: 100, delay: -1, pingOk: false });

  const office = sim.world.lans.find(({ id }) => id === 'office');
  const [{ ssidName, password }] = office?.documents.wireless.ssidList ?? [];
  expect(await wifi.findAndConnect('nobody has this', '')).toBe(false);
  expect(await wifi.findAndConnect(ssidName, 'wrong')).toBe(true);
  expect(await wifi.getSSID()).toBe('<unknown ssid>');

  await wifi.findAndConnect(ssidName, password);
  expect(await wifi.getSSID()).toBe(ssidName);
  expect(await wifi.getIP()).toMatch(/^192\.168\.10\./);
  expect(await wifi.getGateWay()).toBe('192.168.10.1');
  expect(await ping('192.168.10.1')).toMatchObject({ address: '192.168.10.1', lossRate: 0, pingOk: true });
  expect(await ping('192.168.20.1')).toMatchObject({ lossRate: 100 });
});

/** Runs one download test and gives the kinds of its events in order, repeated ones once. */
const download = () =>
  new Promise<string[]>((resolve) => {
    const kinds: string[] = [];
    const listener = measurement.addListener('downloadProgress', 'speed', (event) => {
      if (kinds.at(-1) !== event.status) kinds.push(event.status);
      if (event.status !== 'finished' && event.status !== 'failed') return;
      listener.remove();
      resolve(kinds);
    });
    measurement.testDownload(4);
  });

test('a download test that is stopped right away says nothing', async () => {
  const heard = jest.fn();
  const listener = measurement.addListener('downloadProgress', 'speed', heard);
  measurement.testDownload(4);
  measurement.speedTestStop();
  await sim.world.clock.wait(5000);
  listener.remove();
  expect(heard).not.toHaveBeenCalled();
});

test('a download test announces its servers, reports samples and ends; without Internet it fails', async () => {
  expect(await download()).toEqual(['server', 'testing', 'finished']);
  for (const lan of sim.world.lans) lan.internet = false;
  expect(await download()).toEqual(['failed']);
});
