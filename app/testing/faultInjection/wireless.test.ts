import { accessPointsFor, readDevices } from '#/features/wireless/balance/accessPoints';
import { deleteGroups, saveGroup } from '#/features/wireless/balance/balanceGroups';
import { editPriority5GStatus } from '#/features/wireless/balance/bandSteering';
import { figuresFor } from '#/features/wireless/balance/groupRules';
import { saveRadioState } from '#/features/wireless/channels/radioWidths';
import { saveChannels } from '#/features/wireless/channels/saveChannels';
import { saveRadio } from '#/features/wireless/channels/saveRadio';
import { orderControllerScan, readControllerScan } from '#/features/wireless/cloud/controllerScan';
import { autoConfigRatio } from '#/features/wireless/cloud/ratioConfig';
import { saveOptimisation } from '#/features/wireless/cloud/saveOptimisation';
import { getHighDensityDetail } from '#/features/wireless/density/room/service';
import { getTestPoints, makeTestSsid } from '#/features/wireless/density/siteTest/testPoints';
import { beginZar } from '#/features/wireless/oneKey/followZar';
import { changeSchedule } from '#/features/wireless/oneKey/zarSetTimeConfig';
import { withMembers } from '#/features/wireless/roaming/tuning/groups';
import { readRoamOptimize, sendRoamOptimize, switchRoamOptimize } from '#/features/wireless/roaming/tuning/service';
import { renameInCloud } from '#/model/devices/renameInCloud';
import type { BalanceGroup } from '#/services/cloud/loadBalance';
import type { Sim } from './Change';
import { testEveryCut } from './everyCut';
import { deviceOf, HOTEL, OFFICE, openNetwork } from './places';

/** Opens the hotel, whose gateway balances access points here, and prepares a group of two. */
const openBalance = async (sim: Sim, fromNimbo: boolean) => {
  deviceOf(sim, HOTEL, 'VUX').productType = 'DUX';
  const target = { network: await openNetwork(sim, HOTEL, fromNimbo), fromNimbo };
  const { deviceList } = await readDevices(target);
  const points = accessPointsFor(deviceList, [], undefined, fromNimbo);
  const members = points.map(({ serialNumber, mac }) => ({ devSN: serialNumber, devMac: mac }));
  const group: BalanceGroup = { groupName: 'Terraces', ...figuresFor('sta_num'), deviceList: members.slice(0, 2) };
  return { owner: target, group, members };
};

const makeGroup = async (sim: Sim, fromNimbo: boolean) => {
  const { owner, group } = await openBalance(sim, fromNimbo);
  const begun = {};
  return () => saveGroup(owner, group, undefined, begun);
};

const changeGroup = async (sim: Sim, fromNimbo: boolean) => {
  const { owner, group, members } = await openBalance(sim, fromNimbo);
  await saveGroup(owner, group);
  const begun = {};
  return () => saveGroup(owner, { ...group, startThr: '4', deviceList: members.slice(1) }, group, begun);
};

const removeGroup = async (sim: Sim, fromNimbo: boolean) => {
  const { owner, group } = await openBalance(sim, fromNimbo);
  await saveGroup(owner, group);
  return () => deleteGroups(owner, [group.groupName]);
};

const widen = async (sim: Sim, fromNimbo: boolean) => {
  const network = await openNetwork(sim, HOTEL, fromNimbo);
  return () => saveRadioState(network, fromNimbo, { countryCode: 'DE', widths: { 0: '40' } });
};

const tune = async (sim: Sim, fromNimbo: boolean) => {
  const network = await openNetwork(sim, HOTEL, fromNimbo);
  const item = network.deviceList?.find(({ productType }) => productType === 'KIV');
  if (!item) throw new Error('The hotel has no access point.');
  return () => saveRadio({ network, item }, fromNimbo, { channel24: '13', txpower5: '50' });
};

const plan = async (sim: Sim, fromNimbo: boolean) => {
  const network = await openNetwork(sim, HOTEL, fromNimbo);
  const seen = { enable: false, week: 1, time: '03:00' };
  return () => changeSchedule(network, fromNimbo, seen, { enable: true, week: 2, time: '04:00' });
};

const openRoaming = async (sim: Sim) => {
  const network = await openNetwork(sim, HOTEL);
  const { apList } = await readRoamOptimize(network);
  const chosen = apList.slice(0, 2).map(({ serialNumber }) => serialNumber);
  return { network, send: () => sendRoamOptimize(network, 'hotel', 'area', withMembers(apList, 'open', chosen)) };
};

