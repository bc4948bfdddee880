import { useFaultyLine } from '#/model/faultyLine.fixture';
import { askDevicePassword } from '#/model/onSite/askDevicePassword';
import { useSimulator } from '#/testing/simulator';
import { joinWifi } from '../../../../simulator/air';
import type { Device } from '../../../../simulator/world';
import { applyChanges } from '../setup/applyChanges';
import { nbDbAddBridgeProject, nbDbGetDevice, nbDbInsertDevice } from './nbDb';
import { atOlderBridge, getNetBrideRole } from './olderBridge';
import { bridgeName, checkLocation, peerName, readBridge, restartBridge, shownAddress } from './oneBridge';

jest.mock('#/model/onSite/askDevicePassword', () => ({ askDevicePassword: jest.fn() }));

const sim = useSimulator({ site: 'bridges', speed: 20 });
const line = useFaultyLine(sim, '/lan');
const [HEAD, FAR] = ['16:B9:60:00:3C:31', '16:B9:60:00:3C:32'] as const;
const device = (mac: string) => sim.world.devices.find((otherDevice) => otherDevice.mac === mac) as Device;
const join = (ssid: string) => {
  sim.world.newPhone.ssid = ssid;
  for (const phone of sim.world.phones.values()) joinWifi(sim.world, phone, ssid);
};
const ask = <T>(work: (weburl: string, sid: string) => Promise<T>) => atOlderBridge({ mac: HEAD }, work);
const known = () => nbDbGetDevice(null, null, HEAD);

beforeAll(() => {
  for (const way of ['log', 'debug'] as const) jest.spyOn(console, way).mockImplementation(() => {});
  nbDbAddBridgeProject('p', 'Yard', 'g', 'Gate');
  nbDbInsertDevice('p', 'g', { sn: '', mac: HEAD, role: 'AP', deviceType: 'PYK01' });
});

test('a bridge answers on its own Wi-Fi, and what it tells is kept', async () => {
  join('@Tolvar-b3C31');
  expect(bridgeName(known() ?? {})).toBe('PYK01 3C31');
  const { peers } = await readBridge(ask, HEAD);
  expect(peers).toMatchObject([{ mac: FAR, role: 'CPE' }]);
  expect(peers.map(peerName)).toEqual([FAR]);
  expect(known()).toMatchObject({ ip: device(HEAD).ip, softVersion: device(HEAD).software, channel: 'auto' });
  expect(await ask(getNetBrideRole)).toBe('AP');

  device(HEAD).documents.network = { wan: [{ proto: 'dhcp' }] };
  await readBridge(ask, HEAD);
  expect(shownAddress(known() ?? {})).toBe('By DHCP');
});

test('a password that was typed and taken is kept for the next time', async () => {
  const bridge = device(HEAD);
  bridge.password = 'Yard-2026';
  bridge.sessions.clear();
  jest.mocked(askDevicePassword).mockResolvedValueOnce('wrong').mockResolvedValueOnce('Yard-2026');
  await readBridge(ask, HEAD);
  expect(known()?.pswd).toBe('Yard-2026');
  bridge.sessions.clear();
  await readBridge(ask, HEAD);
  expect(askDevicePassword).toHaveBeenCalledTimes(2);

  // The bridge was reset to the factory password, which the user never learned.
  bridge.password = 'pelvo';
  bridge.sessions.clear();
  await readBridge(ask, HEAD);
  expect(known()?.pswd).toBe('pelvo');
  expect(askDevicePassword).toHaveBeenCalledTimes(2);
});

test('a bridge is renamed and restarted, even if the answer is lost', async () => {
  expect(['', 'two words', 'elevenchars', 'Gate-1', '东门#2'].map((name) => !checkLocation(name))).toEqual([
    false,
    false,
    false,
    true,
    true,
  ]);
  const loseAnswer = (method: string) => {
    line.fault = ({ data }) => (data.method === method ? 'lost' : undefined);
  };
  loseAnswer('devConfig.set');
  await applyChanges(ask, HEAD, { name: 'Gate-1' });
  expect([device(HEAD).hostName, known()?.deviceAliasName]).toEqual(['Gate-1', 'Gate-1']);
  loseAnswer('reboot');
  const { startTime } = device(HEAD);
  await restartBridge(ask);
  expect(device(HEAD).startTime).toBeGreaterThan(startTime);
});
