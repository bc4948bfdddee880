import { judgeNewVersion } from '#/core/helpers/version';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { callInTenant } from '#/services/cloud/tenants';
import { createMasterDeviceWebTunnel, getNetworkMasters } from '#/services/cloud/webTunnels';

const isNewEnough = (version = '') =>
  (version.includes('VU') && judgeNewVersion(version, 12)) || (version.includes('AP') && judgeNewVersion(version, 11));

type MainDeviceTunnel =
  | { tunnel: object }
  /** Its firmware can't optimise channels. */
  | { tooOld: true }
  | { reason: string; isSeveral?: boolean };

/** Opens a tunnel to the one main device of a network, for the optimisation of its channels. */
export const openMainDevice = async (network: NetworkRecord): Promise<MainDeviceTunnel> => {
  const answer = await callInTenant(network, () => getNetworkMasters(network));
  if (!answer.success) return { reason: answer.msg };
  const { onlineDeviceList: masters = [] } = answer;
  const [master] = masters;
  if (!master) return { reason: I18n.t('netInfo.notFoundMainDev') };
  if (masters.length > 1) return { reason: I18n.t('netInfo.multiplePhysicalNet'), isSeveral: true };
  if (!isNewEnough(master.softwareVersion)) return { tooOld: true };
  // The cloud does the rest, so the device needn't accept the stored password.
  const { code, msg, deviceTunnelInfo } = await createMasterDeviceWebTunnel(network, master.serialNumber, true);
  if (code || !deviceTunnelInfo) return { reason: msg || I18n.t('netInfo.createChannelFail') };
  return { tunnel: deviceTunnelInfo };
};
