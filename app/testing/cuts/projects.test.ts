import { saveTimedRestart } from '#/features/netDetail/pages/timedRestart';
import { setNetworkName } from '#/model/settings/setNetworkName';
import { networkStore } from '#/model/store/networkStore';
import type { Sim } from './Change';
import { testEveryCut } from './everyCut';
import { HOTEL, openNetwork } from './places';

const restartAtNight = async (sim: Sim, fromNimbo: boolean) => {
  const network = await openNetwork(sim, HOTEL, fromNimbo);
  return () => saveTimedRestart({ network, fromNimbo }, { isOn: true });
};

testEveryCut({
  'a project gets another name': {
    open: async (sim) => {
      const network = await networkStore.createNetwork(await openNetwork(sim, HOTEL));
      return () => setNetworkName(network, 'Seaview');
    },
  },
  'the devices restart at night': { open: (sim) => restartAtNight(sim, true) },
  'the devices restart at night, on site': { open: (sim) => restartAtNight(sim, false) },
});
