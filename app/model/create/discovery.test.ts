/*
 * Runs discovery from a phone in a simulated site and checks what comes back: the kind of error
 * and its text, or the network that was found. `discoverOn` puts the phone on a Wi-Fi and starts
 * the search, while `line.fault` replaces answers on the way. The expected results depend on state
 * in the simulated devices, such as their passwords and counts of failed logins, and on the
 * networks stored on the phone.
 */
import { Errorcode } from '#/core/constants/Errorcode';
import { Urls } from '#/core/constants/Urls';
import { I18n } from '#/core/text/I18n';
import { type SentRequest, useFaultyLine, withShortTimeouts } from '#/model/faultyLine.fixture';
import { networkStore } from '#/model/store/networkStore';
import { useSimulator } from '#/testing/simulator';
import { devicesAt, joinWifi } from '../../../simulator/air';
import type { Device } from '../../../simulator/world';
import { loginNewDevice } from './newDevice';
import { perpareCreateNetData } from './perpareCreateNetData';

const sim = useSimulator();
const line = useFaultyLine(sim, '/lan');
const FACTORY = 'pelvo';
const PASSWORD = 'Network-2026';

/**
 * With one argument, the factory password is used for the devices and for the router. The Wi-Fi is
 * set on `newPhone` too, because the loop reaches just the phones that are already in the world.
 */
const discoverOn = (ssid: string, password = FACTORY, router = FACTORY) => {
  sim.world.newPhone.ssid = ssid;
  for (const phone of sim.world.phones.values()) joinWifi(sim.world, phone, ssid);
  return perpareCreateNetData(Urls.kestro, password, router, ssid);
};
const devices = (lanId: string) => devicesAt(sim.world, lanId) as [Device, ...Device[]];

// A record left in the store would change the outcome, because discovery also tries the passwords
// of stored networks.
beforeEach(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  line.mend();
  await networkStore.clearNetworks();
});

test('after a wrong password the user is asked again, and reads how many attempts are left', async () => {
  const [gateway] = devices('new');
  gateway.password = 'unknown';
  expect(await discoverOn('@Tolvar-m7F3A')).toMatchObject({ error: 'kestroPasswordError', errorCodeString: '' });
  // The same refusal had an empty text before. With six failures counted beforehand, it names the
  // three attempts that are left.
  gateway.failedLogins = 6;
  expect(await discoverOn('@Tolvar-m7F3A')).toMatchObject({
    error: 'kestroPasswordError',
    errorCodeString: I18n.t('common.kestroErrorPassword', { num: 3 }),
  });
  gateway.password = FACTORY;
});

test('a known password that was refused is not tried again, because devices count attempts', async () => {
  const [gateway] = devices('new');
  Object.assign(gateway, { password: 'unknown', failedLogins: 0 });
  // This record has the same Wi-Fi name, which makes its password the known one for these devices.
  await networkStore.createNetwork({ lnid: 'before', mainSsid: '@Tolvar-m7F3A', kestroPassword: 'Before-2026' });
  const tries = async (typed?: string) => {
    await discoverOn('@Tolvar-m7F3A', typed);
    return gateway.failedLogins;
  };
  // The counts add up over three runs. The first tries the factory password and the stored one,
  // which makes 2. The others add just the typed password, giving 3 and 4; repeating the stored
  // one would give 4 and 6.
  expect([await tries(), await tries('typed'), await tries('another')]).toEqual([2, 3, 4]);
  // Another user has given the devices that password since.
  gateway.password = 'Before-2026';
  // The earlier refusal doesn't block a password that the user types himself.
  expect(await discoverOn('@Tolvar-m7F3A', 'Before-2026')).toMatchObject({ code: 0 });
  gateway.password = FACTORY;
});

test("a router's own password is asked for separately", async () => {
  const [router] = devices('new-kov');
  router.password = 'Router-2026';
  expect(await discoverOn('@Tolvar-m4D7E')).toMatchObject({ error: 'routeDevicePasswordError' });
  // The third argument reaches the router alone; the other devices still get the factory password.
  const foundResult = await discoverOn('@Tolvar-m4D7E', FACTORY, 'Router-2026');
  expect(foundResult).toMatchObject({ code: 0, isNewNetwork: true, network: { isNeedConfigNetwork: true } });
});

