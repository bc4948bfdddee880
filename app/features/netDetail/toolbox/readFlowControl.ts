import { atMainDevice } from '#/components/network/mainDeviceSession';
import { I18n } from '#/core/text/I18n';
import { inGroup } from '#/model/settings/inGroup';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { webcliSendCommand } from '#/services/cloud/commandRelay';
import { devCommands } from '#/services/cloud/devCommands';
import { type FlowControl, kestroGetFlowCtrl } from '#/services/device/flowControl';

const throughCloud = async (network: NetworkRecord, sn: string): Promise<FlowControl | undefined> => {
  const echoes = await inGroup(network, () => webcliSendCommand([sn], [devCommands.getFlowCtrl], 30000));
  if (!Array.isArray(echoes)) throw new Error(echoes.msg);
  const [echo] = echoes;
  if (echo?.status !== 'FINISH') return undefined;
  return echo.cliResponseList.findLast(({ command, rsp }) => command === devCommands.getFlowCtrl && rsp)?.rsp;
};

/** The limits of speed that the gateway holds now. */
export const readFlowControl = async (network: NetworkRecord, fromNimbo: boolean): Promise<FlowControl> => {
  const { gwLayerDevices, mainDeviceSn = '' } = network;
  const [gateway] = gwLayerDevices ?? [];
  const other = gateway && gateway.serialNumber !== mainDeviceSn ? gateway : undefined;
  const read = () => {
    if (fromNimbo) return throughCloud(network, other?.serialNumber ?? mainDeviceSn);
    if (other) return kestroGetFlowCtrl(`http://${other.localIp}`, other.kestroSid);
    return atMainDevice(network, kestroGetFlowCtrl);
  };
  const settings = await read();
  if (!settings?.tcSwitch) throw new Error(I18n.t('NetInfoDetail.sessionOverTip'));
  return settings;
};
