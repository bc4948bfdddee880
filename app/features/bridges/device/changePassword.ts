import { accepted, Unanswered } from '#/core/accepted';
import { Canceled } from '#/core/Canceled';
import { surely } from '#/core/surely';
import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import { keepSelfLogin } from '#/services/cloud/webTunnels';
import { nbSetWebPassword } from '#/services/device/bridges/bridgePassword';
import type { BridgePlace } from '../access/BridgeAccess';
import { loginAnew, passwordToKeep } from '../access/newPassword';
import type { useBridge } from '../access/useBridge';

/** The bridges of a network, as its page shows them. */
export type NamedBridge = { sn: string; name: string };

/**
 * Gives all bridges of a network another password. The bridge that is reached ends its sessions with the old one, and may
 * do so before it has answered: whether it opens with the new one tells. Each of the others has to confirm it; this fails
 * with the names of those that don't, for which the phone keeps the old one, too.
 */
export const changePassword = async (
  ask: ReturnType<typeof useBridge>,
  place: BridgePlace,
  newPassword: string,
  bridges: NamedBridge[],
): Promise<void> => {
  const { network, fromNimbo } = place;
  const { lnid, lgid, triedPassword } = network;
  const write = (sn?: string) =>
    accepted(ask((weburl, sid) => nbSetWebPassword(weburl, sid, true, { lnid, lgid, newPassword }, sn)));

  // Whoever has to sign in from here on may need either.
  if (network.kestroPassword !== newPassword) await keepOnRecord(network, { triedPassword: newPassword }, true);
  try {
    await write();
  } catch (error) {
    if (!(error instanceof Unanswered)) {
      await keepOnRecord(network, { triedPassword }, true);
      throw error;
    }
  }
  const access = await surely(() => accepted(loginAnew(place, newPassword)));
  if (fromNimbo && access?.sn) keepSelfLogin(network, access.sn, access.kestroSid, newPassword);
  await keepOnRecord(network, passwordToKeep(network, newPassword), true);

  const missed: string[] = [];
  for (const { sn, name } of bridges.filter((one) => one.sn !== access?.sn)) {
    await write(sn).catch((error) => {
      if (error instanceof Canceled) throw error;
      missed.push(name);
    });
  }
  if (missed.length) throw new Error(I18n.t('netBridgeMng.passwordMissed', { names: listed(missed) }));
};
