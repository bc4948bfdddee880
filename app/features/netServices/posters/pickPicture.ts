import { pickPictures, tellPictureFault } from '#/components/media/pickPictures';
import { tell } from '#/components/overlay/tell';
import { commonDelay } from '#/core/helpers/time';
import type { EventRecord } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import { requestPermission } from '#/platform/phone';
import type { PosterPicture } from './Poster';

const MAX_PICTURE_BYTES = 15 * 1024 * 1024;

/**
 * Lets the user choose a picture from his phone, and returns it; undefined if he chose none. If he doesn't allow the
 * access, or the picture is unsuitable, tells him why. `purpose`: what the request for access says.
 */
export const pickPicture = async (
  event: EventRecord<never>,
  purpose: string,
  target: NetworkTarget,
): Promise<PosterPicture | undefined> => {
  trackEvent(event, undefined, target);
  const { success, msg } = await requestPermission({ type: 'pictures', tipTextPre: purpose });
  // Messages wait until the system's own dialog has closed.
  if (!success) {
    await commonDelay(500);
    return tell('common.notice', msg) as undefined;
  }
  try {
    const words = { noPicture: I18n.t('common.uploadPictureRule1'), tooLarge: I18n.t('scanConnectWifi.tooLarge') };
    const [picture] = await pickPictures({ sizeLimit: MAX_PICTURE_BYTES, words });
    return picture && { path: picture.uri };
  } catch (error) {
    await tellPictureFault(error as Error);
  }
};
