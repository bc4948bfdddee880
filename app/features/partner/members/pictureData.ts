/*
 * Reads a picture's file as base64 and puts the data URL's head before it, with JPEG as the type
 * if none is given.
 */
import type { UploadPicture } from '#/components/media/ImageUploader';
import { I18n } from '#/core/text/I18n';
import { files } from '#/platform/files';

/** Returns a picture as a data URL. */
export const pictureData = async ({ uri, mime }: UploadPicture): Promise<string> => {
  try {
    return `data:${mime || 'image/jpeg'};base64,${await files.readBase64(uri)}`;
  } catch (error) {
    // The cause is logged here because the new error carries just the translated text.
    console.log('picture not read', error);
    throw new Error(I18n.t('Partner.imageError'));
  }
};
