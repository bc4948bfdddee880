import { eventRecords } from '#/core/telemetry/eventRecords';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { VpnAccount, VpnAccounts } from '#/model/vpn/remoteAccess';
import type { ChangeUsers } from './routes';
import { trackVpn } from './trackVpn';
import type { UserChanges } from './VpnAccountList';
import { changePassword, demandFreeName, removeUser, sendUsers, withoutUser } from './vpnUsers';

/**
 * Returns the functions of a `VpnAccountList` that changes the router at once. `show` then changes the list. `sent`: new users
 * that the screen has sent without an answer.
 */
export const usersAtRouter = (
  network: NetworkRecord,
  accountMap: VpnAccounts,
  show: ChangeUsers,
  sent: Set<string>,
): UserChanges => ({
  addAccCallBack: async (account, password) => {
    demandFreeName(accountMap, account);
    trackVpn(network, eventRecords.evVpnAddUser);
    const user: VpnAccount = { account, password };
    await sendUsers(network, [user], {}, sent);
    sent.delete(account);
    show((current) => ({ ...current, [account]: user }));
  },
  editCallBack: async (account, password) => {
    trackVpn(network, eventRecords.evVpnEditUser);
    const user: VpnAccount = { account, password };
    await changePassword(network, user);
    show((current) => ({ ...current, [account]: user }));
  },
  deleteCallBack: async (account) => {
    trackVpn(network, eventRecords.evVpnDelUser);
    await removeUser(network, account);
    show((current) => withoutUser(current, account));
  },
});
