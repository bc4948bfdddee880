import { compareVersion } from '#/core/helpers/data';
import { fileSha256 } from '#/core/helpers/fileSha256';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { appInstaller } from '#/platform/appInstaller';
import { files } from '#/platform/files';
import { openLink } from '#/platform/links';
import { getAppVersion } from '#/platform/phone';
import { isCloudAddress } from '#/services/cloud/cloudAddress';
import { gethomeData } from '#/services/cloud/homeContent';

/** A version of the application, as the cloud's editors announce it. */
export type Release = {
  version?: string;
  /** What is new, one line each. */
  notes?: string[];
  /** The package, for phones that can install it themselves. */
  url?: string;
  /** In hexadecimal digits. */
  sha256?: string;
  /** The application's page in the store. */
  storeUrl?: string;
  /** The test version. */
  beta?: Release;
};

/** `success` false: the cloud didn't answer, so it is unknown whether there is a new version. */
export type Update = Release & { hasNew: boolean; success: boolean; msg?: string };

/** Checks whether there is a newer version, and returns its data. */
export const checkKorimoUpdate = async ({ beta = false } = {}): Promise<Update> => {
  try {
    const before = store.getState().app.homeData;
    await gethomeData();
    const { homeData } = store.getState().app;
    if (homeData === before) return { hasNew: false, success: false, msg: I18n.t('common.noAccess') };
    const announcement: Release = homeData?.upgradeControl ?? {};
    const release = (beta ? announcement.beta : announcement) ?? {};
    const hasNew = !!release.version && compareVersion(release.version, getAppVersion()) > 0;
    return { ...release, hasNew, success: true };
  } catch (error) {
    return { hasNew: false, success: false, msg: (error as Error).message };
  }
};

/** Trusts HTTPS, and the cloud that development uses. */
const isTrusted = (url: string) => url.startsWith('https://') || isCloudAddress(url);

export type Progress = (percent: number) => void;

/**
 * Installs a version of the application: downloads its package and hands that to the phone, which accepts only the
 * running version's signature. If the phone can't install packages, opens the application's store page. Throws and
 * installs nothing if `signal` is aborted.
 */
export const installRelease = async (
  { version = '', url = '', sha256: announcedHash = '', storeUrl }: Release,
  onProgress: Progress,
  signal?: AbortSignal,
) => {
  if (!appInstaller.canInstall) {
    if (!storeUrl?.startsWith('https://')) throw new Error(I18n.t('update.noStore'));
    return openLink(storeUrl);
  }
  if (!isTrusted(url) || !/^[0-9a-f]{64}$/i.test(announcedHash)) throw new Error(I18n.t('update.unsafe'));
  const path = `${files.cacheFolder}update-${version.replace(/[^\w.]/g, '')}.apk`;
  const { done, stop } = files.download({
    url,
    path,
    progressStep: 1,
    onProgress: (received, total) => total && onProgress(Math.floor((received / total) * 100)),
  });
  signal?.addEventListener('abort', stop);
  try {
    const { statusCode, size } = await done;
    if (statusCode !== 200) throw new Error(I18n.t('update.notFetched'));
    if ((await fileSha256(path, size)) !== announcedHash.toLowerCase()) throw new Error(I18n.t('update.damaged'));
    if (signal?.aborted) throw new Error('The installation was called off');
  } catch (error) {
    await files.remove(path).catch(() => {});
    throw error;
  }
  await appInstaller.install(path);
};
