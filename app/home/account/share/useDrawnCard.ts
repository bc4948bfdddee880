import { useRef } from 'react';
import type { View } from 'react-native';
import { maySave } from '#/components/media/downloadImgCommon';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { saveToAlbum } from '#/platform/album';
import { captureView } from '#/platform/screenshot';
import { share } from '#/platform/sharing';

/**
 * Returns `card`, a reference for a card on the screen, and two writes that take a picture of it: `saving` stores it in
 * the phone's album, `sending` shares it under `title`.
 */
export const useDrawnCard = (title: string) => {
  const card = useRef<View>(null);
  const saving = useWrite(
    async () => {
      const isAllowed = await maySave();
      if (isAllowed) await saveToAlbum(await captureView(card, { format: 'png' }));
      return isAllowed;
    },
    [],
    (isSaved) => {
      if (isSaved) toast.success(I18n.t('shareHomeApp.saved'));
    },
  );
  const sending = useWrite(
    async () => void (await share({ title, file: await captureView(card, { format: 'png' }), mime: 'image/png' })),
    [],
  );
  return { card, saving, sending };
};
