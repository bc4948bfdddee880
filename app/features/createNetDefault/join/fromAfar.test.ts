/*
 * Checks how new devices are found from afar, against a simulated world. `discover` opens a tunnel
 * to one simulated device and prepares a new network through it with the factory password. Each
 * call uses a port that no other call uses, and this port is also the tunnel's id.
 */
import { DEVICE_FACTORY_PASSWORD } from '#/core/deviceAccount';
import { perpareCreateNetData } from '#/model/create/perpareCreateNetData';
import { storeUnfinishedProject } from '#/model/create/unfinishedProjects';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { networkStore } from '#/model/store/networkStore';
import { useSimulator } from '#/testing/simulator';
import { devicesAt } from '../../../../simulator/air';

const sim = useSimulator();
const line = useFaultyLine(sim, '/');

beforeEach(() => jest.spyOn(console, 'log').mockImplementation(() => {}));

/** The phone is somewhere else; a tunnel leads to one device of the site. */
const discover = (lanId: string, port: number, index = 0, ssid = '') => {
  const { serialNumber: sn = '' } = devicesAt(sim.world, lanId)[index] ?? {};
  sim.world.tunnels.push({
    ...{ id: port, sn, targetSn: sn, remoteHost: '', remotePort: 80, remoteService: 'HTTP', port },
    ...{ since: 0, readyAt: 0, until: Number.MAX_SAFE_INTEGER, failCode: 0, closed: false },
  });
  const password = DEVICE_FACTORY_PASSWORD;
  return perpareCreateNetData(`http://10.200.0.1:${port}`, password, password, ssid);
};

test('lines that cannot be read from afar are not set', async () => {
  // Cuts only the `devConfig.get` requests whose data contains "network" in quotes; the other
  // requests pass, so the discovery itself still succeeds.
  line.fault = ({ data }) =>
    data.method === 'devConfig.get' && JSON.stringify(data).includes('"network"') ? 'cut' : undefined;
  expect(await discover('new', 20105)).toMatchObject({ isNewNetwork: true, network: { isNeedConfigNetwork: false } });
  line.mend();
});

test('new devices elsewhere are found through a tunnel, and no password of another site is tried on them', async () => {
  await networkStore.createNetwork({ lnid: 'another', mainSsid: '', kestroPassword: 'Another-2026' });
  await networkStore.createNetwork({ lnid: 'beside', mainSsid: 'Beside', kestroPassword: 'Beside-2026' });
  const begun = { networkId: 'begun', networkName: 'Begun', networkMgrPwd: 'Begun-2026', isFixed: false };
  await storeUnfinishedProject({ ...begun, mainDeviceSn: 'begun', foundOn: 'http://10.200.0.1:20102' });
  const foundResult = await discover('new', 20101);
  expect(foundResult).toMatchObject({ isNewNetwork: true, resultCount: 4, network: { isNeedConfigNetwork: true } });
  const [gateway] = devicesAt(sim.world, 'new');
  // No stored network has this password, and the count starts at zero, so the last check counts
  // only the logins of the two discoveries below.
  Object.assign(gateway ?? {}, { password: 'unknown', failedLogins: 0 });
  expect(await discover('new', 20102)).toMatchObject({ error: 'kestroPasswordError' });
  expect(await discover('new', 20103, 0, 'Beside')).toMatchObject({ error: 'kestroPasswordError' });
  // One failed login for each discovery. The passwords of the three stored sites weren't tried,
  // although the begun project has the address with port 20102 and the last call names the Wi-Fi
  // `Beside`.
  expect(gateway?.failedLogins).toBe(2);
});

test('a router behind them is not looked for beside the phone', async () => {
  expect(await discover('new-kov', 20104, 1)).toMatchObject({
    error: 'onSiteOnly',
    errorCodeString: expect.any(String),
  });
});
