/** A firmware file that the phone can bring to devices, as the cloud lists it. It has more fields than these. */
export type DevFirmwareEntry = {
  /** The list holds one entry for each. */
  devType: string;
  /** Such as "VU_3.0(1)B11P55, Release(06181507)". */
  versionCode: string;
  fileName: string;
  /** In bytes. */
  fileSize: number;
  /** "KIV24::1.xx,KIV40::1.10": models with their hardware. */
  supportPids: string;
  downloadUrl?: string;
  /** Of the file, as hexadecimal digits. */
  sha256?: string;
  /** `finish`: the file is on the phone. `upgrade`: the cloud has another version, which `newVersion` holds. */
  status?: 'download' | 'finish' | 'upgrade' | 'fail';
  newVersion?: DevFirmwareEntry;
};
