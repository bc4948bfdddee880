import { I18n } from '#/core/text/I18n';
import { changeAtCloud } from '#/model/cloud/atCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { readVpnAccounts, type VpnAccount, type VpnAccounts, vpnRouterOf } from '#/model/vpn/remoteAccess';
import { addVpnUser, deleteVpnUser, updateVpnUser } from '#/services/cloud/vpn';

export const hasUser = (accounts: VpnAccounts, name: string) => Object.hasOwn(accounts, name);

/** Throws if there is a user of this name. */
export const demandFreeName = (accounts: VpnAccounts, name: string) => {
  if (hasUser(accounts, name)) throw new Error(I18n.t('vpnConfig.existAccountErr', { account: name }));
};

export const withoutUser = (accounts: VpnAccounts, name: string): VpnAccounts =>
  Object.fromEntries(Object.entries(accounts).filter(([account]) => account !== name));

/** Returns the users who are new or have a new password. */
export const changedUsers = (savedUsers: VpnAccounts, accounts: VpnAccounts): VpnAccount[] =>
  Object.values(accounts).filter((user) => user.password && !isSaved(savedUsers, user));

/** Returns whether the user is there with this password. */
export const isSaved = (accounts: VpnAccounts, { account, password }: VpnAccount) =>
  hasUser(accounts, account) && accounts[account]?.password === password;

/** Sends VPN users to the router, except those that it has already with the same password. */
export const sendUsers = async (network: NetworkRecord, users: VpnAccount[]) => {
  const current = await readVpnAccounts(network);
  const unsavedUsers = users.filter((user) => !isSaved(current, user));
  if (!unsavedUsers.length) return;
  const rows = unsavedUsers.map(({ account, password }) => ({ userName: account, password }));
  await changeAtCloud(
    network,
    () => addVpnUser(network, vpnRouterOf(network).serialNumber, rows),
    async () => {
      const after = await readVpnAccounts(network);
      // The cloud may not return the passwords. For a new user, the name is enough.
      const isNew = ({ account }: VpnAccount) => !hasUser(current, account) && hasUser(after, account);
      return unsavedUsers.every((user) => isNew(user) || isSaved(after, user));
    },
  );
};

export const changePassword = (network: NetworkRecord, user: VpnAccount) =>
  changeAtCloud(
    network,
    () => updateVpnUser(network, vpnRouterOf(network).serialNumber, user.account, user.password),
    async () => isSaved(await readVpnAccounts(network), user),
  );

export const removeUser = (network: NetworkRecord, name: string) =>
  changeAtCloud(
    network,
    () => deleteVpnUser(network, vpnRouterOf(network).serialNumber, name),
    async () => !hasUser(await readVpnAccounts(network), name),
  );
