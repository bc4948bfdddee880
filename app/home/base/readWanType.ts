import { I18n } from '#/core/text/I18n';
import { askByRelay } from '#/model/cloud/relay';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

const COMMAND = 'dev_config get -m network ';
const TIMEOUT_MS = 15000;

const names: Record<string, string | undefined> = { PPPOE: 'baseScene.pppoeName', DHCP: 'baseScene.dhcpName' };

/** Returns the text's key for the router's type of Internet access. */
export const readWanType = async (network: NetworkRecord): Promise<{ name: string }> => {
  const sn = network.gwLayerDevices?.[0]?.serialNumber ?? network.mainDeviceSn ?? '';
  const [answer] = await askByRelay(network, sn, [COMMAND], TIMEOUT_MS);
  const line = answer?.rsp?.wan?.[0];
  if (!line) throw new Error(I18n.t('netInfo.getDataFailTryAgain'));
  return { name: names[`${line.proto}`.toUpperCase()] ?? 'baseScene.staticIpName' };
};
