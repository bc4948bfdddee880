import { overlays, type ToastEntry } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';

/** Shows a message and returns its key. A message that is already on screen stays longer. */
export const showToast = (entry: ToastEntry): number => {
  const same = overlays.list().find(({ entry: shown }) => {
    return shown.kind === 'toast' && shown.text === entry.text && shown.position === entry.position;
  });
  if (same) overlays.update(same.id, entry);
  else overlays.show(entry);
  return same?.id ?? overlays.list().at(-1)?.id ?? 0;
};

const toastAt =
  (position: ToastEntry['position']) =>
  (text?: string | null, duration?: number | '' | null): void => {
    showToast({ kind: 'toast', text: text || I18n.t('common.unknownError'), position, duration: duration || 2000 });
  };

const withSign =
  (icon: string) =>
  (text: string, duration = 3000): void => {
    showToast({ kind: 'toast', text, position: 'center', duration, icon });
  };

/** Short messages that disappear by themselves. Durations are in milliseconds. */
export const toast = {
  show: toastAt('bottom'),
  showTopTips: toastAt('top'),
  showCenterTips: toastAt('center'),
  success: withSign('zhengque'),
  fail: withSign('cuowu'),
};
