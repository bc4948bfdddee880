import type { RefObject } from 'react';
import type { View } from 'react-native';
import { maySave } from '#/components/media/downloadImgCommon';
import { Toast } from '#/components/overlay/Toast';
import { I18n } from '#/core/text/I18n';
import { useWrite } from '#/core/useWrite';
import { saveToAlbum } from '#/platform/album';
import { files } from '#/platform/files';
import { platformName } from '#/platform/phone';
import { captureView } from '#/platform/screenshot';

type Place = RefObject<View | null>;

const format = platformName === 'android' ? 'jpg' : 'png';

export const capturePoster = (poster: Place) => captureView(poster, { format });

/** Puts the poster that is drawn there into the phone's album. */
export const useSavePoster = (poster: Place, onDone?: (isSaved: boolean) => void) =>
  useWrite(
    async () => {
      if (!(await maySave())) return false;
      const path = `${files.documentFolder}wifi-poster.${format}`;
      await files.writeBase64(path, await files.readBase64(await capturePoster(poster)));
      await saveToAlbum(path);
      return true;
    },
    [],
    (isSaved) => {
      if (isSaved) Toast.success(I18n.t('scanConnectWifi.posterSaved'), 2000);
      onDone?.(isSaved);
    },
  );
