/*
 * Captures a drawn poster as an image and hands it, with a file name, to `saveDrawn`.
 */
import type { RefObject } from 'react';
import type { View } from 'react-native';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { platformName } from '#/platform/phone';
import { captureView } from '#/platform/screenshot';
import { saveDrawn } from '../saveDrawn';

type ViewRef = RefObject<View | null>;

/**
 * Both the file's extension and the captured format come from this value, so they can't differ.
 */
const format = platformName === 'android' ? 'jpg' : 'png';

export const capturePoster = (poster: ViewRef) => captureView(poster, { format });

/** Saves the poster that is drawn in `poster` to the phone's album. */
export const useSavePoster = (poster: ViewRef, onDone?: (isSaved: boolean) => void) =>
  useWrite(
    () => saveDrawn(`wifi-poster.${format}`, () => capturePoster(poster)),
    [],
    (isSaved) => {
      if (isSaved) toast.success(I18n.t('scanConnectWifi.posterSaved'), 2000);
      // Runs for false as well, so the caller also learns of a poster that wasn't saved.
      onDone?.(isSaved);
    },
  );
