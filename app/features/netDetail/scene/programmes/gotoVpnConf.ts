import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { isKumaKov } from '#/model/catalog/deviceKinds';
import { activeLinesOf, lanOf } from '#/model/vpn/remoteAccess';
import { getSmartSceneVlanInfo } from '#/services/cloud/smartScene';
import { callInTenant } from '#/services/cloud/tenants';
import { getVpnAccountMaxNum, getVpnUser } from '#/services/cloud/vpn';
import { triggerPortAndSwitch } from '#/services/device/kov/cloud';
import { kovGetInterfaceList } from '#/services/device/kov/portPanel';
import { type Job, open, refuseWith } from './launching';

/**
 * Opens the wizard that sets up remote access to the network (VPN), with the router's Internet connections, networks
 * and users. Says why if the network has no suitable router or can't be read.
 */
export const gotoVpnConf: Job = async (launch) => {
  const { network } = launch;
  const router = network.gwLayerDevices?.find((device) => isKumaKov(device.productClass, device.softwareVersion));
  if (!router) return refuseWith(I18n.t('toolBox.networkCannotUseThisFeature'));
  const { serialNumber: sn, productClass } = router;
  // The cloud's copy of its ports may be old. If it can't be renewed, it is used all the same.
  await triggerPortAndSwitch(sn, undefined, network);
  const [maxUsers, users, ports, pools] = await Promise.all([
    callInTenant(network, () => getVpnAccountMaxNum(network, sn)),
    callInTenant(network, () => getVpnUser(network, sn)),
    kovGetInterfaceList(sn, router, network, productClass),
    callInTenant(network, () => getSmartSceneVlanInfo(network.nimboGroupId, true)),
  ]);
  if (!maxUsers.success || !users.success || !pools.success) {
    return refuseWith(I18n.t('vpnConfig.loadingConfigErr'));
  }
  if (ports.code !== 0) return refuseWith(sentences(I18n.t('sceneApply.getGwPortsFail'), ports.msg));
  const accounts = (users.data ?? []).map(({ username, password }) => [username, { account: username, password }]);
  return open('VpnConfig', launch, {
    isEdit: false,
    maxAccountNum: maxUsers.data,
    wanConfig: activeLinesOf(ports.portList),
    lanConfig: (pools.data ?? []).map(lanOf),
    accountMap: Object.fromEntries(accounts),
  });
};
