import { changePassword } from '#/features/devDetail/cloud/gateway/passwords';
import { atMainDevice } from '#/model/onSite/mainDeviceSession';
import { setNetworkPassword } from '#/model/settings/setNetworkPassword';
import { testEveryCut } from './everyCut';
import { deviceOf, HOTEL, openNetwork } from './places';

testEveryCut({
  'all devices take a new password': {
    open: async (sim) => {
      const network = { ...(await openNetwork(sim, HOTEL)), kestroPassword: 'Network-2026' };
      return () => setNetworkPassword(network, 'Network-2026', 'Seaside-2027');
    },
  },
  'the gateway takes a new password': {
    open: async (sim) => {
      const network = { ...(await openNetwork(sim, HOTEL)), kestroPassword: 'Network-2026' };
      return () => changePassword(network, deviceOf(sim, HOTEL, 'VUX').serialNumber, 'Seaside-2027');
    },
  },
  'all devices take a new password on site': {
    open: async (sim) => {
      const network = await openNetwork(sim, HOTEL, false);
      return () => atMainDevice(network, () => setNetworkPassword(network, 'Network-2026', 'Seaside-2027', false));
    },
    // Whether the first try has arrived shows only when the phone signs in with the new password.
    harmless: /failedLogins is 1 /,
  },
});
