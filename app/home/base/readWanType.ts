import { I18n } from '#/core/text/I18n';
import { inGroup } from '#/model/settings/inGroup';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { webcliSendCommand } from '#/services/cloud/commandRelay';

/** With its blank: the answer is found by it. */
const COMMAND = 'dev_config get -m network ';
const PATIENCE = 15000;

const names: Record<string, string | undefined> = { PPPOE: 'baseScene.pppoeName', DHCP: 'baseScene.dhcpName' };

/** How the home's router gets its access to the Internet: the key of its name. */
export const readWanType = async (network: NetworkRecord): Promise<{ name: string }> => {
  const sn = network.gwLayerDevices?.[0]?.serialNumber ?? network.mainDeviceSn ?? '';
  const echoes = await inGroup(network, () => webcliSendCommand([sn], [COMMAND], PATIENCE));
  const [echo] = Array.isArray(echoes) ? echoes : [];
  const answer = echo?.cliResponseList?.find(({ command }) => command === COMMAND);
  const line = echo?.status === 'FINISH' ? answer?.rsp?.wan?.[0] : undefined;
  if (!line) throw new Error(I18n.t('netInfo.getDataFailTryAgain'));
  return { name: names[`${line.proto}`.toUpperCase()] ?? 'baseScene.staticIpName' };
};
