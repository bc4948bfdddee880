import { overlays, type ToastEntry } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';

/** Shows a message and returns its key. A message that is already on screen stays longer. */
export const showToast = (entry: ToastEntry): number => {
  const sameToast = overlays.list().find(({ entry: otherEntry }) => {
    return otherEntry.kind === 'toast' && otherEntry.text === entry.text && otherEntry.position === entry.position;
  });
  if (sameToast) overlays.update(sameToast.id, entry);
  else overlays.show(entry);
  return sameToast?.id ?? overlays.list().at(-1)?.id ?? 0;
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
