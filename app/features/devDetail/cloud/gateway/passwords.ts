import { refuse } from '#/components/overlay/refuse';
import { Refused } from '#/core/changes/ensureSuccess';
import { retryUntilAnswered } from '#/core/changes/writeAndVerify';
import { Urls } from '#/core/constants/Urls';
import { checkVUPass } from '#/core/helpers/validate';
import { I18n } from '#/core/text/I18n';
import { atCloud } from '#/model/cloud/atCloud';
import { askDevicePassword } from '#/model/onSite/askDevicePassword';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { cloudCall } from '#/services/cloud/cloudCall';
import { callInTenant } from '#/services/cloud/tenants';

const { nimboPath } = Urls;

const common = { timeout: 8000, quiet: true };

const setManagementPassword = cloudCall((sn: string, password: string) => ({
  method: 'POST',
  route: nimboPath.editVuMgntPassword,
  data: { sn, hostname: '', password },
  ...common,
}));

/**
 * The gateway's password comes first where somebody signs in on site. `others`: what the network's other devices may still
 * have, to which it does nothing.
 */
const keepPassword = (network: NetworkRecord, password: string, others: string | undefined) => {
  const { kestroPassword } = network;
  const triedPassword = others && others !== password ? others : kestroPassword;
  return keepOnRecord(network, { kestroPassword: password, triedPassword }, true);
};

/** Gives the gateway another password. Fails with the cloud's text. */
export const changePassword = async (network: NetworkRecord, sn: string, password: string): Promise<void> => {
  await demandWriting(network);
  const { triedPassword } = network;
  // Should the answer be lost, the gateway may have it all the same.
  await keepOnRecord(network, { triedPassword: password }, true);
  try {
    // Sent once more, the same one does no harm.
    await retryUntilAnswered(() => atCloud(network, () => setManagementPassword(sn, password)));
  } catch (error) {
    if (error instanceof Refused) await keepOnRecord(network, { triedPassword }, true);
    throw error;
  }
  await keepPassword(network, password, triedPassword);
};

const verifyPassword = cloudCall((sn: string, userPassword: string) => ({
  method: 'PUT',
  route: nimboPath.editVUVerify,
  data: { sn, userPassword },
  ...common,
}));

/** Tells the cloud the password that the gateway has. */
export const tellPassword = async (network: NetworkRecord, sn: string, password: string) => {
  const reply = await callInTenant(network, () => verifyPassword(sn, password));
  if (reply.success) await keepPassword(network, password, network.triedPassword);
  return reply;
};

/** A password that a gateway may have, without blanks around it; nothing when there is none. */
export const askGatewayPassword = async (title: string): Promise<string | undefined> => {
  const password = (await askDevicePassword(title))?.trim();
  if (password === undefined || checkVUPass(password)) return password;
  refuse(I18n.t('NetInfo.VUPassTip'));
  return undefined;
};
