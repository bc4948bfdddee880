import { eventRecords } from '#/core/telemetry/eventRecords';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { VpnAccount, VpnAccounts } from '#/model/vpn/remoteAccess';
import type { ChangeUsers } from './routes';
import { trackVpn } from './trackVpn';
import type { UserChanges } from './VpnAccountList';
import { changePassword, demandFreeName, removeUser, sendUsers, withoutUser } from './vpnUsers';

/**
 * Returns three functions for a list of VPN users, which add, change and delete a user at the router and then in the
 * list on the screen, with `showUsers`.
 */
export const usersAtRouter = (
  network: NetworkRecord,
  accountMap: VpnAccounts,
  showUsers: ChangeUsers,
): UserChanges => ({
  addAccCallBack: async (account, password) => {
    demandFreeName(accountMap, account);
    trackVpn(network, eventRecords.evVpnAddUser);
    const user: VpnAccount = { account, password };
    await sendUsers(network, [user]);
    showUsers((current) => ({ ...current, [account]: user }));
  },
  editCallBack: async (account, password) => {
    trackVpn(network, eventRecords.evVpnEditUser);
    const user: VpnAccount = { account, password };
    await changePassword(network, user);
    showUsers((current) => ({ ...current, [account]: user }));
  },
  deleteCallBack: async (account) => {
    trackVpn(network, eventRecords.evVpnDelUser);
    await removeUser(network, account);
    showUsers((current) => withoutUser(current, account));
  },
});
