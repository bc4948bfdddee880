/*
 * Completes toast options with defaults and passes them to `showToast`. The three ready-made kinds
 * differ only in their icon and all go through `show`.
 */
import { showToast } from '#/core/helpers/toast';
import { overlays, type ToastEntry } from '#/core/overlays';

type Options = Partial<Omit<ToastEntry, 'kind'>>;

const defaultDuration = 3000;
const defaultPosition = 'center';

const show = (options?: Options) => {
  // `duration` is taken out first, so that an undefined one falls back to 3000 instead of
  // overwriting the default in the spread below.
  const { duration, ...others } = typeof options === 'object' ? options : {};
  const entry: ToastEntry = {
    kind: 'toast',
    text: '',
    position: defaultPosition,
    duration: typeof duration === 'number' ? duration : defaultDuration,
    ...others,
  };
  return showToast(entry);
};

/**
 * The first call fixes the icon, the second shows the text; `message` has no icon.
 */
const showWithIcon =
  (icon?: string) =>
  (text: string, duration = defaultDuration, position: ToastEntry['position'] = defaultPosition) =>
    show({ text, duration, position, icon });

/** Short messages; durations are in milliseconds. Each returns its key for `hide`. */
export const Toast = {
  defaultDuration,
  defaultPosition,
  show,
  hide: (key: number) => overlays.close(key),
  message: showWithIcon(),
  success: showWithIcon('zhengque'),
  fail: showWithIcon('cuowu'),
};
