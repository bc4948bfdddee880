import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { Urls } from '#/core/constants/Urls';
import { fileSha256 } from '#/core/helpers/fileSha256';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { files } from '#/platform/files';
import { getAppVersion } from '#/platform/phone';
import { isCloudAddress } from '#/services/cloud/cloudAddress';
import { nimbo4Get } from '#/services/cloud/transport';
import { errorMessage } from '#/services/device/DeviceError';
import type { DevFirmwareEntry } from './DevFirmwareEntry';
import { type FirmwareUpgradeNeed, firmwarePath, heldFirmware, isNeedUpgrade, newestOf } from './firmwareNeed';

const saveList = (list: DevFirmwareEntry[]) => store.dispatch(appActions.setDevFirmwareList(list));

export const deleteFirmWareFile = async (fileName: string) => files.remove(firmwarePath(fileName));

/**
 * Returns the list of firmware that the phone knows, with the files that are really there. Deletes files of a wrong
 * size.
 */
export const getStoreData = async (): Promise<DevFirmwareEntry[]> => {
  const storedFirmware = heldFirmware();
  if (!storedFirmware.length) return storedFirmware;
  const sizes = new Map((await files.list(files.documentFolder)).map(({ name, size }) => [name, size]));
  const list = storedFirmware.map((entry): DevFirmwareEntry => {
    const size = sizes.get(entry.fileName);
    const isWhole = size === entry.fileSize;
    if (size !== undefined && !isWhole) {
      deleteFirmWareFile(entry.fileName).catch((error) => console.log('firmware not removed', error));
    }
    return { ...entry, status: isWhole ? 'finish' : 'download' };
  });
  saveList(list);
  return list;
};

type Catalogue =
  | {
      code: 0;
      firmwareList: Map<string, DevFirmwareEntry>;
      firmIdx: string[];
      isNeedDownload: boolean;
      /** The cloud didn't answer: this is what the phone knew before. */
      isOld?: boolean;
    }
  | { code: -1; msg: string };

const catalogueOf = (list: DevFirmwareEntry[], isNeedDownload: boolean): Catalogue & { code: 0 } => ({
  code: 0,
  firmwareList: new Map(list.map((entry) => [entry.devType, entry])),
  firmIdx: list.map(({ devType }) => devType),
  isNeedDownload,
});

const storedCatalogueOf = (list: DevFirmwareEntry[]) =>
  catalogueOf(
    list,
    list.some(({ status }) => status !== 'finish'),
  );

const isReadable = ({ devType, versionCode, fileName, supportPids }: DevFirmwareEntry) =>
  [devType, versionCode, fileName, supportPids].every((text) => text && typeof text === 'string');

/** Returns the list's entry for a device type, after the cloud has offered the firmware `cloudEntry` for it. */
const updateEntry = (entry: DevFirmwareEntry | undefined, cloudEntry: DevFirmwareEntry): DevFirmwareEntry => {
  if (!entry) return { ...cloudEntry, status: 'download' };
  // A newer one that the cloud has withdrawn is installed no more.
  if (entry.versionCode === cloudEntry.versionCode) return { ...entry, newVersion: undefined };
  return { ...entry, newVersion: cloudEntry, status: 'upgrade' };
};

/**
 * Asks the cloud which firmware there is for this version of the application, adds it to the phone's list, and returns
 * that list. If the cloud doesn't answer, returns the list as it was.
 */
export const fetchDeviceVersionRemind = async (): Promise<Catalogue> => {
  try {
    const path = Urls.nimbo4Path.experienceVersion(getAppVersion());
    const { firmwareList = [] } = await ensureSuccess(nimbo4Get<{ firmwareList?: DevFirmwareEntry[] }>(path, {}, 8000));
    const cloudFirmware = firmwareList.filter(isReadable);
    const list = new Map((await getStoreData()).map((entry) => [entry.devType, entry]));
    if (!cloudFirmware.length) return storedCatalogueOf([...list.values()]);
    let isNeedDownload = false;
    for (const entry of cloudFirmware) {
      const storedFirmware = list.get(entry.devType);
      if (storedFirmware?.versionCode !== entry.versionCode) isNeedDownload = true;
      list.set(entry.devType, updateEntry(storedFirmware, entry));
    }
    saveList([...list.values()]);
    return catalogueOf([...list.values()], isNeedDownload);
  } catch (error) {
    console.log('获取体验升级包失败', error);
    const list = await getStoreData();
    return list.length ? { ...storedCatalogueOf(list), isOld: true } : { code: -1, msg: errorMessage(error) };
  }
};

