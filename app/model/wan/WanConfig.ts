import type { DeviceRecord } from '#/model/devices/DeviceRecord';

/** One internet line. Gateways and command-line routers call the account `username`, forms call it `user`. */
export type WanConfig = {
  /** "WAN0", "WAN1" … */
  wanName?: string;
  /** "dhcp", "pppoe", "static" or "none". */
  proto?: string;
  user?: string;
  username?: string;
  password?: string;
  ip?: string;
  mask?: string;
  gateway?: string;
  dns?: string;
  vlanTagging?: boolean;
  vlanId?: string;
  /** What gateways have in place of the last two. See `WanLine`. */
  tag?: string;
  vlanid?: string;
  /** A command-line router's interface. */
  name?: string;
  /** For a dialer: the port under it. */
  relate?: string;
};

export type WanRouteLine = {
  name: string;
  index: number;
  /** Only on command-line routers: whether the line is shown opened. */
  expand?: boolean;
  /** Only on command-line routers: the line's interface. */
  intfName?: string;
  /** The line's present settings, if the form begins with them. */
  config?: WanConfig;
};

/** One choice of how many lines are used. `expand`: it is shown opened. */
export type WanRouteOption = { wan: WanRouteLine[]; expand: boolean };

export type LanConfig = {
  name: string;
  ip: string;
  mask: string;
  lineStatus?: boolean;
  lanName: string;
  isSelected: boolean;
};

/** The lines as they are, and the choices. */
export type WanState = {
  wanRouteList?: WanRouteOption[];
  wanConfig?: WanConfig[] & { wanTagSkill?: boolean };
  lanConfig?: LanConfig[];
  /** Whether a gateway told its lines. Otherwise `wanConfig` is what gateways usually have. */
  isRead?: boolean;
};

/** Lines that now get their address from outside: it may lie in the range of another interface. */
export type IntfConflictCheck = { isNeedCheckDhcp?: boolean; isNeedCheckPppoe?: boolean };

/** `code` 401: the device's session has ended. `msg` is the device's text, or the code of an entry of `Errorcode`. */
export type StepResult = { code: number; msg: string | number };
export type WanResult = StepResult & { checkIntfConflict?: IntfConflictCheck };

/** What is asked for, line by line. */
export type WanRequest = {
  /** By the lines' names. Entries of lines that are not in use are left alone, and so are lines without an entry. */
  wanConfigMap: Record<string, WanConfig>;
  wanRouteList?: WanRouteOption[];
  /** How many lines are in use. */
  currentRoute: number;
  isSupportWanTag?: boolean;
};

/** Returns the lines to assume for a device that doesn't tell them. */
export const assumeWanLines = (lines = 1): WanConfig[] =>
  Array.from({ length: lines }, (_, i) => ({ proto: 'dhcp', wanName: `WAN${i}` }));

/** The device that connects a network to the Internet, and the address of the main device. */
export type EgressNetwork = {
  isNeedConfigNetwork?: boolean;
  routeDevice?: DeviceRecord;
  mainDeviceUrl?: string;
};
