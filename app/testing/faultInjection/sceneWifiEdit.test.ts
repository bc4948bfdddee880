import { readPlan } from '#/features/smartScene/area/readPlan';
import { saveWifi } from '#/features/smartScene/area/saveWifi';
import { savePool } from '#/features/smartScene/topology/changeBusiness';
import { testEveryCut } from './everyCut';
import { sharedAt } from './places';
import { colleagueAddsWifi, openLibrary, openWifi, wifiRules } from './sceneForms';

testEveryCut({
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
  "the kitchen's slowed Wi-Fi gets other addresses on the map": {
    open: async (sim) => {
      const { form, kitchen } = await openWifi(sim);
      const ipRange = { ...kitchen.ipRange, ipaddr: '192.168.20.30', ipNum: '80' };
      const draft = {};
      return () => savePool(form.network, kitchen, { ipRange }, draft);
    },
  },
});
