import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { DeviceTunnelInfo } from '#/services/cloud/webTunnels';
import type { BridgeNetworkId } from '#/services/device/bridges/bridgeDocuments';
import type { SystemInfo } from '#/services/device/systemInfo';

/** How a bridge of a network is reached. It answers for all of them. */
export type BridgeAccess = {
  /** The default address on the bridge's Wi-Fi, or that of a tunnel. */
  weburl: string;
  kestroSid?: string;
  /** The password that it has taken last, as it was typed. */
  kestroPsd?: string;
  /** The bridge itself. */
  sn?: string;
  sysinfo?: SystemInfo;
  /** The Wi-Fi that the phone was on. */
  wifiName?: string;
  tunnelInfo?: DeviceTunnelInfo;
  /** The network that the bridge says it belongs to; `networkId` "0" for none. */
  networkInfo?: BridgeNetworkId;
};

/** What every screen of a bridge network is opened with. */
export type BridgePlace = {
  network: NetworkRecord;
  /** Through the cloud. */
  fromNimbo: boolean;
  deviceInfo: BridgeAccess;
  /** It is shared so. Bridges know nothing of that: over a tunnel they do whatever they are told. */
  isReadOnly?: boolean;
};
