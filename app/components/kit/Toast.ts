import { showByKey } from '../overlay/ask';
import type { ToastEntry } from '../overlay/ToastBox';

const SECONDS = 2;

const put = (text: string, seconds = SECONDS, more?: Partial<ToastEntry>) => {
  const entry: ToastEntry = { kind: 'toast', text, position: 'center', duration: seconds * 1000, ...more };
  return showByKey(entry);
};

/** Short messages. Durations are in seconds; 0 keeps one until `Portal.remove` is given its key. */
export const Toast = {
  info: (text: string, seconds?: number, onClosed?: () => void, mask = false) =>
    put(text, seconds, { onClosed, blocking: mask }),
  success: (text: string, seconds?: number) => put(text, seconds, { icon: 'zhengque' }),
  fail: (text: string, seconds?: number) => put(text, seconds, { icon: 'cuowu' }),
  /** Nothing can be pressed while it is up. */
  loading: (text: string, seconds?: number, onClosed?: () => void) =>
    put(text, seconds, { icon: 'loading', blocking: true, onClosed }),
  /** The duration is in milliseconds here. */
  show: (text: string, { duration }: { duration?: number } = {}) =>
    put(text, duration === undefined ? undefined : duration / 1000),
};
