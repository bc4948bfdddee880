import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { errorMessage, isRefusal, textOf } from './DeviceError';
import { deviceCommand, type Host, type Sid } from './deviceCommand';
import { shellLine } from './systemShell';

/** A device keeps an uploaded image here until it has installed it. */
const IMAGE_PATH = '/tmp/firmware.img';

const findImage = deviceCommand((host: Host, sid: Sid, sn?: string, slow?: boolean) => ({
  ...shellLine(
    [sn ?? null],
    () => `if [ -f ${IMAGE_PATH} ]; then   echo "netbrideupgrading"; else   echo "netbrideunupgrade"; fi`,
  ),
  host,
  sid,
  slow,
  form: 'guarded',
}));

/** `success`: don't upload an image now, for the reason in `message`. */
export const isDeviceUpgrading = async (host: Host, sid: Sid, sn?: string, slow?: boolean) => {
  try {
    const success = `${await findImage(host, sid, sn, slow)}`.includes('netbrideupgrading');
    return { success, message: success ? I18n.t('utils.devUpgrading') : '' };
  } catch (error) {
    if (isRefusal(error)) return { success: false, message: '' };
    const { kind, origin } = error as { kind?: string; origin?: unknown };
    return { success: true, message: kind === 'offline' ? I18n.t('utils.wrongNetTryLater') : errorMessage(origin) };
  }
};

type Installation = { isPersist: true; isPykAll?: boolean; path: string };

const installCommand = (furtherParams?: { isPykAll: boolean }) =>
  deviceCommand({
    path: 'system',
    method: 'upgradeConfirm',
    params: { isPersist: true, ...furtherParams, path: IMAGE_PATH } satisfies Installation,
    once: true,
    form: 'guarded',
    expired: false,
    failureText: (error) => sentences(I18n.t('utils.upgradeDevFail'), textOf(error)),
    result: () => true,
  });

/** Installs the uploaded image. Check before the upload that it is complete and made for this model. */
export const upgradeDevice = installCommand();
/** Installs the uploaded image on all wireless bridges of the network. */
export const upgradePykDevice = installCommand({ isPykAll: true });
