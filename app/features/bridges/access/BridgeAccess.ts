import type { NetworkTarget } from '#/model/store/NetworkTarget';
import type { DeviceTunnelInfo } from '#/services/cloud/webTunnels';
import type { BridgeNetworkId } from '#/services/device/bridges/bridgeDocuments';
import type { SystemInfo } from '#/services/device/systemInfo';

/** How to reach one bridge of a network, which answers for all of them. */
export type BridgeAccess = {
  /** The default address on the bridge's Wi-Fi, or that of a tunnel. */
  weburl: string;
  kestroSid?: string;
  /** The last password that the bridge accepted, in plain text. */
  kestroPsd?: string;
  sn?: string;
  sysinfo?: SystemInfo;
  /** The Wi-Fi that the phone was on. */
  wifiName?: string;
  tunnelInfo?: DeviceTunnelInfo;
  /** The network that the bridge says it belongs to; `networkId` "0" for none. */
  networkInfo?: BridgeNetworkId;
};

/** The parameters that all screens of a bridge network share. */
export type BridgeTarget = NetworkTarget & {
  deviceInfo: BridgeAccess;
  /** The network is shared read-only. Bridges don't know that: over a tunnel they carry out any command. */
  isReadOnly?: boolean;
};
