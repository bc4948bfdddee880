import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { nimboPost } from '#/services/cloud/transport';
import { kestroLogin } from '#/services/device/login';
import type { useSimulator } from '#/testing/simulator';
import type { NetworkRecord } from './store/NetworkRecord';

const PASSWORD = 'Network-2026';

/** Signs a user of the simulated world in to the cloud. */
export const signIn = async (account = 'installer@example.com') => {
  const login = await nimboPost('/login/password', { account, password: PASSWORD });
  store.dispatch(appActions.setNimboAuth(login));
};

/** Returns a network's record with the fields that requests to the cloud need. */
export const networkOf = ({ world }: ReturnType<typeof useSimulator>, lnid: string): NetworkRecord => {
  const foundNetwork = world.networks.find((network) => network.lnid === lnid);
  return {
    lnid,
    networkName: foundNetwork?.name,
    nimboGroupId: foundNetwork?.groupId,
    tenantId: foundNetwork?.tenantId,
  };
};

/** Like `networkOf`, with a session at the network's main device. The phone must be on its Wi-Fi. */
export const onSite = async (sim: ReturnType<typeof useSimulator>, lnid: string): Promise<NetworkRecord> => {
  const kestroUserToken = await kestroLogin('admin', PASSWORD, 0, { stop: false });
  const mainSsid = sim.world.newPhone.ssid;
  return { ...networkOf(sim, lnid), mainSsid, kestroPassword: PASSWORD, kestroUserToken };
};
