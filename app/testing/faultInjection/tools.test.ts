import { saveIptv } from '#/features/netDetail/pages/iptv';
import { switchAlarms } from '#/features/netSettings/alarms/switchAlarms';
import { getAllNotices } from '#/features/notices/registry/networkNotices';
import '#/features/notices/sources/nimboWarn';
import { beginUpgrade, callOff } from '#/features/upgrade/cloud/beginUpgrade';
import { getNewestJobId, updateAllIn } from '#/features/upgrade/cloud/cloudUpgradeApi';
import { networkOf } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { testEveryCut } from './everyCut';
import { deviceOf, HOTEL, openNetwork } from './places';

/** Plans an upgrade for five o'clock tomorrow. */
const planUpgrade = (network: NetworkRecord, snList: string[]) =>
  beginUpgrade(network, () => updateAllIn(network.nimboGroupId, true, 5, true, snList), true);

/** The cloud lists a planned upgrade only after a while. */
const harmless = /cannot be seen/;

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
  'an alarm is deleted, and there will be no more of its kind': {
    open: async (sim) => {
      const notices = await getAllNotices(true, networkOf(sim, HOTEL), 'remote');
      const alarm = notices.find(({ delFunc }) => delFunc);
      if (!alarm) throw new Error('There is no alarm.');
      return async () => alarm.delFunc?.(alarm.data, { enable: false });
    },
  },
  'an upgrade is planned': {
    open: async (sim) => {
      const network = await openNetwork(sim, HOTEL);
      const { serialNumber } = deviceOf(sim, HOTEL, 'KIV');
      return () => planUpgrade(network, [serialNumber]);
    },
    harmless,
  },
  'a planned upgrade is called off': {
    open: async (sim) => {
      const network = await openNetwork(sim, HOTEL);
      await planUpgrade(network, [deviceOf(sim, HOTEL, 'KIV').serialNumber]);
      const id = `${await getNewestJobId(network)}`;
      return () => callOff(network, id);
    },
    harmless,
  },
});
