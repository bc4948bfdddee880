import { withShortTimeouts } from '#/model/faultyLine.fixture';
import { onSite, signIn } from '#/model/signIn.fixture';
import { kestroGetWirelessUrl } from '#/services/device/wireless';
import { useSimulator } from '#/testing/simulator';
import { onlineStatusOf } from '../../../../simulator/cloudWorld';
import { addDevice } from '../../../../simulator/site/make';
import type { Device, Lan } from '../../../../simulator/world';
import { findManagedSwitches } from './managedSwitches';
import { setWifiFromAfar } from './setWifiFromAfar';

const sim = useSimulator();
const villa = () => sim.world.lans.find(({ id }) => id === 'villa') as Lan;
const own = () => sim.world.networks.find(({ name }) => /villa/i.test(name))?.lnid ?? '';

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  sim.world.newPhone.ssid = villa().documents.wireless.ssidList[0].ssidName;
  await signIn();
});

test('managed switches behind a new gateway are found by their addresses, and new ones are enrolled', async () => {
  const add = (password: string): Device =>
    addDevice(sim.world, villa(), { productType: 'SWITCH', productClass: 'TAZ208', networkId: '0', password });
  const [unpacked, used] = [add('pelvo'), add('Somebody-2026')];
  const network = await onSite(sim, own());
  await withShortTimeouts(() => findManagedSwitches({ ...network, mainDeviceUrl: 'http://192.168.110.1' }, 'ovra'));
  const states = () => [unpacked, used].map((device) => onlineStatusOf(sim.world, device));
  // From afar, the cloud gets to know them, and no device beside the phone is changed.
  expect([unpacked.networkId, used.networkId, ...states()]).toEqual([own(), own(), 'NEVER_ONLINE', 'NEVER_ONLINE']);
  await withShortTimeouts(() => findManagedSwitches(network, 'ovra'));
  expect(states()).toEqual(['ON', 'NEVER_ONLINE']);
}, 30000);

test('a network elsewhere gets its first Wi-Fi, and another network at that address stays as it is', async () => {
  const network = await onSite(sim, own());
  const url = `http://${villa().gateway}`;
  const wanted = { ssidName: 'Garden', password: 'welcome 2027' };
  const others = villa().documents.wireless.ssidList.slice(1);
  expect(await setWifiFromAfar({ ...network, lnid: 'another' }, wanted, url)).toMatchObject({ state: 'refused' });
  expect(await kestroGetWirelessUrl(url, network.kestroUserToken)).not.toMatchObject({ ssidList: [wanted] });
  expect(await withShortTimeouts(() => setWifiFromAfar(network, wanted, url))).toEqual({ state: 'done', msg: '' });
  expect(villa().documents.wireless.ssidList).toMatchObject([wanted, ...others]);
});
