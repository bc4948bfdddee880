import { useFaultyLine } from '#/model/faultyLine.fixture';
import { onSite, signIn } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { useSimulator } from '#/testing/simulator';
import { readLineLosses } from '../gateway/linesGone';
import { updateLanDependents } from '../gateway/saveLan';
import { readWifi } from './changeWifis';
import { deleteSsid, saveSsid } from './saveSsid';
import { newForm } from './ssidForm';

const sim = useSimulator({ speed: 100 });
const line = useFaultyLine(sim);

test('a home router beside the gateway that leads the project changes none of its cloud settings', async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
  const hotel = await onSite(sim, 'harborview0001');
  const own = { serialNumber: 'FLAT', productType: 'WIM', onlineStatus: 'ON' };
  const flat = { ...hotel, mainDeviceSn: own.serialNumber, masterList: [own] } as NetworkRecord;
  const deviceList = [{ serialNumber: 'LEADER', productType: 'VUX', onlineStatus: 'ON' }, own];
  line.fault = ({ route }) => (route.includes('/masters') ? { code: 0, deviceList } : undefined);

  const form = { ...newForm(), ssidName: 'Flat guests', password: 'Flat-2026', isGuest: false, vlanId: '20' };
  await saveSsid(flat, false, { tried: [] }, form);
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
  expect(await readLineLosses({ network: flat, fromNimbo: false }, ['WAN1'])).toEqual([]);

  const changes = line.asked.filter(
    ({ method, route }) => method !== 'GET' && !/token|login|event|log|warnings/i.test(route),
  );
  expect(changes.map(({ route }) => route)).toEqual([]);
});
