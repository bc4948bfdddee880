import { tell } from '#/components/overlay/tell';
import { getDeviceName } from '#/core/helpers/deviceInfo';
import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { askDevicePassword } from '#/model/onSite/askDevicePassword';
import { routerAt } from '#/model/onSite/deviceAccess';
import {
  isPasswordPresent,
  openUnasked,
  openWithPassword,
  passwordsOf,
  rememberPassword,
} from '#/model/onSite/knownPasswords';
import { demandOwnRouter } from '#/model/onSite/ownNetwork';
import { demandWifi } from '#/model/onSite/whyNotOnWifi';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { kovSetWebPassword } from '#/services/device/kov/access';

type Login = { session: string; password: string };

/** Gives a router the network's password if it has another one. Returns the login that is valid then. */
const alignPassword = async (network: NetworkRecord, localIp: string, login: Login): Promise<Login> => {
  const { kestroPassword: networkPassword } = network;
  if (!networkPassword || passwordsOf(network).includes(login.password) || !(await isPasswordPresent(network)))
    return login;
  if ((await kovSetWebPassword(localIp, login.session, networkPassword)).code !== 0) return login;
  tell('common.notice', I18n.t('createNet.modifyPwd'));
  return { session: await routerAt(localIp).open(networkPassword), password: networkPassword };
};

/**
 * Signs in to a router that is configured by command lines, on site, and stores the session on its record as
 * `kestroSid`. If no current password of the network fits and `mayAsk` is set, tries former ones, then asks the user.
 * The router then gets the network's password in place of its own. Returns whether the login succeeded. Throws if the
 * router doesn't answer, or belongs to another network.
 */
export const loginRouter = async (network: NetworkRecord, router: DeviceRecord, mayAsk = true): Promise<boolean> => {
  await demandWifi(network);
  const { localIp = '' } = router;
  const { open } = routerAt(localIp);
  const ask = (isRefused: boolean) =>
    askDevicePassword(
      isRefused
        ? I18n.t('createNet.devicePwdRefused')
        : I18n.t('NetInfoDetail.passwordOf', { device: getDeviceName(router), sn: router.serialNumber }),
    );
  // The session, if a known password fits.
  const knownSid = await openUnasked(network, localIp, open);
  const [formerPassword, olderPassword] = network.formerPasswords ?? [];
  // In the fields from which `openWithPassword` takes a network's passwords.
  const formerPasswords = { kestroPassword: formerPassword, triedPassword: olderPassword };
  const login = knownSid || !mayAsk ? undefined : await openWithPassword(formerPasswords, open, ask);
  const sid = knownSid ?? login?.session;
  if (!sid) return false;
  await demandOwnRouter(network, localIp, sid);
  router.kestroSid = sid;
  if (login) {
    const { session, password } = await alignPassword(network, localIp, login);
    rememberPassword(network, localIp, password);
    router.kestroSid = session;
  }
  return true;
};
