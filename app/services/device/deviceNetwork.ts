/** The fields of a network's record that device calls use. */
export type DeviceNetwork = {
  lnid?: string;
  idAtDevices?: string;
  lgid?: string;
  /** The main device's address, if it isn't the default one. */
  mainDeviceUrl?: string;
  /** The session with the main device. */
  kestroUserToken?: string;
  kestroPassword?: string;
};

/**
 * Returns the network's id on its devices. A network that was created on the cloud's pages has a placeholder as `lnid`:
 * then the id is empty until a device has reported it.
 */
export const networkIdOf = ({ lnid = '', idAtDevices = '' }: DeviceNetwork): string =>
  lnid.startsWith('old_') ? idAtDevices : lnid;

/** Host and session of the network's main device, as rows take them. */
export const mainDevice = ({ mainDeviceUrl, kestroUserToken }: DeviceNetwork) => ({
  host: mainDeviceUrl,
  sid: kestroUserToken,
});
