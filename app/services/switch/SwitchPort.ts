/** Yes or no, as switches and the cloud write it. */
type YesNo = 'true' | 'false';

/** One port. Fields that its source doesn't know are absent. */
export type SwitchPort = {
  /** The switch's own number for the port, from 0 on switches that are read on site. */
  port: number;
  /** The number that people read. */
  order: number;
  name?: string;
  /** Identifies the port in the cloud. */
  alias: string;
  enable?: YesNo;
  status?: 'Up' | 'Down';
  loopState?: boolean;
  /** As configured: "Auto", "10M" … */
  speedConf?: string;
  /** As negotiated. */
  speed?: string;
  flowCtl?: unknown;
  poeStatus?: 'Erroneous' | 'On' | 'Off' | 'Unsupport';
  /** As configured: "Full", "Half", "Auto". */
  duplexMode?: string;
  /** As negotiated. */
  duplexModeCurrent?: string;
  isUplink?: YesNo;
  uplink?: boolean;
  upRate?: number;
  downRate?: number;
  /** Bytes received. */
  input?: number;
  /** Bytes sent, as a text once a page shows them. */
  output?: number | string;
  poeAdminStatus?: 'On' | 'Off';
  /** The switch's code for a fault of the power supply; 0 is none. */
  pFault?: number;
  /** Watts. */
  powerUsed?: number;
  type?: 'Trunk' | 'Access';
  /** The access VLAN, or a trunk's native one. */
  vlan?: number | string;
  vlanList?: (number | string)[] | string;
  txPackage?: number;
  rxPackage?: number;
  /** The label of its place on the panel: "Gi5", "Gi25F", on a chassis "Gi2/5". */
  portName?: string;
  slot?: string | number;
  slotOrder?: string | number;
  showName?: string;
  /** The panel's row: 0 above, 1 below. */
  portLine?: number;
  /** "Abnormal" while an open alarm names the port. */
  abnormalStatus?: string;
  slotStatus?: string;
  /** "port" for copper; on "portG", fibre, no cable can be tested. */
  portType?: string;
  /** 1 if the medium can be chosen. */
  media_flag?: number;
  /** 2 is fibre, any other value copper. */
  media_type?: number;
  media_type_real?: number;
  /** From the cloud: the medium in use. */
  mediumType?: 'Copper' | 'Fiber';
  /** From the cloud: whether the medium can be chosen. */
  supportMedium?: YesNo;
  /** The group of joined ports that it belongs to; -1 or empty for none. */
  aggregate_port?: number | string;
  /** "false" on ports that route. */
  switchPortEnable?: YesNo;
  description?: string;
  /** The kind of device that is connected to it, a `PortLinkType`. */
  deviceType?: string;
  /** The kind that the user has set. */
  typeManual?: unknown;
  /** The kind that the cloud has recognised. */
  typeAuto?: unknown;
  /** Whether the user has yet to confirm the recognised kind. */
  needToCheck?: unknown;
  /** The MACs of the maker's own devices behind the port. */
  linkDevMacArray?: string[];
  /** Which of these devices are in the network. */
  linkDevArray?: { serialNumber: string; mac?: string }[];
  /** The rate out of the port, as a text. */
  outBits?: string;
  /** The rate into the port, as a text. */
  inBits?: string;
  /** Bytes received, as a text. */
  inFlow?: string;
  /** Packets sent, in spite of the name. */
  totalOutputBytes?: number | string;
  /** Packets received. */
  totalInputBytes?: number | string;
  duplexModeConf?: string;
  cableStatus?: string;
  statusDesc?: string;
  /** Its cable is being tested. */
  isShowLoading?: boolean;
};

/** A place on the panel. A gap is an empty record. */
export type PanelSocket = SwitchPort | Record<string, never>;

export const isPort = (socket: PanelSocket): socket is SwitchPort => 'alias' in socket || 'port' in socket;

/** One board of a switch. Most switches are a single one: slot "1", always "ON". */
export type SwitchSlot = {
  slot: string | number;
  status: string;
  productClass?: string;
  hardwareVersion?: string;
  softwareVersion?: string;
  serialNumber?: string;
  /** The rows of the front panel, from top to bottom. */
  data: PanelSocket[][];
};

/** `ports`: "Port 1,Port 2", in the switch's order. */
export type VlanEntry = { vlanId: number | string; ports: string };

/** What every switch operation returns. `code` 0 is success, others are in `switchCodes` or the device's own. */
export type ServiceResult<T = unknown> = {
  code: number;
  msg: string;
  success: boolean;
  data?: T;
  isUnanswered?: true;
};

/** Returns the fields of a failure, for a result with other data. */
export const failureOf = ({ code, msg, isUnanswered }: { code: number; msg: string; isUnanswered?: true }) => ({
  code,
  msg,
  ...(isUnanswered && { isUnanswered }),
});

export const switchCodes = {
  failed: -1,
  /** The statistics lack the port. */
  portMissing: 1,
  pageFailed: 3,
  /** The user may only read. */
  readOnly: 5,
  wrongPassword: 401,
  silent: -1000,
  /** The phone can't reach the switch at all: its management address may have changed. */
  unreachable: -1001,
  vlanExists: 7507,
  nameRefused: 8014,
} as const;

/** What a model can do on layer 3. */
export type RouteAbility = {
  isSupport: boolean;
  intfNum: number;
  staticDhcpNum: number;
  ipv4RouteNum: number;
  support_secondary_ip?: boolean;
};

export const noRouteAbility: RouteAbility = { isSupport: false, intfNum: 0, staticDhcpNum: 0, ipv4RouteNum: 0 };

/** A group of joined ports, with settings like a port. Its `port` is higher than the numbers of the real ports. */
export type GroupPort = Pick<SwitchPort, 'enable' | 'type' | 'vlan' | 'vlanList' | 'portName' | 'switchPortEnable'> & {
  aggregate_port: number;
  port: number;
  alias?: string;
};

/** A group of joined ports: its number, and its members by `port`. */
export type AggregateGroup = { aggregateport: number; lpid: number[] };
