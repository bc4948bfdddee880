import { overlays } from '#/core/overlays';
import { showByKey } from './ask';
import type { ToastEntry } from './ToastBox';

type Options = Partial<Pick<ToastEntry, 'text' | 'duration' | 'position' | 'icon'>>;

const defaultDuration = 3000;
const defaultPosition = 'center';

const show = (given?: Options) => {
  const { duration, text = '', position = defaultPosition, icon } = typeof given === 'object' ? given : {};
  const entry: ToastEntry = {
    kind: 'toast',
    text,
    position,
    icon,
    duration: typeof duration === 'number' ? duration : defaultDuration,
  };
  return showByKey(entry);
};

const marked =
  (icon?: string) =>
  (text: string, duration = defaultDuration, position: ToastEntry['position'] = defaultPosition) =>
    show({ text, duration, position, icon });

/** Short messages; durations are in milliseconds. Each gives the key for `hide`. */
export const Toast = {
  defaultDuration,
  defaultPosition,
  show,
  hide: (key: number) => overlays.close(key),
  message: marked(),
  success: marked('zhengque'),
  fail: marked('cuowu'),
};
