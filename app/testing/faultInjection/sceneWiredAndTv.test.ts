import { endTelevision } from '#/features/sceneApps/access/iptv/endTelevision';
import { removeWired, saveWired } from '#/features/smartScene/editors/saveWired';
import { testEveryCut } from './everyCut';
import { openScene, openTv, openWired } from './sceneForms';

testEveryCut({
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
