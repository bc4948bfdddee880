import { ensureSuccess, Refused } from '#/core/changes/ensureSuccess';
import { retryUntilAnswered } from '#/core/changes/writeAndVerify';
import { I18n } from '#/core/text/I18n';
import { renameClient } from '#/model/clients/renameClient';
import { atCloud } from '#/model/cloud/atCloud';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { setIpRemark, setStasAliasTypes } from '#/services/cloud/ipManagement';
import { withTenant } from '#/services/cloud/tenants';
import type { CellClient } from './ipCells';

export const MAX_NAME_LENGTH = 24;
export const checkAddressName = (name: string) =>
  name.length > MAX_NAME_LENGTH ? I18n.t('netInfo.terminalNameRegex') : '';

type Naming = Pick<CellClient, 'mac' | 'ip'> & { name: string };

/**
 * Stores the names of clients in the cloud. In a range of static addresses (`isStatic`), also stores each name for the
 * address itself, which may have no client.
 */
export const nameAddresses = async (network: NetworkRecord, namings: Naming[], isStatic: boolean) => {
  for (const { mac, name } of namings) if (mac) await renameClient(network, mac, name);
  if (!isStatic || !namings.length) return;
  const remarks = namings.map(({ ip = '', mac = '', name }) => ({ ip, mac, remark: name }));
  const send = () => atCloud(network, (groupId) => setIpRemark(groupId, remarks));
  // The same names can be sent twice.
  await retryUntilAnswered(send);
};

/** Sets the clients' kinds. */
export const setKinds = async (network: NetworkRecord, kinds: Parameters<typeof setStasAliasTypes>[0]) => {
  // The cloud can't check the user's rights, as the request doesn't name the network.
  await demandWriting(network);
  const send = () => withTenant(network, () => ensureSuccess(setStasAliasTypes(kinds)));
  await retryUntilAnswered(send).catch((error) => {
    throw error instanceof Refused ? new Error(I18n.t('IpManager.saveErr', { msg: error.message })) : error;
  });
};
