import type { ConflictDevice } from '#/model/conflict/ConflictDevice';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

type FoundDevicesParams = {
  /** Absent with `fromNimbo`: `ConflictList` searches through the cloud. */
  conflictList?: ConflictDevice[];
  /** Found through the cloud, and to be added through it. */
  fromNimbo?: boolean;
  /** A smart switch has found the devices. */
  isLoq?: boolean;
  /** Passed on from screen to screen; nothing depends on it. */
  isConfLoqDevList?: boolean;
  /** The devices are wireless bridges. */
  isPyk?: boolean;
};

export type ListParams = FoundDevicesParams & { network: NetworkRecord };

export type HandleParams = FoundDevicesParams & {
  /** Absent while the network is being created. */
  network?: NetworkRecord;
  kestroSid?: string;
  /** Returns a valid session: finding a password takes the user time. */
  renewSid?: () => Promise<string>;
  ssidName?: string;
  mainDeviceUrl?: string;
  /** Opened by the search for new devices. */
  isFindDevice?: boolean;
  /** Continues the creation in a router's present network. */
  refreshFunc?: (networkId: string, networkName: string, password: string) => void;
  /** Called with the password of a router that has left its old network. The next search needs it. */
  onRouterFree?: (password: string) => void;
};
