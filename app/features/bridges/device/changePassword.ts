import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import { keepSelfLogin } from '#/services/cloud/webTunnels';
import { isSilent } from '#/services/device/bridges/bridgeCall';
import { nbSetWebPassword } from '#/services/device/bridges/bridgePassword';
import type { BridgePlace } from '../access/BridgeAccess';
import { loginAnew, passwordToKeep } from '../access/newPassword';
import type { useBridge } from '../access/useBridge';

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
  const { sn, kestroSid } = await loginAnew(place, newPassword);
  if (fromNimbo && sn) keepSelfLogin(network, sn, kestroSid, newPassword);
  await keepOnRecord(network, { triedPassword: undefined, ...passwordToKeep(network, newPassword) }, true);
};
