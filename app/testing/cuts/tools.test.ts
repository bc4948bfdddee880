import { saveIptv } from '#/features/netDetail/pages/iptv';
import { switchAlarms } from '#/features/netSettings/alarms/switchAlarms';
import { beginUpgrade, callOff } from '#/features/upgrade/cloud/beginUpgrade';
import { dayOf, updateAllIn } from '#/features/upgrade/cloud/cloudUpgradeApi';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { testEveryCut } from './everyCut';
import { deviceOf, HOTEL, openNetwork } from './places';

/** For five o'clock tomorrow. */
const planUpgrade = (network: NetworkRecord, snList: string[]) =>
  beginUpgrade(network, { startTime: dayOf(true).hour(5).valueOf(), snList }, () =>
    updateAllIn(network.nimboGroupId, true, 5, true, snList),
  );

testEveryCut({
  'television reaches an access point on site': {
    open: async (sim) => {
      const network = await openNetwork(sim, HOTEL, false);
      const { serialNumber } = deviceOf(sim, HOTEL, 'KIV');
      return () => saveIptv(network, { isOpen: false, carriers: [] }, { isOpen: true, carriers: [serialNumber] });
    },
  },
  'alarms are stopped': {
    open: async (sim) => {
      const network = await openNetwork(sim, HOTEL);
      return () => switchAlarms(network, [1001], false);
    },
  },
  'an upgrade is planned': {
    open: async (sim) => {
      const network = await openNetwork(sim, HOTEL);
      const { serialNumber } = deviceOf(sim, HOTEL, 'KIV');
      return () => planUpgrade(network, [serialNumber]);
    },
  },
  'a planned upgrade is called off': {
    open: async (sim) => {
      const network = await openNetwork(sim, HOTEL);
      const { id = '' } = await planUpgrade(network, [deviceOf(sim, HOTEL, 'KIV').serialNumber]);
      return () => callOff(network, id);
    },
  },
});
