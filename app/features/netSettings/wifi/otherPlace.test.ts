/*
 * Checks that work done on site, without the cloud path, on a home router sends no changing
 * request over the recorded line when another gateway leads the project. One test runs three times
 * through the same chain: add a Wi-Fi, read it back, delete it, move the LAN, read the route
 * warnings. The requests recorded along the way are judged only at the end, so a stray write from
 * any of these steps fails the test.
 */
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { onSite, signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import { mainDeviceOf } from '../../../../simulator/air';
import type { Device, Lan } from '../../../../simulator/world';
import { readRouteWarnings } from '../gateway/linesGone';
import { updateLanDependents } from '../gateway/saveLan';
import { readWifi } from './changeWifis';
import { deleteSsid, saveSsid } from './saveSsid';
import { newForm } from './ssidForm';

const sim = useSimulator({ speed: 100 });
const line = useFaultyLine(sim);

// The last column picks `mainDeviceSn`: 'here' gives the router's own serial number, 'there' gives
// 'LEADER'. `onlineStatus` applies to the leader alone; the router stays 'ON'.
test.each([
  ['online', 'ON', 'here'],
  ['offline', 'OFF', 'here'],
  ['online, and the page was opened there', 'ON', 'there'],
])(
  'a home router beside the leading gateway changes none of its cloud settings: gateway %s',
  async (_, onlineStatus, opened) => {
    jest.spyOn(console, 'log').mockImplementation(() => {});
    await signIn();
    const hotel = await onSite(sim, 'harborview0001');
    const router = mainDeviceOf(sim.world, sim.world.lans[0] as Lan) as Device;
    router.productType = 'WIM';
    const { serialNumber } = router;
    const ownDevice = { serialNumber, productType: 'WIM', onlineStatus: 'ON' } as DeviceRecord;
    const leader = { serialNumber: 'LEADER', productType: 'VUX', onlineStatus } as DeviceRecord;
    const mainDeviceSn = opened === 'here' ? serialNumber : leader.serialNumber;
    // `masterList` holds only the router, so the leader appears only in the faked answer to
    // `/masters`.
    const flat = { ...hotel, mainDeviceSn, masterList: [ownDevice] };
    const deviceList = [leader, ownDevice];
    line.fault = ({ route }) => (route.includes('/masters') ? { code: 0, deviceList } : undefined);

    const form = { ...newForm(), ssidName: 'Flat guests', password: 'Flat-2026', isGuest: false, vlanId: '20' };
    await saveSsid(flat, false, { earlierTries: [] }, form);
    // Reading the Wi-Fi back proves that the save took effect. Otherwise an empty list of changes
    // could just mean that nothing was done.
    const added = (await readWifi(flat, false)).find(({ ssidName }) => ssidName === form.ssidName);
    if (!added) throw new Error('The Wi-Fi was not added.');
    await deleteSsid(flat, false, added);
    const lan = {
      address: '192.168.110.1',
      netMask: '255.255.255.0',
      ipStart: '192.168.110.2',
      ipEnd: '192.168.110.250',
    };
    await updateLanDependents({ network: flat, fromNimbo: false }, [[lan, { ...lan, address: '192.168.130.1' }]]);
    expect(await readRouteWarnings({ network: flat, fromNimbo: false }, ['WAN1'])).toEqual([]);

    // Reads don't count, nor do writes whose route contains one of these words in upper or lower
    // case, such as a login.
    const changes = line.requests.filter(
      ({ method, route }) => method !== 'GET' && !/token|login|event|log|warnings/i.test(route),
    );
    // Comparing routes instead of a count makes a failure name the requests that were sent.
    expect(changes.map(({ route }) => route)).toEqual([]);
  },
);
