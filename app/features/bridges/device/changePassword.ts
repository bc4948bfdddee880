import { I18n } from '#/core/text/I18n';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import { keepSelfLogin } from '#/services/cloud/webTunnels';
import { isSilent } from '#/services/device/bridges/bridgeCall';
import { nbKestroLogin } from '#/services/device/bridges/bridgeLogin';
import { nbSetWebPassword } from '#/services/device/bridges/bridgePassword';
import type { BridgePlace } from '../access/BridgeAccess';
import { accessOf, keepAccess } from '../access/bridgeSession';
import type { useBridge } from '../access/useBridge';
import { passwordToKeep } from '../network/bridgeProject';

const TRIES = 5;

/**
 * Gives all bridges of a network another password. The bridge that is reached ends its sessions with the old one, and may
 * do so before it has answered: whether it opens with the new one tells.
 */
export const changePassword = async (
  ask: ReturnType<typeof useBridge>,
  place: BridgePlace,
  newPassword: string,
): Promise<void> => {
  const { network, fromNimbo } = place;
  const { lnid, lgid } = network;
  // Whoever has to sign in from here on may need either.
  await keepOnRecord(network, { triedPassword: newPassword }, true);
  try {
    await ask((weburl, sid) => nbSetWebPassword(weburl, sid, true, { lnid, lgid, newPassword }));
  } catch (error) {
    if (!isSilent(error)) throw error;
  }
  const access = accessOf(place);
  const kestroSid = await nbKestroLogin(access.weburl, '', newPassword, TRIES, { stop: false });
  if (!kestroSid) throw new Error(I18n.t('netBridgeMng.passwordNotTaken'));
  keepAccess(place, { ...access, kestroSid, kestroPsd: newPassword });
  if (fromNimbo && access.sn) keepSelfLogin(network, access.sn, kestroSid, newPassword);
  await keepOnRecord(network, { triedPassword: undefined, ...passwordToKeep(network, newPassword) }, true);
};
