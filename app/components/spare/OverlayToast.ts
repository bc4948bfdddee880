import { showToast } from '#/core/helpers/toast';
import { overlays, type ToastEntry } from '#/core/overlays';

type Options = Partial<Omit<ToastEntry, 'kind'>>;

const defaultDuration = 3000;
const defaultPosition = 'center';

const show = (given?: Options) => {
  const { duration, ...options } = typeof given === 'object' ? given : {};
  const entry: ToastEntry = {
    kind: 'toast',
    text: '',
    position: defaultPosition,
    duration: typeof duration === 'number' ? duration : defaultDuration,
    ...options,
  };
  return showToast(entry);
};

const marked =
  (icon?: string) =>
  (text: string, duration = defaultDuration, position: ToastEntry['position'] = defaultPosition) =>
    show({ text, duration, position, icon });

/** Short messages; durations are in milliseconds. Each returns its key for `hide`. */
export const Toast = {
  defaultDuration,
  defaultPosition,
  show,
  hide: (key: number) => overlays.close(key),
  message: marked(),
  success: marked('zhengque'),
  fail: marked('cuowu'),
};
