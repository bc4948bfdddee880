import { pickPictures } from '#/components/media/pickPictures';
import { toast } from '#/core/helpers/toast';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { readQrFromPicture } from '#/platform/camera';
import { PICK_INVALID, type PickedImage } from '#/platform/imagePicker';
import { requestPermission } from '#/platform/phone';

const MAX_PICTURE_BYTES = 15 * 1024 * 1024;
const TIP_MS = 3000;

const choosePicture = async (): Promise<PickedImage | undefined> => {
  try {
    const words = { noPicture: I18n.t('scanQrCode.onlyPicture'), tooLarge: I18n.t('scanConnectWifi.tooLarge') };
    return (await pickPictures({ sizeLimit: MAX_PICTURE_BYTES, words }))[0];
  } catch (error) {
    const { message } = error as Error;
    trackEvent(eventRecords.evUploadImageError, message);
    toast.showCenterTips(message === PICK_INVALID ? I18n.t('deliveryReport.fileNotFound') : message, TIP_MS);
  }
};

/**
 * Returns the text of the code in a picture that the user chooses, null if it holds none, or undefined without a
 * picture.
 */
export const codeFromPicture = async (): Promise<string | null | undefined> => {
  const { success, msg } = await requestPermission({ type: 'pictures', tipTextPre: I18n.t('scanQrCode.title') });
  if (!success) return void toast.showCenterTips(msg, TIP_MS);
  const picture = await choosePicture();
  return picture && readQrFromPicture(picture.uri).catch(() => null);
};
