import { sceneGuests } from '#/features/sceneApps/access/guests/sceneGuests';
import { removeWifi, saveWifi } from '#/features/smartScene/area/saveWifi';
import { inGroup } from '#/model/settings/inGroup';
import { configSmartSceneVlanInfo } from '#/services/cloud/smartSceneNetworks';
import { testEveryCut } from './everyCut';
import { deviceOf, OFFICE, sharedAt } from './places';
import { colleagueAddsWifi, openLibrary, openNewWifi, openScene, openWifi, wifiRules } from './sceneForms';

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
  "the kitchen's Wi-Fi passes a managed switch": {
    open: async (sim) => {
      Object.assign(deviceOf(sim, OFFICE, 'LOQ'), { productType: 'SWITCH', productClass: 'TAZ224-P' });
      const { form, kitchen } = await openNewWifi(sim);
      const draft = {};
      return () => saveWifi(form, kitchen, wifiRules, draft);
    },
  },
  "the kitchen's Wi-Fi goes, and its VLAN with it": {
    open: async (sim) => {
      const { form } = await openWifi(sim);
      const draft = {};
      return () => removeWifi(form, draft);
    },
    colleague: colleagueAddsWifi,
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
});