test('each obstacle has its own message', async () => {
  // A web page instead of the expected answer marks a device as too old.
  line.fault = () => '<title>Sign in</title>';
  const { fxsb_oldDevice, fxsb_hasVuAcConflict, fxsb_neighborPostError, fxsb_networkId2PostResultError } = Errorcode;
  expect(await discoverOn('@Tolvar-m7F3A')).toMatchObject({
    error: 'oldDeviceError',
    errorCodeString: fxsb_oldDevice.showmsg,
  });
  // The same silence gives two kinds of error, depending on the Wi-Fi name passed in. A cut
  // connection counts like silence.
  for (const [fault, ssid, error] of [
    ['silent', '@Tolvar-s5C21', 'kestroTimeoutErrorS'],
    ['silent', '@Tolvar-m7F3A', 'kestroTimeoutError'],
    ['cut', '@Tolvar-m7F3A', 'kestroTimeoutError'],
  ] as const) {
    line.fault = () => fault;
    expect(await withShortTimeouts(() => loginNewDevice(Urls.kestro, FACTORY, ssid))).toMatchObject({ error });
  }

  const moduleOf = ({ data }: SentRequest) => (data.params as { module?: string } | undefined)?.module;
  // The answer reports success but carries no network id, which still has to count as a failure.
  line.fault = (request) => (moduleOf(request) === 'networkId' ? { code: 0, data: {} } : undefined);
  expect(await discoverOn('@Tolvar-m7F3A')).toMatchObject({ errorCodeString: fxsb_networkId2PostResultError.showmsg });

  let reads = 0;
  // `reads` grows for neighbour requests only, because the module is compared first. The first
  // read gets through, and the second and later ones fail.
  line.fault = (request) => (moduleOf(request) === 'neighbor' && ++reads > 1 ? { code: 1, error: 'busy' } : undefined);
  expect(await discoverOn('@Tolvar-m7F3A')).toMatchObject({ errorCodeString: fxsb_neighborPostError.showmsg });
  // Otherwise the neighbour fault would end the next discovery before the conflict is noticed.
  line.mend();
  // An old gateway beside a controller: both would lead.
  const [gateway, , point] = devices('new') as [Device, Device, Device];
  const before = { software: gateway.software, productType: point.productType };
  gateway.software = 'X11P2, Release(06181102)';
  point.productType = 'DUX';
  expect(await discoverOn('@Tolvar-m7F3A')).toMatchObject({
    errorCodeString: fxsb_hasVuAcConflict.showmsg,
    // The gateway has to be upgraded.
    outdated: { gwLayerDevices: [{ serialNumber: gateway.serialNumber }] },
  });
  gateway.software = before.software;
  point.productType = before.productType;
});

test('a network that was configured elsewhere gets one record, and a bridge gets none', async () => {
  const foundResult = await discoverOn('MapleStreet', PASSWORD);
  expect(foundResult).toMatchObject({ isNewNetwork: false, mainNetworkId: 'maplestreet001' });
  const [record, ...otherNetworks] = networkStore.queryNetwork();
  expect(otherNetworks).toEqual([]);
  expect(record).toMatchObject({
    lnid: 'maplestreet001',
    networkName: 'Maple Street Office',
    mainSsid: 'MapleStreet',
    ssidPassword: 'Maple-2026',
    kestroPassword: PASSWORD,
    syncNimboStatus: 'NOSYNC',
  });
  // If the typed password is wrong, the one that the phone knows is tried. What the cloud has added to the record
  // stays.
  await networkStore.updateNetwork({ lnid: 'maplestreet001', syncNimboStatus: 'SYNCOK', nimboGroupId: 7 });
  // The factory password is typed here and refused, so the stored one opens the network.
  // `nimboGroupId` shows that the record was updated and not replaced.
  expect(await discoverOn('MapleStreet')).toMatchObject({ isNewNetwork: false, network: { nimboGroupId: 7 } });

  expect(await discoverOn('@Tolvar-b6E10', PASSWORD)).toMatchObject({
    isPykDevice: true,
    deviceInfo: { product_class: 'PYK50' },
  });
});
