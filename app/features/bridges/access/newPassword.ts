import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { nbKestroLogin } from '#/services/device/bridges/bridgeLogin';
import type { BridgePlace } from './BridgeAccess';
import { accessOf, keepAccess } from './bridgeSession';

const TRIES = 5;

/** Signs in with the password that the bridges were given: the one that is reached ends its sessions with the old one. */
export const loginAnew = async (place: BridgePlace, password: string) => {
  const access = accessOf(place);
  const kestroSid = await nbKestroLogin(access.weburl, '', password, TRIES, { stop: false });
  if (!kestroSid) throw new Error(I18n.t('netBridgeMng.passwordNotTaken'));
  return keepAccess(place, { ...access, kestroSid, kestroPsd: password });
};

/**
 * What the phone keeps of a password that a bridge takes. The one before stays, since another bridge may still have it. Where
 * there are more devices than bridges, those have their own.
 */
export const passwordToKeep = (
  { isBridgeProject, kestroPassword, triedPassword }: NetworkRecord,
  password?: string,
): Partial<NetworkRecord> => {
  if (!isBridgeProject) return { triedPassword: password };
  return { kestroPassword: password, triedPassword: password === kestroPassword ? triedPassword : kestroPassword };
};
