import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { nimboPost } from '#/services/cloud/transport';
import type { useSimulator } from '#/testing/simulator';
import type { NetworkRecord } from './store/NetworkRecord';

/** Logs somebody of the simulated world in to the cloud. */
export const signIn = async (account = 'installer@example.com') => {
  const login = await nimboPost('/login/password', { account, password: 'Network-2026' });
  store.dispatch(appActions.setNimboAuth(login));
};

/** The record of a simulated network, as far as it takes to ask the cloud about it. */
export const networkOf = ({ world }: ReturnType<typeof useSimulator>, lnid: string): NetworkRecord => {
  const found = world.networks.find((network) => network.lnid === lnid);
  return { lnid, networkName: found?.name, nimboGroupId: found?.groupId, tenantId: found?.tenantId };
};
