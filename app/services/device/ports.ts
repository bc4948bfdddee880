import { I18n } from '#/core/text/I18n';
import { as, type DeviceData, deviceCommand, type ModuleFields, type Sid, toRecord } from './deviceCommand';

/** A port as the device reports it; more fields than these. */
export type PortState = {
  name: string;
  /** Counts from 1. */
  portId?: number | string;
  status: 'on' | 'off';
  /** Mbps. */
  speed: string;
  ipaddr?: string;
  /** "out": the port supplies power. */
  poe_direct?: string;
};

export const stateRow = (sid: Sid, atSecondAddress?: boolean, slow?: boolean) =>
  ({ sid, atSecondAddress, slow, method: 'devSta.get', form: 'guarded', expired: 'utils.pleaseLoginAgain' }) as const;

export const kestroGetPortStatus = deviceCommand((...args: Parameters<typeof stateRow>) => ({
  ...stateRow(...args),
  module: 'port_status',
  result: as<{ List: PortState[] }>,
}));

/** Like `kestroGetPortStatus`, for a gateway at a given host. */
export const kestroVuPortInfo = deviceCommand({
  method: 'devSta.get',
  module: 'port_status',
  form: 'record',
  result: as<{ List?: PortState[] }>,
});

/** One entry of `portInfo` for each port, in the ports' order. */
export type PoeState = {
  data?: { portInfo: { power: string }[]; totalConsumptionPower: string; totalRemainPower: string }[];
};

export const kestroVuPoeInfo = deviceCommand({
  method: 'devSta.get',
  module: 'poe',
  data: { func: 'json_info' } satisfies ModuleFields,
  form: 'record',
  result: as<PoeState>,
});

/** Which MAC was learnt on which port; port "0" isn't on the front panel. */
export const kestroGetVuMacList = deviceCommand((sid: Sid, atSecondAddress?: boolean, slow?: boolean) => ({
  sid,
  atSecondAddress,
  slow,
  method: 'devSta.get',
  module: 'mactable_json',
  form: 'record',
  needsData: true,
  failure: () => ({ data: '' as DeviceData }),
}));

/** One entry for each VLAN; `port` holds a mark for each port in order, "-1" where the VLAN is untagged. */
export type VlanPorts = { list: { vlanid: string; port: string[] }[] };

export const vlanRow = {
  module: 'vlan_port',
  needsData: true,
  form: 'guarded',
  failureText: () => I18n.t('utils.invalidThisOperateNowTip3'),
} as const;

const readVlans = deviceCommand((sid: Sid, slow?: boolean) => ({
  ...vlanRow,
  sid,
  slow,
  method: 'devConfig.get',
  result: as<VlanPorts>,
}));

export const kestroGetVlanPort = (sid: Sid, slow?: boolean) => toRecord(readVlans(sid, slow));

/** Like `kestroGetVlanPort`, for a gateway at a given host. */
export const readPortVlans = deviceCommand({
  method: 'devSta.get',
  module: 'vlan_port',
  form: 'record',
  result: as<VlanPorts>,
});

export const readPortMacs = deviceCommand({
  method: 'devSta.get',
  module: 'mactable_json',
  form: 'record',
  result: as<{ list?: { port: string; mac: string }[] }>,
});