const hasCloudAnswered = (catalogue: Catalogue) => catalogue.code === 0 && !catalogue.isOld;

/** Like `isNeedUpgrade`, but if the phone's list has nothing newer, asks the cloud. */
export const findUpgrade = async (...device: Parameters<typeof isNeedUpgrade>): Promise<FirmwareUpgradeNeed> => {
  const need = await isNeedUpgrade(...device);
  if (need.needUpgrade) return need;
  const isUnsure = !hasCloudAnswered(await fetchDeviceVersionRemind());
  const latestNeed = await isNeedUpgrade(...device);
  return latestNeed.needUpgrade ? latestNeed : { ...latestNeed, isUnsure };
};

let firstFetch: Promise<unknown> | undefined;

/** Like `findUpgrade`, for repeated checks: asks the cloud once after a start, and again only if it didn't answer. */
export const findUpgradeOnce = async (...device: Parameters<typeof isNeedUpgrade>): Promise<FirmwareUpgradeNeed> => {
  const need = await isNeedUpgrade(...device);
  if (need.needUpgrade) return need;
  firstFetch ??= fetchDeviceVersionRemind().then((catalogue) => {
    if (!hasCloudAnswered(catalogue)) firstFetch = undefined;
  });
  await firstFetch;
  return isNeedUpgrade(...device);
};

/** Throws unless the file has the size and the checksum in the list. */
const checkFile = async (path: string, size: number, { fileSize, sha256 }: DevFirmwareEntry) => {
  if (size !== fileSize) throw new Error(I18n.t('experienceMgr.wrongSize'));
  if (sha256 && (await fileSha256(path, size)) !== sha256.toLowerCase()) {
    throw new Error(I18n.t('experienceMgr.damaged'));
  }
};

/** Notes in the list that a file is on the phone now, and deletes the older one that it replaces. */
const keepFile = (entry: DevFirmwareEntry) => {
  const before = heldFirmware().find(({ devType }) => devType === entry.devType);
  saveList(
    heldFirmware().map(
      (storedFirmware): DevFirmwareEntry =>
        storedFirmware === before ? { ...entry, status: 'finish' } : storedFirmware,
    ),
  );
  const isUsed = heldFirmware().some(({ fileName }) => fileName === before?.fileName);
  if (before && !isUsed) deleteFirmWareFile(before.fileName).catch((error) => console.log('old firmware stays', error));
};

/**
 * Downloads a firmware file to the phone, or its newer version: only from the cloud's own hosts, and only as a whole.
 * Throws with a text for the user.
 */
export const downloadFirmware = async (
  listEntry: DevFirmwareEntry,
  onProgress: (percent: number) => void,
  signal: AbortSignal,
) => {
  const { existFirmwareFile: _, ...entry } = newestOf(listEntry) as DevFirmwareEntry & { existFirmwareFile?: boolean };
  const { downloadUrl, fileName, fileSize } = entry;
  const target = firmwarePath(fileName);
  if (!isCloudAddress(downloadUrl)) throw new Error(I18n.t('experienceMgr.foreignHost'));
  // It is moved to its place only when it is complete.
  const path = `${files.cacheFolder}${fileName}`;
  const { done, stop } = files.download({
    url: downloadUrl,
    path,
    readTimeout: 30000,
    onProgress: (received) => onProgress(Math.min(100, Math.floor((received / fileSize) * 100))),
  });
  signal.addEventListener('abort', stop);
  try {
    const { statusCode, size } = await done.catch((error) => {
      console.log('firmware not fetched', error);
      return { statusCode: 0, size: 0 };
    });
    if (statusCode !== 200) throw new Error(I18n.t('experienceMgr.notFetched'));
    await checkFile(path, size, entry);
    await files.move(path, target);
  } catch (error) {
    await files.remove(path).catch(() => {});
    throw error;
  } finally {
    signal.removeEventListener('abort', stop);
  }
  keepFile(entry);
};
