import { changePurpose } from '#/features/netDetail/networkPage/changePurpose';
import { sceneGuests } from '#/features/sceneApps/access/guests/sceneGuests';
import { endTelevision } from '#/features/sceneApps/access/iptv/endTelevision';
import { readPlan } from '#/features/smartScene/area/readPlan';
import { removeWifi, saveWifi } from '#/features/smartScene/area/saveWifi';
import { removeWired, saveWired } from '#/features/smartScene/editors/saveWired';
import { savePool } from '#/features/smartScene/topology/changeBusiness';
import { inGroup } from '#/model/settings/inGroup';
import { configSmartSceneVlanInfo } from '#/services/cloud/smartSceneNetworks';
import { testEveryCut } from './everyCut';
import { deviceOf, OFFICE, sharedAt } from './places';
import {
  colleagueAddsWifi,
  openLibrary,
  openNewWifi,
  openScene,
  openTv,
  openWifi,
  openWired,
  wifiRules,
} from './sceneForms';

testEveryCut({
  'the kitchen gets a slowed Wi-Fi of its own': {
    open: async (sim) => {
      const { form, kitchen } = await openNewWifi(sim);
      // Left by a deleted Wi-Fi.
      const till = { type: 'allow', macList: [{ mac: 'AA:BB:CC:DD:EE:01', name: 'Till' }] };
      sharedAt(sim.world, 'office').ssidMacFilter = { list: [{ wlanId: 2, ...till }] };
      const draft = {};
      return () => saveWifi(form, kitchen, wifiRules, draft);
    },
  },
  'the kitchen gets a Wi-Fi in the place of one that had a poster and a login page': {
    site: 'kuma',
    open: async (sim) => {
      const { form, kitchen } = await openNewWifi(sim, await openLibrary(sim));
      const draft = {};
      return () => saveWifi(form, kitchen, wifiRules, draft);
    },
  },
  'a Wi-Fi with a login page gets another name': {
    site: 'kuma',
    open: async (sim) => {
      const network = await openLibrary(sim);
      const [initState] = (await readPlan(network)).wirelessList;
      if (!initState) throw new Error('There is no Wi-Fi.');
      const item = { ...initState, wireCfg: { ...initState.wireCfg, ssidName: 'Reading room' } };
      const draft = {};
      return () => saveWifi({ network, isEdit: true, initState }, item, wifiRules, draft);
    },
  },
  "the kitchen's Wi-Fi passes a managed switch": {
    open: async (sim) => {
      Object.assign(deviceOf(sim, OFFICE, 'LOQ'), { productType: 'SWITCH', productClass: 'TAZ224-P' });
      const { form, kitchen } = await openNewWifi(sim);
      const draft = {};
      return () => saveWifi(form, kitchen, wifiRules, draft);
    },
  },
  "the kitchen's slowed Wi-Fi moves to another VLAN": {
    open: async (sim) => {
      const { form, kitchen } = await openWifi(sim);
      const moved = { ...kitchen, vlan: '50', ipRange: { ...kitchen.ipRange, ipaddr: '192.168.50.2', ipNum: '200' } };
      const draft = {};
      return () => saveWifi(form, moved, wifiRules, draft);
    },
    colleague: (world) => {
      for (const ssid of sharedAt(world, 'office').wireless.ssidList) {
        if (ssid.ssidName === 'Kitchen') ssid.password = 'Colleague-1';
      }
    },
  },
  "the kitchen's slowed Wi-Fi takes its addresses to another VLAN": {
    open: async (sim) => {
      const { form, kitchen } = await openWifi(sim);
      const draft = {};
      return () => saveWifi(form, { ...kitchen, vlan: '50' }, wifiRules, draft);
    },
  },
  "the kitchen's slowed Wi-Fi gets another name and other addresses": {
    open: async (sim) => {
      const { form, kitchen } = await openWifi(sim);
      const ipRange = { ...kitchen.ipRange, ipaddr: '192.168.20.30', ipNum: '80' };
      const canteen = { ...kitchen, ipRange, wireCfg: { ...kitchen.wireCfg, ssidName: 'Canteen' } };
      const draft = {};
      return () => saveWifi(form, canteen, wifiRules, draft);
    },
    colleague: colleagueAddsWifi,
  },
  "the kitchen's Wi-Fi goes, and its VLAN with it": {
    open: async (sim) => {
      const { form } = await openWifi(sim);
      const draft = {};
      return () => removeWifi(form, draft);
    },
    colleague: colleagueAddsWifi,
  },
  "the kitchen's slowed Wi-Fi gets other addresses on the map": {
    open: async (sim) => {
      const { form, kitchen } = await openWifi(sim);
      const ipRange = { ...kitchen.ipRange, ipaddr: '192.168.20.30', ipNum: '80' };
      const draft = {};
      return () => savePool(form.network, kitchen, { ipRange }, draft);
    },
  },
  "the guests' Wi-Fi ends with a VLAN of its own": {
    open: async (sim) => {
      const network = await openScene(sim);
      const card = sceneGuests();
      const { initState, networkVlanDhcpList: vlans } = await card.read(network);
      const ownVlanRecord = vlans.find(({ vlanId }) => `${vlanId}` === initState.vlan);
      if (!ownVlanRecord) throw new Error('The guests have no VLAN.');
      await inGroup(network, (groupId) => configSmartSceneVlanInfo(groupId, ownVlanRecord));
      return async () => card.end(network, await card.read(network));
    },
  },
  'the counters get another name and VLAN': {
    open: async (sim) => {
      const { form, counters, ports } = await openWired(sim);
      const desks = {
        ...counters,
        workName: 'Desks',
        vlan: '60',
        ipRange: { ...counters.ipRange, ipaddr: '192.168.60.2' },
      };
      const draft = {};
      return () => saveWired(form, desks, ports, [], draft);
    },
  },
  'the counters take their addresses and ports to another VLAN': {
    open: async (sim) => {
      const { form, counters, ports } = await openWired(sim);
      const draft = {};
      return () => saveWired(form, { ...counters, vlan: '60' }, ports, [], draft);
    },
  },
  'the counters go, and their VLAN with them': {
    open: async (sim) => {
      const { form } = await openWired(sim);
      const draft = {};
      return () => removeWired(form, draft);
    },
  },
  'the office becomes a hotel': {
    open: async (sim) => {
      const network = await openScene(sim);
      return () => changePurpose(network, 'HOTEL');
    },
    // The simulator stores some documents only when they are first read.
    harmless: / instead of nothing$/,
  },
  'television moves to another VLAN, port and access point': {
    open: async (sim) => {
      const network = await openScene(sim);
      await (await openTv(sim, network, { port: 2, point: 0 }))();
      return openTv(sim, network, { port: 1, point: 1, vlan: '300' });
    },
  },
  'television ends': {
    open: async (sim) => {
      const network = await openScene(sim);
      await (await openTv(sim, network, { port: 3, point: 0 }))();
      return () => endTelevision(network);
    },
  },
});
