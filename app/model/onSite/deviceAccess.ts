import { DEVICE_ADMIN_USER } from '#/core/deviceAccount';
import { I18n } from '#/core/text/I18n';
import { changeNetworkPassword } from '#/services/device/adminPassword';
import { isRefusal } from '#/services/device/DeviceError';
import { kestroSetNetworkId } from '#/services/device/enrolment';
import { kovLogin, kovSetWebPassword } from '#/services/device/kov/access';
import { kovSetNetworkIdInfo } from '#/services/device/kov/system';
import { kestroLoginDev } from '#/services/device/login';

export class WrongPassword extends Error {}

export type Identity = {
  networkId: string;
  networkName: string;
  groupId: string;
  groupName: string;
  parentGroupId: string;
};

/** What a device is asked when it joins another network. Every failure has a text for the user. */
type DeviceAccess = {
  /** Returns a session. Throws `WrongPassword` if the device refuses the password. */
  open(password: string): Promise<string>;
  join(sid: string, identity: Identity): Promise<unknown>;
  setPassword(sid: string, password: string, identity: Identity): Promise<unknown>;
};

const demandAccepted = async (reply: Promise<{ code: number; msg?: string }>) => {
  const { code, msg } = await reply;
  if (code !== 0) throw new Error(msg || I18n.t('domain.devRefused'));
};

/** A router of the command-line family. */
export const routerAt = (ip: string): DeviceAccess => ({
  open: async (password) => {
    const { code, msg, kestroSid } = await kovLogin(ip, password);
    if (code === 3) throw new WrongPassword(I18n.t('domain.passwordError'));
    if (code !== 0 || !kestroSid) throw new Error(msg || I18n.t('domain.devUnreachable'));
    return kestroSid;
  },
  join: (sid, identity) => demandAccepted(kovSetNetworkIdInfo(ip, sid, identity)),
  setPassword: (sid, password) => demandAccepted(kovSetWebPassword(ip, sid, password)),
});

/**
 * Returns the functions that sign in to a device, move it into a network and set its password. `address`: its address
 * or URL. `tryLimit`: how often it is asked again if it gives no clear answer.
 */
export const deviceAt = (address: string, tryLimit = 0, stopFlag = { stop: false }): DeviceAccess => {
  const host = address.includes('://') ? address : `http://${address}`;
  return {
    open: async (password) => {
      const sid = await kestroLoginDev(host, DEVICE_ADMIN_USER, password, tryLimit, stopFlag).catch((error) => {
        // The message says how many tries are left.
        throw isRefusal(error) && error.kind === 'session' ? new WrongPassword(error.message) : error;
      });
      if (!sid) throw new WrongPassword(I18n.t('domain.passwordError'));
      return sid;
    },
    join: (sid, identity) => demandAccepted(kestroSetNetworkId(host, sid, identity)),
    setPassword: (sid, password, { networkId: lnid, groupId: lgid }) =>
      changeNetworkPassword({ mainDeviceUrl: host, kestroUserToken: sid, lnid, lgid }, password),
  };
};
