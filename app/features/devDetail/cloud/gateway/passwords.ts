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

const requestOptions = { timeout: 8000, quiet: true };

type NewPassword = { sn: string; hostname: string; password: string };

const setManagementPassword = cloudCall((sn: string, password: string) => ({
  method: 'POST',
  route: nimboPath.editVuMgntPassword,
  data: { sn, hostname: '', password } satisfies NewPassword,
  ...requestOptions,
}));

/**
 * Stores the gateway's new password as the first to try on site. The other devices keep theirs, which is tried second:
 * `othersPassword`, or else the network's previous one.
 */
const keepPassword = (network: NetworkRecord, password: string, othersPassword: string | undefined) => {
  const { kestroPassword } = network;
  const triedPassword = othersPassword && othersPassword !== password ? othersPassword : kestroPassword;
  return keepOnRecord(network, { kestroPassword: password, triedPassword }, true);
};

/** Gives the gateway another password. Throws with the cloud's text if it refuses. */
export const changePassword = async (network: NetworkRecord, sn: string, password: string): Promise<void> => {
  await demandWriting(network);
  const { triedPassword } = network;
  // If the answer gets lost, the gateway may have the new password.
  await keepOnRecord(network, { triedPassword: password }, true);
  try {
    // Sending the same password twice does no harm.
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
  ...requestOptions,
}));

/** Tells the cloud the password that the gateway has. */
export const tellPassword = async (network: NetworkRecord, sn: string, password: string) => {
  const reply = await callInTenant(network, () => verifyPassword(sn, password));
  if (reply.success) await keepPassword(network, password, network.triedPassword);
  return reply;
};

/** Asks for a gateway's password and trims it. Returns undefined if the user gives no valid one. */
export const askGatewayPassword = async (title: string): Promise<string | undefined> => {
  const password = (await askDevicePassword(title))?.trim();
  if (password === undefined || checkVUPass(password)) return password;
  refuse(I18n.t('NetInfo.VUPassTip'));
  return undefined;
};
