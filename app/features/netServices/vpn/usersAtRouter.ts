import { eventRecords } from '#/core/telemetry/eventRecords';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { readVpnAccounts, type VpnAccount } from '#/model/vpn/remoteAccess';
import type { ChangeUsers } from './routes';
import { trackVpn } from './trackVpn';
import type { UserChanges } from './VpnAccountList';
import { changePassword, demandFreeName, isSaved, removeUser, sendUsers, withoutUser } from './vpnUsers';

/**
 * Returns three functions for a list of VPN users, which add, change and delete a user at the router and then in the
 * list on the screen, with `showUsers`.
 */
export const usersAtRouter = (network: NetworkRecord, showUsers: ChangeUsers): UserChanges => ({
  addAccCallBack: async (account, password) => {
    const user: VpnAccount = { account, password };
    const accounts = await readVpnAccounts(network);
    // A colleague may have added users. What the list has stays: the cloud may not return the passwords.
    showUsers((current) => ({ ...accounts, ...current }));
    // The same one may have arrived without an answer.
    if (!isSaved(accounts, user)) demandFreeName(accounts, account);
    trackVpn(network, eventRecords.evVpnAddUser);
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
