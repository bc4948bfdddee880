/*
 * Runs the Wi-Fi functions and the ping measurement against a simulated site, from a phone on no
 * Wi-Fi to one that has joined the office network. The single test is one sequence, so each step
 * relies on the phone state that earlier steps left.
 */
import { measurement, type PingResult } from '#/platform/measurement';
import { wifi } from '#/platform/wifi';
import { useSimulator } from '#/testing/simulator';

const sim = useSimulator({ speed: 50 });

const ping = (address: string) =>
  new Promise<PingResult>((resolve) => {
    // The listener is added before the ping starts, so that an early result isn't missed, and it
    // removes itself at the first one.
    const listener = measurement.addListener('pingTestCallback', 'pingtest', (result) => {
      listener.remove();
      resolve(result);
    });
    measurement.pingTest(address, 5, 64, 1);
  });

test('a Wi-Fi is joined only with its password, and then the devices on its site answer pings', async () => {
  sim.world.newPhone = { ...sim.world.newPhone, ssid: '', ip: '', known: {} };
  expect(await wifi.getSSID()).toBe('<unknown ssid>');
  expect(await wifi.getIP()).toBe('0.0.0.0');
  expect(await ping('192.168.10.1')).toMatchObject({ lossRate: 100, delay: -1, pingOk: false });

  const office = sim.world.lans.find(({ id }) => id === 'office');
  const [{ ssidName, password }] = office?.documents.wireless.ssidList ?? [];
  expect(await wifi.findAndConnect('nobody has this', '')).toBe('notFound');
  expect(await wifi.findAndConnect(ssidName, 'wrong')).toBe('refused');
  // The password is right from here on, so the simulated user's answer alone decides.
  for (const phone of sim.world.phones.values()) phone.documents.wifiUser = 'refuses';
  expect(await wifi.findAndConnect(ssidName, password)).toBe('refused');
  expect(await wifi.getSSID()).toBe('<unknown ssid>');

  for (const phone of sim.world.phones.values()) phone.documents.wifiUser = 'agrees later';
  expect(await wifi.findAndConnect(ssidName, password)).toBe('joined');
  expect(await wifi.getSSID()).toBe(ssidName);
  expect(await wifi.getIP()).toMatch(/^192\.168\.10\./);
  expect(await wifi.getGateWay()).toBe('192.168.10.1');
  expect(await ping('192.168.10.1')).toMatchObject({ address: '192.168.10.1', lossRate: 0, pingOk: true });
  // An address outside the joined network's 192.168.10 range stays unreachable.
  expect(await ping('192.168.20.1')).toMatchObject({ lossRate: 100 });
});
