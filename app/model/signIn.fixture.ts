import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { nimboPost } from '#/services/cloud/transport';
import { kestroLogin } from '#/services/device/login';
import type { useSimulator } from '#/testing/simulator';
import type { NetworkRecord } from './store/NetworkRecord';

const PASSWORD = 'Network-2026';

/** Logs somebody of the simulated world in to the cloud. */
export const signIn = async (account = 'installer@example.com') => {
  const login = await nimboPost('/login/password', { account, password: PASSWORD });
  store.dispatch(appActions.setNimboAuth(login));
};

/** The record of a simulated network, as far as it takes to ask the cloud about it. */
export const networkOf = ({ world }: ReturnType<typeof useSimulator>, lnid: string): NetworkRecord => {
  const found = world.networks.find((network) => network.lnid === lnid);
  return { lnid, networkName: found?.name, nimboGroupId: found?.groupId, tenantId: found?.tenantId };
};

/** The same with a session on the network's main device, whose Wi-Fi the phone must have joined. */
export const onSite = async (sim: ReturnType<typeof useSimulator>, lnid: string): Promise<NetworkRecord> => {
  const kestroUserToken = await kestroLogin('admin', PASSWORD, 0, { stop: false });
  const mainSsid = sim.world.newPhone.ssid;
  return { ...networkOf(sim, lnid), mainSsid, kestroPassword: PASSWORD, kestroUserToken };
};
