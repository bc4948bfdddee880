import { store } from '#/core/store/store';
import { files } from '#/platform/files';
import type { DevFirmwareEntry } from './DevFirmwareEntry';

export type FirmwareTarget = DevFirmwareEntry & { existFirmwareFile: boolean };

export type FirmwareUpgradeNeed =
  | {
      needUpgrade: false;
      target?: undefined;
      /** The cloud didn't answer, and may have newer firmware. */
      isUnsure?: boolean;
    }
  | { needUpgrade: true; target: FirmwareTarget };

export const heldFirmware = () => (store.getState().app.devFirmwareList ?? []) as DevFirmwareEntry[];

/** The entry to install: the one on the phone, or a newer one from the cloud. */
export const newestOf = <T extends DevFirmwareEntry>(entry: T): T | DevFirmwareEntry => entry.newVersion ?? entry;

/** A name from the cloud is part of a path: it must not lead anywhere else. */
export const firmwarePath = (fileName: string) => {
  if (!/^[^/\\:%?#]+$/.test(fileName) || /^\.+$/.test(fileName)) throw new Error(`${fileName} is no file name`);
  return files.documentFolder + fileName;
};

/** Whether the entry's file is on the phone, and whole. */
export const firmWareExistLocal = async ({ fileName, fileSize }: DevFirmwareEntry): Promise<boolean> => {
  try {
    firmwarePath(fileName);
    return (await files.list(files.documentFolder)).some(({ name, size }) => name === fileName && size === fileSize);
  } catch {
    return false;
  }
};

/** A newer file may have the same name as the old one. Until it is downloaded, that name means the old one. */
const hasNewest = async (entry: DevFirmwareEntry) =>
  entry.newVersion?.fileName !== entry.fileName && (await firmWareExistLocal(newestOf(entry)));

/** Whether the firmware is made for this model: for its very hardware, or for all of the same first number. */
export const isMadeFor = ({ supportPids }: DevFirmwareEntry, model: string, hardware = ''): boolean => {
  const keys = [hardware ? `${model}::${hardware}` : model];
  if (hardware.includes('.')) keys.push(`${model}::${hardware.split('.')[0]}.xx`);
  return supportPids.split(',').some((pid) => keys.includes(pid));
};

const buildOf = (version: string) => Number.parseInt(version.split(',')[0]?.split('P').at(-1) ?? '', 10);
const releaseOf = (version: string) => Number(/.Release\((\d+)\D/.exec(version)?.[1] ?? Number.NaN);

/** False when either text can't be read. */
export const isOlder = (version: string, otherVersion: string): boolean => {
  const [build, otherBuild] = [buildOf(version), buildOf(otherVersion)];
  return build === otherBuild ? releaseOf(version) < releaseOf(otherVersion) : build < otherBuild;
};

/** Whether the phone's firmware list has something newer for a device. */
export const isNeedUpgrade = async (
  model: string,
  hardwareVersion = '',
  softwareVersion = '',
): Promise<FirmwareUpgradeNeed> => {
  const entry = heldFirmware().find((firmware) => isMadeFor(newestOf(firmware), model, hardwareVersion));
  if (!entry || !isOlder(softwareVersion, newestOf(entry).versionCode)) return { needUpgrade: false };
  return { needUpgrade: true, target: { ...entry, existFirmwareFile: await hasNewest(entry) } };
};
