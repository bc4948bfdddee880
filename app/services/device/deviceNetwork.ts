import type { Ssid } from './wireless';

/** What the device calls read and keep on a network's record. The record is live: it is changed in place. */
export type DeviceNetwork = {
  lnid?: string;
  lgid?: string;
  /** Where the main device is when not at the default address, and the session there. */
  mainDeviceUrl?: string;
  kestroUserToken?: string;
  kestroPassword?: string;

  wirelessConfigId?: string | number;
  mainSsid?: string;
  encryptionMode?: string;
  ssidPassword?: string;
  ssidList?: Ssid[];
  fowardType?: string;
  wanInfo?: object;
  lanInfo?: object;
};

type Update = (network: never) => unknown;

let update: Update | undefined;

/** The owner of the networks says here, once, how a changed record is stored. */
export const setNetworkStore = (updateNetwork: Update) => {
  update = updateNetwork;
};

/**
 * Changes the caller's record and, with `store`, the stored one. The caller's may be an older copy, so nothing else of it
 * is stored.
 */
export const keepOnRecord = async <N extends DeviceNetwork>(network: N, changes: Partial<N>, store: boolean) => {
  Object.assign(network, changes);
  if (!store) return;
  if (!update) throw new Error('nobody stores networks');
  await update({ lnid: network.lnid, ...changes } as never);
};

/** Host and session of the network's main device, as rows take them. */
export const mainDevice = ({ mainDeviceUrl, kestroUserToken }: DeviceNetwork) => ({
  host: mainDeviceUrl,
  sid: kestroUserToken,
});
