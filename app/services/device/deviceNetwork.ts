/** What the device calls read of a network's record. */
export type DeviceNetwork = {
  lnid?: string;
  lgid?: string;
  /** Where the main device is when not at the default address, and the session there. */
  mainDeviceUrl?: string;
  kestroUserToken?: string;
  kestroPassword?: string;
};

/** Host and session of the network's main device, as rows take them. */
export const mainDevice = ({ mainDeviceUrl, kestroUserToken }: DeviceNetwork) => ({
  host: mainDeviceUrl,
  sid: kestroUserToken,
});
