import type { BridgeDevice } from '../projects/BridgeProject';
import type { Peer } from '../projects/oneBridge';
import type { BridgeAddress } from './settings';

// A bridge that is being added, as each step passes it on.

export type SetupBridge = Pick<BridgeDevice, 'mac' | 'sn' | 'deviceType'>;

export type ExaminedBridge = SetupBridge & { role: string; hasFirmware: boolean };

export type LinkedBridge = SetupBridge & { wdsList: Peer[] };

export type AddressedBridge = LinkedBridge & {
  address: BridgeAddress;
  validCameraIP: string[];
};
