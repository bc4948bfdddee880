import { I18n } from '#/core/text/I18n';
import { requestPermission } from '#/platform/phone';
import { position } from '#/platform/position';

/** Returns the user's place, in words. */
export const findPlace = async (): Promise<string> => {
  const { success, msg } = await requestPermission({ type: 'location', tipTextPre: I18n.t('Workshop.locate') });
  if (!success) throw new Error(msg);
  return position.readPlace().catch((error) => {
    console.log('place not read', error);
    throw new Error(I18n.t('Workshop.notLocated'));
  });
};