/** Opens the office with access points that the cloud can optimise. */
const openOffice = (sim: Sim) => {
  for (const device of sim.world.devices) {
    if (device.networkId === OFFICE && device.radios.length) device.productType = 'AP';
  }
  return openNetwork(sim, OFFICE);
};

const orderScan = async (sim: Sim, isPlanned: boolean) => {
  const [gateway] = sim.world.devices.filter(({ networkId }) => networkId === OFFICE);
  if (gateway) gateway.productType = 'AC';
  const network = await openOffice(sim);
  const seen = await readControllerScan(network);
  const hour = sim.world.clock.now() + 24 * 3600 * 1000;
  return () => orderControllerScan(network, isPlanned ? 'schedule' : 'scan', seen, isPlanned ? hour : undefined);
};

/** If the first run is over, a second press starts another one, as the user asks. */
const runsAgain = /^After the second press/;

testEveryCut({
  'clients are steered to 5 GHz': {
    open: async (sim) => {
      const network = await openNetwork(sim, HOTEL);
      return () => editPriority5GStatus(network, true);
    },
  },
  'access points become a group': { open: (sim) => makeGroup(sim, true) },
  'access points become a group on site': { open: (sim) => makeGroup(sim, false) },
  'a group gets other access points and figures': { open: (sim) => changeGroup(sim, true) },
  'a group gets other access points and figures on site': { open: (sim) => changeGroup(sim, false) },
  'a group of access points is deleted': { open: (sim) => removeGroup(sim, true) },
  'a group of access points is deleted on site': { open: (sim) => removeGroup(sim, false) },
  'radios get another width and country': { open: (sim) => widen(sim, true) },
  'radios get another width and country on site': { open: (sim) => widen(sim, false) },
  'an access point takes other channels': {
    open: async (sim) => {
      const network = await openNetwork(sim, HOTEL);
      const { serialNumber } = deviceOf(sim, HOTEL, 'KIV');
      return () => saveChannels(network, { [serialNumber]: { channel2g: '11', channel5g: '44' } });
    },
  },
  'one radio gets another channel, the other less power': { open: (sim) => tune(sim, true) },
  'one radio gets another channel, the other less power, on site': { open: (sim) => tune(sim, false) },
  'access points look for better settings together': {
    open: async (sim) => {
      const network = await openNetwork(sim, HOTEL);
      return () => beginZar(network, true);
    },
    // After a lost answer, the access points are already at work.
    harmless: /^After the second press|tuned\.points|chutil|cannot be seen/,
  },
  'the Wi-Fi is optimised at other times': { open: (sim) => plan(sim, true) },
  'the Wi-Fi is optimised at other times, on site': { open: (sim) => plan(sim, false) },
  'roaming is optimised': { open: async (sim) => (await openRoaming(sim)).send },
  'roaming is no longer optimised': {
    open: async (sim) => {
      const { network, send } = await openRoaming(sim);
      await send();
      return () => switchRoamOptimize(network, false);
    },
  },
  'the cloud optimises for another kind of place, and looks at new access points': {
    open: async (sim) => {
      const network = await openOffice(sim);
      const begun = {};
      return () => saveOptimisation(network, { scene: 'OFFICE', scan: true }, begun);
    },
  },
  'the cloud optimises the Wi-Fi': {
    open: async (sim) => {
      const network = await openOffice(sim);
      return () => autoConfigRatio(network);
    },
    harmless: runsAgain,
  },
  'a controller scans at night': { open: (sim) => orderScan(sim, true) },
  'a controller scans now': { open: (sim) => orderScan(sim, false), harmless: runsAgain },
  'an access point gets a Wi-Fi for tests': {
    open: async (sim) => {
      const network = await openNetwork(sim, HOTEL);
      const [point] = await getTestPoints(network);
      return () => makeTestSsid(network, `${point?.serialNumber}`);
    },
  },
  'an access point of a crowded room gets another name': {
    open: async (sim) => {
      const network = await openNetwork(sim, HOTEL);
      const [place] = (await getHighDensityDetail(network)).places;
      if (!place) throw new Error('The hotel has no crowded room.');
      return () => renameInCloud(network, place.sn, 'Stage');
    },
  },
});
