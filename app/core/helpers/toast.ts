import { overlays } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';

const at =
  (position: 'top' | 'center' | 'bottom') =>
  (text?: string | null, duration?: number | '' | null): void => {
    overlays.show({
      kind: 'toast',
      text: text || I18n.t('common.unknownError'),
      position,
      duration: duration || 2000,
    });
  };

/** Short messages that pass by themselves. */
export const toast = {
  show: at('bottom'),
  showTopTips: at('top'),
  showCenterTips: at('center'),
};
