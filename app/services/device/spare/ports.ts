import { errorMessage } from '../DeviceError';
import { deviceCommand, type Host, type Sid, toRecord, whole } from '../deviceCommand';
import { ownDocument } from '../ownDocument';
import { type VlanPorts, vlanRow } from '../ports';
import type { Stamps } from '../stamp';
import type { SystemInfo } from '../systemInfo';
import { lineOf, portsWrite, readPorts, type WanLanConfig, type WanLine, type WanSettings } from '../wanLan';
import { kestroApList } from './deviceLists';

// Nobody uses these today.

type NewWanSettings = WanSettings & Stamps & { kestroSid: string; networkId?: string; groupId?: string };

/** The document with which a new network's main device gets its one WAN line; undefined for an unknown `proto`. */
export const kestroNewWan = async (settings: NewWanSettings): Promise<WanLanConfig | undefined> => {
  const { proto = '', kestroSid, configId, configTime, currentTime, networkId, groupId } = settings;
  if (!['dhcp', 'static', 'pppoe'].includes(proto)) return undefined;
  return {
    ...(await readPorts(undefined, kestroSid)),
    configId,
    configTime,
    currentTime,
    networkId,
    groupId,
    wanName: 'wan',
    wanNum: '1',
    wan: [lineOf(settings)],
  };
};

/** Addresses and MACs of the WAN lines. */
export const kestroGetWanMacInfo = deviceCommand({ method: 'devSta.get', module: 'waninfo', form: 'record' });

export const kestroSetWanNetworkConfig = deviceCommand(
  (host: Host, sid: Sid, document: WanLanConfig, slow?: boolean) => ({
    host,
    sid,
    slow,
    method: 'devConfig.set',
    module: 'network',
    data: document,
    form: 'record',
  }),
);

const portSettings = ownDocument<WanLanConfig>('network');

export const kestroNetworkGet = (sid: Sid, atSecondAddress?: boolean, slow?: boolean) =>
  portSettings.read({ sid, atSecondAddress, slow });

/** Sets the device's own address, at which a bridge is managed. */
export const kestroNetworkSet = (sid: Sid, address: WanSettings, atSecondAddress?: boolean, slow?: boolean) =>
  portSettings.change({ sid, atSecondAddress, slow }, (document) => {
    const { proto, static_ip: ipaddr, static_mask: netmask, static_gateway: gateway, macaddr } = address;
    const line: WanLine = proto === 'static' ? { proto, ipaddr, netmask, gateway } : { proto };
    if (macaddr) line.macaddr = macaddr;
    document.wan = [line, ...(document.wan ?? []).slice(1)];
  });

/** Returns which port editors may be offered for a main device. */
export const isLanWanSetCheck = async (sid: Sid, info: Partial<SystemInfo>, oldFirmware: boolean) => {
  const usualEditors = { wanEnable: true, lanEnable: !oldFirmware };
  const noEditors = { wanEnable: false, lanEnable: false };
  const type = `${info.productType}`.toLowerCase();
  if (type === 'vux') return info.vuEnable === 'true' ? usualEditors : noEditors;
  if (type !== 'kiv') return noEditors;
  try {
    const { total, list } = await kestroApList(sid, { page: 1, size: 3 });
    return Number(total ?? list.length) === 1 ? usualEditors : noEditors;
  } catch (error) {
    console.log(`no port editors, the access points are not known: ${errorMessage(error)}`);
    return noEditors;
  }
};

const writeVlans = deviceCommand((sid: Sid, table: VlanPorts, slow?: boolean) => ({
  ...vlanRow,
  sid,
  slow,
  method: 'devSta.set',
  data: table,
}));

export const kestroSetVlanPort = (sid: Sid, table: VlanPorts, slow?: boolean) => toRecord(writeVlans(sid, table, slow));

/** Returns the device's reply. */
export const writeWanAndLan = deviceCommand((sid: Sid, data: WanLanConfig) => ({
  ...portsWrite,
  sid,
  data,
  refused: 'utils.confFailTip',
  fallback: 'utils.invalidThisOperateNowTip2',
  result: whole,
}));
