import { I18n } from '#/core/text/I18n';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { failed } from '#/services/cloud/cloudCall';
import { webcliCheckSetResult, webcliSendCommand } from '#/services/cloud/commandRelay';
import { devCommands, settingLine } from '#/services/cloud/devCommands';
import type { Host, Sid } from '#/services/device/deviceCommand';
import { type FlowControl, kestroGetFlowCtrl, kestroSetWanFlowCtrl } from '#/services/device/flowControl';
import { stamp } from '#/services/device/stamp';
import { kestroGetWanTagSkill, readPorts, type WanLanConfig, writePorts } from '#/services/device/wanLan';
import { kestroGetWirelessUrl, type WirelessConfig } from '#/services/device/wireless';
import { inGroup } from './inGroup';

type Device = { sn?: string; host: Host; sid: Sid };

export const mainDeviceOf = ({ mainDeviceSn, kestroUserToken }: NetworkRecord): Device => ({
  sn: mainDeviceSn,
  host: undefined,
  sid: kestroUserToken,
});

/** The network's first gateway, which need not be its main device; that one when there is none. */
export const gatewayOf = (network: NetworkRecord): Device => {
  const gateway = network.gwLayerDevices?.[0];
  if (!gateway || gateway.serialNumber === network.mainDeviceSn) return mainDeviceOf(network);
  return { sn: gateway.serialNumber, host: gateway.localIp, sid: gateway.kestroSid };
};

type Documents = {
  flowctrl: FlowControl;
  network: WanLanConfig;
  wireless: WirelessConfig;
  /** Whether the WAN line can be tagged with a VLAN. */
  wantag: boolean;
};

const lines = {
  flowctrl: { get: devCommands.getFlowCtrl, set: devCommands.setFlowCtrl },
  network: { get: devCommands.getWanLan, set: devCommands.setWanLan },
  wireless: { get: devCommands.getWireless },
  wantag: { get: devCommands.getWanTagSkill },
};

const readOnSite: { [M in keyof Documents]: (host: Host, sid: Sid) => Promise<Documents[M]> } = {
  flowctrl: kestroGetFlowCtrl,
  network: readPorts,
  wireless: kestroGetWirelessUrl,
  wantag: kestroGetWanTagSkill,
};

/** What the network remembers of its ports. */
const keepPorts = (network: NetworkRecord, { wan, lan }: WanLanConfig) =>
  keepOnRecord(network, { ...(wan?.[0] && { wanInfo: wan[0] }), ...(lan?.[0] && { lanInfo: lan[0] }) }, true);

const readInCloud = async <M extends keyof Documents>(network: NetworkRecord, module: M, { sn = '' }: Device) => {
  const line = lines[module].get;
  const echo = await webcliSendCommand([sn], [line], undefined, undefined, network.isTolvarDemo);
  if (!Array.isArray(echo)) throw new Error(echo.msg);
  const [first] = echo;
  if (first?.status !== 'FINISH') throw new Error(I18n.t('sceneConfig.controlTimeout'));
  const answer = first.cliResponseList?.find(({ command }) => command === line);
  if (module === 'wantag') return !!answer?.response?.includes('1') as Documents[M];
  if (!answer?.rsp) throw new Error(I18n.t('sceneConfig.notCommandReturned'));
  return answer.rsp as Documents[M];
};

/**
 * One of the documents that a gateway is set up by: bandwidth control, its WAN and LAN ports, the Wi-Fi. Through the
 * cloud or on site, from the gateway unless another device is given. Fails with the text to show.
 */
export const readDeviceConfig = async <M extends keyof Documents>(
  network: NetworkRecord,
  fromNimbo: boolean,
  module: M,
  device = gatewayOf(network),
): Promise<Documents[M]> => {
  if (fromNimbo) return inGroup(network, () => readInCloud(network, module, device));
  const document = await readOnSite[module](device.host, device.sid);
  if (module === 'network') await keepPorts(network, document as WanLanConfig);
  return document;
};

/** Reads the document afresh, lets `edit` change it, and writes it back whole. Never fails: the outcome tells. */
export const writeDeviceConfig = async <M extends 'flowctrl' | 'network'>(
  network: NetworkRecord,
  fromNimbo: boolean,
  module: M,
  edit: (document: Documents[M]) => void,
  device = gatewayOf(network),
): Promise<{ success: boolean; msg: string }> => {
  try {
    const document = stamp(await readDeviceConfig(network, fromNimbo, module, device));
    edit(document);
    if (fromNimbo) {
      const line = settingLine(lines[module].set, document);
      const echo = await inGroup(network, () => webcliSendCommand([device.sn ?? ''], [line]));
      const { success, msgList } = webcliCheckSetResult(echo);
      return { success, msg: msgList.join('\n') };
    }
    if (module === 'flowctrl') {
      const { success, msg } = await kestroSetWanFlowCtrl(device.host, device.sid, document as FlowControl);
      return { success, msg };
    }
    await writePorts(device.host, device.sid, document as WanLanConfig);
    await keepPorts(network, document as WanLanConfig);
    return { success: true, msg: '' };
  } catch (error) {
    return failed(error);
  }
};
