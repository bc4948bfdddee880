import { tell } from '#/components/overlay/tell';
import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { askDevicePassword } from '#/model/onSite/askDevicePassword';
import { routerAt } from '#/model/onSite/deviceAccess';
import { openWithPassword, passwordsOf } from '#/model/onSite/knownPasswords';
import { demandOwnRouter } from '#/model/onSite/ownNetwork';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { kovSetWebPassword } from '#/services/device/kov/access';

/**
 * A session at a command-line router, kept on its record as `kestroSid`. Asks for the password as long as the router
 * refuses it; false when the user calls that off. A router with another password than its network gets the network's.
 * Fails with a text for the user when the router does not answer.
 */
export const loginRouter = async (network: NetworkRecord, router: DeviceRecord): Promise<boolean> => {
  const { kestroPassword: own = '' } = network;
  const { localIp = '' } = router;
  const { open } = routerAt(localIp);
  const ask = (isRefused: boolean) =>
    askDevicePassword(I18n.t(isRefused ? 'createNet.devicePwdRefused' : 'createNet.needCorrectDevicePwd'));
  const login = await openWithPassword(network, open, ask);
  if (!login) return false;
  let { opened: sid } = login;
  await demandOwnRouter(network, localIp, sid);
  const isForeign = own && !passwordsOf(network).includes(login.password);
  if (isForeign && (await kovSetWebPassword(localIp, sid, own)).code === 0) {
    tell('common.notice', I18n.t('createNet.modifyPwd'));
    sid = await open(own);
  }
  router.kestroSid = sid;
  return true;
};
