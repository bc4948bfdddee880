import { chooseScene } from '#/features/netDetail/networkPage/chooseScene';
import { saveTimedRestart } from '#/features/netDetail/pages/timedRestart';
import { allSceneList } from '#/model/scene/sceneTables';
import { setNetworkName } from '#/model/settings/setNetworkName';
import { networkStore } from '#/model/store/networkStore';
import { getSmartScene } from '#/services/cloud/smartScene';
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
  'a project gets a type': {
    open: async (sim) => {
      const network = await openNetwork(sim, HOTEL);
      await getSmartScene(network);
      const [scene] = allSceneList.filter(({ nimboKey }) => nimboKey === 'COMMON');
      return async () => scene && chooseScene(network, scene);
    },
  },
  'the devices restart at night': { open: (sim) => restartAtNight(sim, true) },
  'the devices restart at night, on site': { open: (sim) => restartAtNight(sim, false) },
});
