import type { ConflictDevice } from '#/model/conflict/ConflictDevice';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { PreparedNetwork } from '#/model/prepare/perpareCommonData';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { TopoDrawItem } from '#/model/topology/TopoLayer';
import type { IntfConflictCheck, StepResult, WanRequest, WanState } from '#/model/wan/WanConfig';
import type { SystemInfo } from '#/services/device/systemInfo';

/**
 * The network that the devices found go on with, in place of a new one: one whose creation broke off, or with `isFixed`
 * that of a router, which keeps its name and password.
 */
export type GoesOn = {
  networkId: string;
  networkName: string;
  networkMgrPwd: string;
  /** What the devices had before the last try: a router that it didn't reach has it still. */
  formerPassword?: string;
  timeStamp?: number;
  isFixed: boolean;
  placeDue?: NetworkRecord['placeDue'];
};

/** What the discovery found. Every later screen of the creation carries it. */
export type NetworkData = PreparedNetwork & {
  /** The device at the exit, whose internet lines can be set. */
  routeDevice?: DeviceRecord;
  isNeedConfigNetwork: boolean;
  isSupportTimeZone?: boolean;
  wan?: WanState & { wanTagSkill?: boolean };
  /** A try of this creation may have set the lines: they may differ from `wan` by now, or lack what belongs to them. */
  hasSetLines?: boolean;
  goesOn?: GoesOn;
  /** The Wi-Fi that the phone was on. */
  foundOn?: string;
};

export type DiscoveryFailure =
  | 'kestroTimeoutErrorS'
  | 'kestroTimeoutError'
  | 'oldDeviceError'
  | 'kestroPasswordError'
  | 'routeDevicePasswordError'
  | 'kestroPostError'
  /** The device at the exit can't be reached from afar. */
  | 'onSiteOnly'
  | 'portDown'
  | 'checkdiaFail'
  | 'netConnectErr';

export type Failed = {
  code: number;
  error: DiscoveryFailure;
  /** A text for the user; empty when the device refused the password without a word. */
  errorCodeString: string;
  /** Set when the gateway's firmware is too old for the controller beside it: what is known of its network. */
  outdated?: NetworkData;
};

export type Found = {
  code: 0;
  error?: undefined;
  isPykDevice?: false;
  isNewNetwork: true;
  network: NetworkData;
  mainNetworkId: 0;
  kestroSid: string;
  /** Devices that are online. */
  resultCount: number;
  conflictCount: number;
  conflictList: ConflictDevice[];
  topoData: TopoDrawItem[][];
  deviceList: DeviceRecord[];
};

/** The devices make up a network already, whose record is stored now. */
type Configured = {
  code: 0;
  error?: undefined;
  isPykDevice?: false;
  isNewNetwork: false;
  network: NetworkRecord;
  mainNetworkId: string;
  kestroSid: string;
};

type Bridge = {
  code: 0;
  error?: undefined;
  isPykDevice: true;
  kestroSid: string;
  deviceInfo: SystemInfo;
};

/** Look first at `error`, then at `isPykDevice`, then at `isNewNetwork`. */
export type DiscoveryResult = Failed | Bridge | Configured | Found;

/** A router's network that new devices are to join. */
export type OldKovNetwork = { networkId: string; networkName: string; webPassword: string };

export type NetworkConfigRequest = WanRequest & {
  /** Empty: the devices keep theirs. */
  networkMgrPwd: string;
  networkName: string;
  /** The user has changed the internet lines. */
  isNeedConfigNet?: boolean;
  /** The kind of place that the user chose. */
  placeDue?: NetworkRecord['placeDue'];
};

/** What the devices get at the moment: their password, the internet lines, their place in the network. */
export type CreationStage = 'password' | 'lines' | 'join';

/** `isUnanswered`: nobody can see yet whether it was done. `isRefused`: it surely wasn't. */
export type StepOutcome = StepResult & { isUnanswered?: boolean; isRefused?: boolean };

export type CreationResult = StepOutcome & { checkIntfConflict: IntfConflictCheck };
