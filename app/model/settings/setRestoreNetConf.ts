import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { webcliSendCommand } from '#/services/cloud/commandRelay';
import { kestroRestoreNetConf } from '#/services/device/restart';

/** The main device passes it on to all others. */
const RESET_ALL = `dev_sta set -m devReset '{"sn":[], "reboot":"true"}'`;

/**
 * Puts the devices back into their factory state: through the cloud always the whole network, on site those given. Only
 * the way on site fails; the cloud's answer says itself whether it took the command.
 */
export const setRestoreNetConf = async (network: NetworkRecord, sn: string[], reboot: string, remote = true) => {
  if (!remote) {
    await kestroRestoreNetConf(network, sn, reboot);
    return undefined;
  }
  const { mainDeviceSn } = network;
  if (!mainDeviceSn) return { success: false as const, msg: I18n.t('domain.cannotGetMainDev') };
  return webcliSendCommand([mainDeviceSn], [RESET_ALL], 15000);
};
