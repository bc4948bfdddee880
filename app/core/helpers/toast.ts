import { type OverlayEntry, overlays } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';

const at =
  (position: 'top' | 'center' | 'bottom') =>
  (text?: string | null, duration?: number | '' | null): void => {
    const entry: OverlayEntry = {
      kind: 'toast',
      text: text || I18n.t('common.unknownError'),
      position,
      duration: duration || 2000,
    };
    const same = overlays.list().find(({ entry: shown }) => {
      return shown.kind === 'toast' && shown.text === entry.text && shown.position === position;
    });
    // Said again, a message stays up for longer.
    if (same) overlays.update(same.id, entry);
    else overlays.show(entry);
  };

/** Short messages that pass by themselves. */
export const toast = {
  show: at('bottom'),
  showTopTips: at('top'),
  showCenterTips: at('center'),
};
