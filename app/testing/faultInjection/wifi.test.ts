import { cloudChangesOf, cloudFormOf } from '#/features/netSettings/cloudWifi/cloudSsidForm';
import { addSsid, findTemplate } from '#/features/netSettings/cloudWifi/cloudSsids';
import { changeWifis, readWifi } from '#/features/netSettings/wifi/changeWifis';
import { type HomeWifiForm, homeFormOf, on5G } from '#/features/netSettings/wifi/homeForm';
import { saveHomeWifi } from '#/features/netSettings/wifi/saveHomeWifi';
import { deleteSsid, type SsidDraft, saveSsid } from '#/features/netSettings/wifi/saveSsid';
import { changesOf, formOf, newForm } from '#/features/netSettings/wifi/ssidForm';
import { hasGuestNumber, withChanges } from '#/features/netSettings/wifi/ssids';
import { saveThresholds } from '#/features/netSettings/wifi/thresholds';
import { saveGuestPage } from '#/model/settings/guestPage';
import { formatHomeWifiConfig } from '#/model/settings/wirelessConfigApi';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Ssid } from '#/services/device/wireless';
import type { World } from '../../../simulator/world';
import type { Button, Sim } from './Change';
import { testEveryCut } from './everyCut';
import { HOTEL, OFFICE, openNetwork, sharedAt } from './places';
import { openLibrary, openWifi } from './sceneForms';

type Edit = (currentSsids: Ssid[], staff: Ssid | undefined) => Ssid[];

const editWifi = async (sim: Sim, fromNimbo: boolean, edit: Edit): Promise<Button> => {
  const network = await openNetwork(sim, HOTEL, fromNimbo);
  const staff = (await readWifi(network, fromNimbo)).find(({ ssidName }) => /Staff/.test(ssidName));
  return () => changeWifis(network, fromNimbo, (currentSsids) => edit(currentSsids, staff));
};

const rename: Edit = (currentSsids, staff) =>
  withChanges(currentSsids, staff, { ssidName: 'Crew', password: 'Crew-2026' });

const add: Edit = (currentSsids) =>
  withChanges(
    currentSsids,
    undefined,
    changesOf({ ...newForm(), ssidName: 'Crew', password: 'Crew-2026' }, undefined, true),
  );

/** Adds a Wi-Fi that only listed clients may join. */
const openListed = async (sim: Sim) => {
  const network = await openNetwork(sim, HOTEL);
  await changeWifis(network, true, (currentSsids) => add(currentSsids, undefined));
  const crew = (await readWifi(network, true)).find(({ ssidName }) => ssidName === 'Crew');
  if (!crew) throw new Error('The Wi-Fi was not added.');
  const till = { type: 'allow', macList: [{ mac: 'AA:BB:CC:DD:EE:01', name: 'Till' }] };
  sharedAt(sim.world, 'hotel').ssidMacFilter = { list: [{ wlanId: crew.wlanId, ...till }] };
  return { network, crew };
};

const openDeletion = async (sim: Sim) => {
  const { network, crew } = await openListed(sim);
  return () => deleteSsid(network, true, crew);
};

const openGuests = async (sim: Sim) => {
  const { network, crew: ssid } = await openListed(sim);
  const guests = (await readWifi(network, true)).find(({ ssidName }) => /Guest/.test(ssidName));
  if (guests) await deleteSsid(network, true, guests);
  const before = formOf(ssid);
  const draft: SsidDraft = { ssid, before, earlierTries: [] };
  return () => saveSsid(network, true, draft, { ...before, isGuest: true, vlanId: '45' });
};

/** Opens the form of a Wi-Fi, and gives it another VLAN. */
const openMove = async (network: NetworkRecord, name: RegExp) => {
  const ssid = (await readWifi(network, true)).find(({ ssidName }) => name.test(ssidName));
  if (!ssid) throw new Error(`There is no Wi-Fi ${name}.`);
  const before = formOf(ssid, hasGuestNumber(ssid));
  const draft: SsidDraft = { ssid, before, earlierTries: [] };
  return { before, move: () => saveSsid(network, true, draft, { ...before, vlanId: '45' }) };
};

const birchRoad = { edition: 'homeIntl', account: 'owner@example.com' } as const;

