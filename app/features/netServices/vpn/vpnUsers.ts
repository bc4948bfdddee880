import { I18n } from '#/core/text/I18n';
import { changeAtCloud } from '#/model/cloud/atCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { readVpnAccounts, type VpnAccount, type VpnAccounts, vpnRouterOf } from '#/model/vpn/remoteAccess';
import { addVpnUser, deleteVpnUser, updateVpnUser } from '#/services/cloud/vpn';

export const hasUser = (accounts: VpnAccounts, name: string) => Object.hasOwn(accounts, name);

const nameTaken = (name: string) => new Error(I18n.t('vpnConfig.existAccountErr', { account: name }));

/** Throws if there is a user of this name. */
export const demandFreeName = (accounts: VpnAccounts, name: string) => {
  if (hasUser(accounts, name)) throw nameTaken(name);
};

export const withoutUser = (accounts: VpnAccounts, name: string): VpnAccounts =>
  Object.fromEntries(Object.entries(accounts).filter(([account]) => account !== name));

/** The users who are new or have a new password. */
export const changedUsers = (known: VpnAccounts, accounts: VpnAccounts): VpnAccount[] =>
  Object.values(accounts).filter((user) => user.password && !isThere(known, user));

const isThere = (accounts: VpnAccounts, { account, password }: VpnAccount) =>
  hasUser(accounts, account) && accounts[account]?.password === password;

/**
 * Sends users who are new or have a new password. Throws if a colleague has added another user of the same name meanwhile, who
 * would lose his password: he is neither in `known`, the users that were shown, nor in `sent`, those that the form has sent.
 */
export const sendUsers = async (
  network: NetworkRecord,
  users: VpnAccount[],
  known: VpnAccounts = {},
  sent = new Set<string>(),
) => {
  const current = await readVpnAccounts(network);
  const left = users.filter((user) => !isThere(current, user));
  const taken = left.find(({ account }) => hasUser(current, account) && !hasUser(known, account) && !sent.has(account));
  if (taken) throw nameTaken(taken.account);
  if (!left.length) return;
  for (const { account } of left) sent.add(account);
  const rows = left.map(({ account, password }) => ({ userName: account, password }));
  await changeAtCloud(
    network,
    () => addVpnUser(network, vpnRouterOf(network).serialNumber, rows),
    async () => {
      const after = await readVpnAccounts(network);
      // The cloud may not return the passwords. For a new user, the name is enough.
      const isNew = ({ account }: VpnAccount) => !hasUser(current, account) && hasUser(after, account);
      return left.every((user) => isNew(user) || isThere(after, user));
    },
  );
};

export const changePassword = (network: NetworkRecord, user: VpnAccount) =>
  changeAtCloud(
    network,
    () => updateVpnUser(network, vpnRouterOf(network).serialNumber, user.account, user.password),
    async () => isThere(await readVpnAccounts(network), user),
  );

export const removeUser = (network: NetworkRecord, name: string) =>
  changeAtCloud(
    network,
    () => deleteVpnUser(network, vpnRouterOf(network).serialNumber, name),
    async () => !hasUser(await readVpnAccounts(network), name),
  );
