import { useContext } from 'react';
import { showByKey } from '../overlay/ask';
import { LayerContext } from '../overlay/layer';
import { Surface } from '../overlay/Surface';
import { ToastBox, type ToastText } from '../overlay/ToastBox';
import { bareDialog } from '../theme';
import { Toast as PlainToast } from './OverlayToast';

const toastOf = (text: string, seconds = 2, options?: Partial<ToastText>) => ({
  text,
  duration: seconds * 1000,
  ...options,
});

function BlockingToast({ entry, close }: { entry: ToastText; close: () => void }) {
  const { leaving } = useContext(LayerContext);
  return (
    <Surface backdropOpacity={0} label={entry.text} style={bareDialog}>
      <ToastBox entry={entry} leaving={leaving} close={close} />
    </Surface>
  );
}

/** Blocks the screen below. It is shown among the dialogs, so that a later question appears above it. */
const showBlocking = (entry: ToastText) =>
  showByKey({ kind: 'element', render: (close) => <BlockingToast entry={entry} close={close} /> });

/** Short messages. Durations are in seconds; 0 keeps one until `Portal.remove` is given its key. */
export const Toast = {
  info: (text: string, seconds?: number, onClosed?: () => void, mask = false) =>
    (mask ? showBlocking : PlainToast.show)(toastOf(text, seconds, { onClosed })),
  success: (text: string, seconds?: number) => PlainToast.show(toastOf(text, seconds, { icon: 'zhengque' })),
  fail: (text: string, seconds?: number) => PlainToast.show(toastOf(text, seconds, { icon: 'cuowu' })),
  /** Nothing can be pressed while it is up. */
  loading: (text: string, seconds?: number, onClosed?: () => void) =>
    showBlocking(toastOf(text, seconds, { icon: 'loading', onClosed })),
  /** The duration is in milliseconds here. */
  show: (text: string, { duration = 2000 }: { duration?: number } = {}) => PlainToast.show({ text, duration }),
};
