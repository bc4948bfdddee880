/** What the device calls read of a network's record. */
export type DeviceNetwork = {
  lnid?: string;
  idAtDevices?: string;
  lgid?: string;
  /** Where the main device is when not at the default address, and the session there. */
  mainDeviceUrl?: string;
  kestroUserToken?: string;
  kestroPassword?: string;
};

/**
 * Returns the network's id as its devices hold it. A network that was made on the cloud's pages has a stand-in for its `lnid`: then
 * it is empty until a device has told it.
 */
export const networkIdOf = ({ lnid = '', idAtDevices = '' }: DeviceNetwork): string =>
  lnid.startsWith('old_') ? idAtDevices : lnid;

/** Host and session of the network's main device, as rows take them. */
export const mainDevice = ({ mainDeviceUrl, kestroUserToken }: DeviceNetwork) => ({
  host: mainDeviceUrl,
  sid: kestroUserToken,
});
