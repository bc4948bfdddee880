import { Urls } from '#/core/constants/Urls';
import { tryLater } from '#/core/text/tryLater';
import type { CloudRequest, GroupId } from '#/services/cloud/cloudCall';
import type { SwitchPort } from '#/services/switch/SwitchPort';
import { dataOf, switchRead, switchWrite, whole } from './calls';

const { nimboPath } = Urls;

type Id = string | number;

/** A port's details as the cloud last collected them. */
type PortDetails = Pick<
  SwitchPort,
  | 'type'
  | 'vlan'
  | 'vlanList'
  | 'description'
  | 'duplexMode'
  | 'duplexModeCurrent'
  | 'poeStatus'
  | 'poeAdminStatus'
  | 'powerUsed'
> & {
  totalInputBytes?: number;
  totalOutputBytes?: number;
  totalInputPkts?: number;
  totalOutputPkts?: number;
  mtu?: number;
  loadInterval?: number;
};

/** `port`: a port's alias, or several. */
export const portMsg = switchRead(
  'utils.getPortFail',
  (sn: string, port: string | string[]): CloudRequest<{ info: PortDetails }> => ({
    method: 'GET',
    route: nimboPath.portMsg(sn, port),
    quiet: true,
  }),
  ({ info }) => info,
);

/** Rates in kilobytes/s, totals in bytes. `interfaceName` is the long form of a port's alias. */
type PortFlow = { interfaceName: string; upRate: number; downRate: number; output: number; input: number };

export const interfaceflow = switchRead(
  'utils.getPortFlowInfoFail',
  (data: {
    buildingId: GroupId;
    sn: string;
    interfaceShorts: string[];
  }): CloudRequest<{ interfaceFlow: PortFlow[] }> => ({
    method: 'POST',
    route: nimboPath.interfaceflow,
    data,
    quiet: true,
  }),
  ({ interfaceFlow }) => interfaceFlow,
);

/** Rates in Mbps. */
export type FlowSample = { gatherTime: number; upRate: number; downRate: number };

/** `start` and `end` in milliseconds. */
export const getFlowShow = switchRead(
  'utils.getPortFlowFail',
  (
    sn: string,
    groupId: GroupId,
    data: { start: number; end: number; interfaceShort: string },
  ): CloudRequest<{ dataList: FlowSample[] }> => ({
    method: 'POST',
    route: nimboPath.flowShow(sn, groupId),
    data,
    quiet: true,
  }),
  ({ dataList }) => dataList,
);

type UplinkRates = { outputRateBits?: number; inputRateBits?: number };

export const getUplinkPort = switchRead(
  'utils.getUplinkInfoFail',
  (sn: string): CloudRequest<UplinkRates> => ({ method: 'GET', route: nimboPath.getUplinkPort(sn) }),
  whole,
);

/** Settings to write to one or several ports. Settings that are absent stay as they are. */
export type PortSettings = {
  /** Left out for a group. */
  ports?: number[];
  poeAdminStatus?: 'On' | 'Off';
  enable?: boolean;
  duplexMode?: string;
  speed?: string;
  layer3PortEnable?: unknown;
  type?: string;
  vlanList?: unknown;
  vlan?: unknown;
  mtu?: number;
  description?: string;
  mediumType?: SwitchPort['mediumType'];
  eee?: unknown;
  /** Flow control, of smart switches. */
  flowConfEnable?: boolean;
};

export const putPorts = switchWrite('utils.updatePortConfFail', (data: PortSettings, sn: string) => ({
  method: 'PUT',
  route: nimboPath.putPorts(sn),
  data,
  quiet: true,
}));

/** Writes settings to all members of a group of joined ports. */
export const putPortsGroup = switchWrite(tryLater, (data: PortSettings, sn: string, aggregateId: Id) => ({
  method: 'PUT',
  route: nimboPath.putPortsAggregate(sn, aggregateId),
  data,
  quiet: true,
}));

type PortConf = {
  port?: number;
  enable?: string;
  poeAdminStatus?: string;
  type?: string;
  vlan?: unknown;
  vlanList?: unknown;
  duplexMode?: string;
  speed?: string;
  description?: string;
};

export const portsConf = switchRead(
  'utils.getPortConfFail',
  (sn: string, port: Id): CloudRequest<{ portConf: PortConf }> => ({
    method: 'GET',
    route: nimboPath.portsConf(sn, port),
    quiet: true,
  }),
  ({ portConf }) => portConf,
);

export const getPortsConfAll = switchRead(
  'utils.getAllPortListFail',
  (sn: string, data: { ports: number[] }): CloudRequest<{ portConfList: PortConf[] }> => ({
    method: 'POST',
    route: nimboPath.portsConfAll(sn),
    data,
    quiet: true,
  }),
  ({ portConfList }) => portConfList,
);

/** Tells the cloud to read all ports of the switch. `isruningPortAll` returns true until that has ended. */
export const triggerSwitch = switchRead(
  'utils.triggerGetSwAllPortFaill',
  (sn: string) => ({ method: 'POST', route: nimboPath.triggerSwitch(sn), data: {}, quiet: true }),
  whole,
);

export const isruningPortAll = switchRead(
  'utils.nimboSureGettingPortFail',
  (sn: string): CloudRequest<{ data: boolean }> => ({ method: 'GET', route: nimboPath.isruningPortAll(sn) }),
  dataOf,
);

export type LinkKind = { deviceType: string; deviceClass?: string; remark?: string };

/** The kinds of devices that a port can be marked with. */
export const getTypesNum = switchRead(
  'utils.getAllTagDevTypeFail',
  (): CloudRequest<{ typeList: LinkKind[] }> => ({ method: 'GET', route: nimboPath.getTypes_enum }),
  ({ typeList }) => typeList ?? [],
);

type PortMark = {
  alias: string;
  deviceType: string;
  typeManual?: unknown;
  typeAuto?: unknown;
  needToCheck?: unknown;
};

export const getPortLinkType = switchRead(
  'utils.getDevPortsTagFail',
  (sn: string): CloudRequest<{ portMarkList: PortMark[] }> => ({
    method: 'GET',
    route: nimboPath.getPort_link_type(sn),
  }),
  ({ portMarkList }) => portMarkList ?? [],
);

export const setPortLinkType = switchWrite('utils.tagDevPortRelateFail', (sn: string, data: object) => ({
  method: 'POST',
  route: nimboPath.setPort_link_type(sn),
  data,
}));
