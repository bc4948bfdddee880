/** What a port is told to be: texts, as switches and cloud write them. */
type YesNo = 'true' | 'false';

/**
 * One port. `port` is the switch's own number for it, from 0 on switches that are read on site; `order` is the number
 * that people read. Through the cloud ports are known by their `alias`. Fields that a source doesn't know are absent.
 */
export type SwitchPort = {
  port: number;
  order: number;
  name?: string;
  alias: string;
  enable?: YesNo;
  status?: 'Up' | 'Down';
  loopState?: boolean;
  /** As configured and as negotiated: "Auto", "10M" … */
  speedConf?: string;
  speed?: string;
  flowCtl?: unknown;
  poeStatus?: 'Erroneous' | 'On' | 'Off' | 'Unsupport';
  /** As configured and as negotiated: "Full", "Half", "Auto". */
  duplexMode?: string;
  duplexModeCurrent?: string;
  isUplink?: YesNo;
  uplink?: boolean;
  upRate?: number;
  downRate?: number;
  /** Bytes received and sent; `output` in words once a page shows it. */
  input?: number;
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
  /** 1 when the medium can be chosen. Medium 2 is fibre, any other copper. */
  media_flag?: number;
  media_type?: number;
  media_type_real?: number;
  /** The same from the cloud: the medium in use, and whether another can be chosen. */
  mediumType?: 'Copper' | 'Fiber';
  supportMedium?: YesNo;
  /** The group of joined ports that it belongs to; -1 or empty for none. */
  aggregate_port?: number | string;
  /** "false" on ports that route. */
  switchPortEnable?: YesNo;
  description?: string;
  /** What is linked to it: a kind of `PortLinkType`, and where that is known from. */
  deviceType?: string;
  typeManual?: unknown;
  typeAuto?: unknown;
  needToCheck?: unknown;
  /** Addresses of the maker's own devices behind the port, and those of them that the network knows. */
  linkDevMacArray?: string[];
  linkDevArray?: { serialNumber: string; mac?: string }[];
  /** In words: rates as seen from the port, bytes received; packets sent and received. */
  outBits?: string;
  inBits?: string;
  inFlow?: string;
  totalOutputBytes?: number | string;
  totalInputBytes?: number | string;
  duplexModeConf?: string;
  cableStatus?: string;
  statusDesc?: string;
  /** Its cable is being tested. */
  isShowLoading?: boolean;
};

/** A place without a port keeps the panel's layout. */
export type PanelPlace = SwitchPort | Record<string, never>;

export const isPort = (place: PanelPlace): place is SwitchPort => 'alias' in place || 'port' in place;

/** One board of a switch. Most switches are a single one: slot "1", always "ON". */
export type SwitchSlot = {
  slot: string | number;
  status: string;
  productClass?: string;
  hardwareVersion?: string;
  softwareVersion?: string;
  serialNumber?: string;
  /** The rows of the front panel, from above. */
  data: PanelPlace[][];
};

/** `ports`: "Port 1,Port 2", in the switch's order. */
export type VlanEntry = { vlanId: number | string; ports: string };

/** What every switch operation gives. `code` 0 is success, others are in `switchCodes` or the device's own. */
export type ServiceResult<T = unknown> = {
  code: number;
  msg: string;
  success: boolean;
  data?: T;
  isUnanswered?: true;
};

/** What a failed exchange tells, for whoever makes a record of his own of it. */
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
  /** The cloud lets this user only look. */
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

/** A group as a port: its settings stand under this name and number, which is above those of the real ports. */
export type GroupPort = Pick<SwitchPort, 'enable' | 'type' | 'vlan' | 'vlanList' | 'portName' | 'switchPortEnable'> & {
  aggregate_port: number;
  port: number;
  alias?: string;
};

/** A group of joined ports: its number, and its members by `port`. */
export type AggregateGroup = { aggregateport: number; lpid: number[] };