/** Opens the first Wi-Fi of a home, which has one name for both bands. */
const openHomeWifi = async (sim: Sim) => {
  const home = await openNetwork(sim, 'birchroad00007');
  const read = async () => {
    const [main] = formatHomeWifiConfig(await readWifi(home, true));
    if (!main) throw new Error('The home has no Wi-Fi.');
    return homeFormOf(main);
  };
  const before = await read();
  const split = { ...before, isDualfrequency: false, g5SsidName: on5G(before.g2SsidName) };
  const save = (shownForm: HomeWifiForm, form: HomeWifiForm, tried?: HomeWifiForm[]) =>
    saveHomeWifi(home, true, 'master', shownForm, form, tried);
  return { before, split, read, save };
};

const colleagueHidesGuests = (world: World) => {
  for (const ssid of sharedAt(world, 'hotel').wireless.ssidList) {
    if (/Guest/.test(ssid.ssidName)) ssid.ishidden = 'true';
  }
};

testEveryCut({
  'a Wi-Fi gets another name and password': {
    open: (sim) => editWifi(sim, true, rename),
    colleague: colleagueHidesGuests,
  },
  'the Wi-Fi that the phone is on is renamed on site': { open: (sim) => editWifi(sim, false, rename) },
  'a Wi-Fi is added': {
    open: (sim) => editWifi(sim, true, add),
  },
  'a Wi-Fi is added in the place of one that had a poster and a login page': {
    site: 'kuma',
    open: async (sim) => {
      const network = await openLibrary(sim);
      const draft: SsidDraft = { earlierTries: [] };
      return () => saveSsid(network, true, draft, { ...newForm(), ssidName: 'Crew', password: 'Crew-2026' });
    },
  },
  'a Wi-Fi is added on site': { open: (sim) => editWifi(sim, false, add) },
  'a Wi-Fi is deleted with its list of clients': { open: openDeletion, colleague: colleagueHidesGuests },
  'a Wi-Fi with a list of clients becomes the guest Wi-Fi': { open: openGuests },
  'guests without access to other networks get another VLAN': {
    open: async (sim) => {
      const { before, move } = await openMove(await openNetwork(sim, HOTEL), /Guest/);
      const site = sim.world.networks.find(({ lnid }) => lnid === HOTEL);
      Object.assign(site?.documents ?? {}, { vlanAcl: { rejectLanVlanIds: [Number(before.vlanId)] } });
      return move;
    },
  },
  'a Wi-Fi with a speed limit gets another VLAN': {
    open: async (sim) => {
      await openWifi(sim);
      return (await openMove(await openNetwork(sim, OFFICE), /Kitchen/)).move;
    },
  },
  'clients with a weak signal are disconnected on both bands': {
    open: async (sim) => {
      const network = await openNetwork(sim, HOTEL);
      return () => saveThresholds(network, { 1: -80, 2: -70 });
    },
  },
  "a home's Wi-Fi gets another password": {
    ...birchRoad,
    open: async (sim) => {
      const { before, save } = await openHomeWifi(sim);
      const form = { ...before, ssid: { ...before.ssid, password: 'Birch-2027' } };
      return () => save(before, form);
    },
  },
  "a home's Wi-Fi gets a name for each band": {
    ...birchRoad,
    open: async (sim) => {
      const { before, split, save } = await openHomeWifi(sim);
      const tried: HomeWifiForm[] = [];
      return () => save(before, split, tried);
    },
  },
  "the two names of a home's Wi-Fi become one": {
    ...birchRoad,
    open: async (sim) => {
      const { before, split, read, save } = await openHomeWifi(sim);
      await save(before, split);
      const shownForm = await read();
      const tried: HomeWifiForm[] = [];
      return () => save(shownForm, { ...shownForm, isDualfrequency: true, g5SsidName: '' }, tried);
    },
  },
  'the cloud keeps one more Wi-Fi, and a page for its guests': {
    open: async (sim) => {
      const network = { ...(await openNetwork(sim, OFFICE)), tenantName: 'Brightline Networks' };
      const home = await findTemplate(network);
      const tries = { earlierTries: [] };
      const wantedSsid = cloudChangesOf({ ...cloudFormOf(), ssidName: 'Crew', password: 'Crew-2026' });
      return async () => {
        const wlanId = await addSsid(network, home, { ...wantedSsid, ssidName: 'Crew' }, tries);
        await saveGuestPage(network, Number(wlanId), 'Crew', true);
      };
    },
  },
});
