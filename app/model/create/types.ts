import type { ConflictDevice } from '#/model/conflict/ConflictDevice';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { PreparedNetwork } from '#/model/prepare/perpareCommonData';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { TopoDrawItem } from '#/model/topology/TopoLayer';
import type { IntfConflictCheck, StepResult, WanConfig, WanRequest, WanState } from '#/model/wan/WanConfig';
import type { SystemInfo } from '#/services/device/systemInfo';

/**
 * The network that the devices join instead of a new one: one whose creation broke off, or with `isFixed` the existing
 * network of a router, which keeps its name and password.
 */
export type NetworkToJoin = {
  networkId: string;
  networkName: string;
  networkMgrPwd: string;
  /** The password before the last attempt: a router that this didn't reach still has it. */
  formerPassword?: string;
  timeStamp?: number;
  /** The Internet lines that the user entered for the last attempt, by their names. */
  enteredLines?: Record<string, WanConfig>;
  isFixed: boolean;
  placeDue?: NetworkRecord['placeDue'];
};

/** What the discovery has found. All later screens of the creation pass it on. */
export type NetworkData = PreparedNetwork & {
  /** The device at the exit, whose internet lines can be set. */
  routeDevice?: DeviceRecord;
  isNeedConfigNetwork: boolean;
  isSupportTimeZone?: boolean;
  wan?: WanState & { wanTagSkill?: boolean };
  /** An earlier attempt may have set the lines. They may differ from `wan` by now, or be incomplete. */
  hasSetLines?: boolean;
  /** The Wi-Fi last sent to a home router. If no answer came, the router may still have the old one. */
  sentSsids?: string[];
  networkToJoin?: NetworkToJoin;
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

export type FailedDiscovery = {
  code: number;
  error: DiscoveryFailure;
  /** A text for the user; empty if the device refused the password without saying anything. */
  errorCodeString: string;
  /** Set when the gateway's firmware is too old for the controller beside it: what is known of its network. */
  outdated?: NetworkData;
};

export type NewDevices = {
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

/** The devices belong to a network already, whose record is stored now. */
type ConfiguredNetwork = {
  code: 0;
  error?: undefined;
  isPykDevice?: false;
  isNewNetwork: false;
  network: NetworkRecord;
  mainNetworkId: string;
  kestroSid: string;
};

type FoundBridge = {
  code: 0;
  error?: undefined;
  isPykDevice: true;
  kestroSid: string;
  deviceInfo: SystemInfo;
};

/** Look first at `error`, then at `isPykDevice`, then at `isNewNetwork`. */
export type DiscoveryResult = FailedDiscovery | FoundBridge | ConfiguredNetwork | NewDevices;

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

/** `isUnanswered`: nobody knows whether it was done. `isRefused`: it wasn't. */
export type StepOutcome = StepResult & { isUnanswered?: boolean; isRefused?: boolean };

export type CreationResult = StepOutcome & { checkIntfConflict: IntfConflictCheck };
