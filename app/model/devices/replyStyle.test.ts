import { readPolicies } from '#/model/clients/appPolicies';
import { getStaInfoList } from '#/model/clients/getStaInfoList';
import { getAllWirelessStaFilter } from '#/model/clients/staFilter';
import { onSite } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { useSimulator } from '#/testing/simulator';
import { getDevicesList } from './getDevicesList';

// Devices write the same reply in different ways. Whichever they choose, the application reads the same.

const sim = useSimulator();
const SEEDS = 12;

/** Reads everything that the main device lists, and what may be empty in its settings. */
const readAll = async (network: NetworkRecord) => {
  const queries = [{}, { status: 'OFF' }, { productType: 'LOQ' }, { productClass: 'KIV20' }];
  const lists = await Promise.all(queries.map((query) => getDevicesList({ ...network }, false, query)));
  const { success, staList } = await getStaInfoList(network, false);
  return {
    devices: lists.map(({ msg, deviceList }) => [
      msg,
      deviceList.map((device) =>
        [device.serialNumber, device.productType, device.onlineStatus, device.devMode, device.aliasName].join(),
      ),
    ]),
    clients: [success, staList?.map(({ mac }) => mac)],
    filters: await getAllWirelessStaFilter(network, false),
    policies: await readPolicies(network, false),
  };
};

test.each([
  ['with smart switches', 'hotel', 'harborview0001', 29],
  ['without any', 'villa', 'cedarlane00001', 2],
])('a network %s', async (_, place, lnid, count) => {
  for (const kind of ['log', 'debug'] as const) jest.spyOn(console, kind).mockReturnValue();
  for (const phone of [sim.world.newPhone, ...sim.world.phones.values()]) {
    phone.ssid = sim.world.lans.find(({ id }) => id === place)?.documents.wireless.ssidList[0].ssidName;
  }
  const network = await onSite(sim, lnid);
  const usual = await readAll(network);
  expect(usual.devices[0]?.[1]).toHaveLength(count);
  for (let seed = 1; seed <= SEEDS; seed++) {
    sim.world.replySeed = seed;
    expect({ seed, ...(await readAll(network)) }).toEqual({ seed, ...usual });
  }
  sim.world.replySeed = 0;
});
