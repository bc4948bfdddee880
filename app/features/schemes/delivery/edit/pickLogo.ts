import { pickPictures } from '#/components/media/pickPictures';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { PICK_INVALID, type PickedImage } from '#/platform/imagePicker';
import { requestPermission } from '#/platform/phone';

const MAX_LOGO_BYTES = 1024 * 1024;
const MAX_LOGOS = 1;

/**
 * Lets the user pick a picture for the report's logo. Returns undefined if he cancels. Throws if the picture can't be
 * used, for instance because it is too large.
 */
export const pickLogo = async (network: NetworkRecord): Promise<PickedImage | undefined> => {
  const { success, msg } = await requestPermission({
    type: 'pictures',
    tipTextPre: I18n.t('deliveryReport.uploadLogo'),
  });
  if (!success) throw new Error(msg);
  trackEvent(eventRecords.evUploadDeliveryReportLogo, undefined, { network });
  const words = {
    tooMany: I18n.t('deliveryReport.logoLimitTip', { limitsEn: MAX_LOGOS }),
    noPicture: I18n.t('deliveryReport.onlyPicture'),
    tooLarge: I18n.t('deliveryReport.notOutOf1Mb'),
  };
  try {
    const [picture] = await pickPictures({ sizeLimit: MAX_LOGO_BYTES, most: MAX_LOGOS, words });
    return picture;
  } catch (error) {
    const { message } = error as Error;
    trackEvent(eventRecords.evUploadImageError, message);
    throw message === PICK_INVALID ? new Error(I18n.t('deliveryReport.fileNotFound')) : error;
  }
};
