import { I18n } from '#/core/text/I18n';
import { changeAtCloud } from '#/model/cloud/atCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { readVpnAccounts, type VpnAccount, type VpnAccounts, vpnRouter } from '#/model/vpn/remoteAccess';
import { addVpnUser, deleteVpnUser, updateVpnUser } from '#/services/cloud/vpn';

export const hasUser = (accounts: VpnAccounts, name: string) => Object.hasOwn(accounts, name);

const nameTaken = (name: string) => new Error(I18n.t('vpnConfig.existAccountErr', { account: name }));

/** Nobody takes the name of another. */
export const demandFreeName = (accounts: VpnAccounts, name: string) => {
  if (hasUser(accounts, name)) throw nameTaken(name);
};

export const withoutUser = (accounts: VpnAccounts, name: string): VpnAccounts =>
  Object.fromEntries(Object.entries(accounts).filter(([account]) => account !== name));

/** Who is new or has a new password. */
export const changedUsers = (known: VpnAccounts, accounts: VpnAccounts): VpnAccount[] =>
  Object.values(accounts).filter((user) => user.password && !isThere(known, user));

const isThere = (accounts: VpnAccounts, { account, password }: VpnAccount) =>
  hasUser(accounts, account) && accounts[account]?.password === password;

/**
 * Sends users who are new or have a new password. `known` are those whom the user saw there: a colleague may have added
 * somebody else of the same name meanwhile, who keeps his password. `sent` is the form's memory of whom it has sent: they are
 * its own, also when no answer came.
 */
export const sendUsers = async (
  network: NetworkRecord,
  users: VpnAccount[],
  known: VpnAccounts = {},
  sent = new Set<string>(),
) => {
  const now = await readVpnAccounts(network);
  const left = users.filter((user) => !isThere(now, user));
  const taken = left.find(({ account }) => hasUser(now, account) && !hasUser(known, account) && !sent.has(account));
  if (taken) throw nameTaken(taken.account);
  if (!left.length) return;
  for (const { account } of left) sent.add(account);
  const rows = left.map(({ account, password }) => ({ userName: account, password }));
  await changeAtCloud(
    network,
    () => addVpnUser(network, vpnRouter(network).serialNumber, rows),
    async () => {
      const after = await readVpnAccounts(network);
      // The cloud may keep the passwords to itself; a new user is there all the same.
      const isNew = ({ account }: VpnAccount) => !hasUser(now, account) && hasUser(after, account);
      return left.every((user) => isNew(user) || isThere(after, user));
    },
  );
};

export const changePassword = (network: NetworkRecord, user: VpnAccount) =>
  changeAtCloud(
    network,
    () => updateVpnUser(network, vpnRouter(network).serialNumber, user.account, user.password),
    async () => isThere(await readVpnAccounts(network), user),
  );

export const removeUser = (network: NetworkRecord, name: string) =>
  changeAtCloud(
    network,
    () => deleteVpnUser(network, vpnRouter(network).serialNumber, name),
    async () => !hasUser(await readVpnAccounts(network), name),
  );
