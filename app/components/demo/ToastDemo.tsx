/*
 * Opens a different toast from each button. Toasts opened with a duration of 0 are taken down by
 * the key that the call returned, either by a timer or by an answer in a dialog. Leaving the
 * screen clears the started timers and removes the toast whose key was stored last.
 */
import { useEffect, useRef } from 'react';
import { Button } from '../kit/Button';
import { Modal } from '../spare/Modal';
import { Portal } from '../spare/Portal';
import { Toast } from '../spare/Toast';
import { DemoScreen, Sample } from './Sample';
import { words } from './words';

/** Shows short messages, some of which block the screen. Those that stay up are removed when the user leaves. */
export default function ToastDemo() {
  const timers = useRef(new Set<ReturnType<typeof setTimeout>>());
  const openKey = useRef(0);
  useEffect(() => {
    // The set stays the same object, so the cleanup also sees timers that are added later.
    const startedTimers = timers.current;
    return () => {
      // Clearing a timer that has already fired does nothing, so finished ones can stay in the
      // set.
      startedTimers.forEach(clearTimeout);
      Portal.remove(openKey.current);
    };
  }, []);
  const removeAfter = (ms: number, key: number, onRemoved?: () => void) => {
    openKey.current = key;
    const remove = () => {
      Portal.remove(key);
      onRemoved?.();
    };
    timers.current.add(setTimeout(remove, ms));
  };
  // The first toast opens at once, because arguments are evaluated before the call. After 3000 ms
  // it is removed, and the callback opens the second.
  const load = () =>
    removeAfter(3000, Toast.loading(words('Reading the settings', '正在读取设置'), 0), () =>
      Toast.loading(words('Almost there', '即将完成'), 2),
    );
  const loadAndAsk = () => {
    const key = Toast.loading(words('Reading the settings', '正在读取设置'), 0);
    // Stored now because no timer runs until the user answers. If he leaves before that, the
    // cleanup can still remove this toast.
    openKey.current = key;
    const stop = () => Portal.remove(key);
    Modal.alert(words('Go on?', '是否继续？'), '', [
      { text: words('Stop', '停止'), onPress: stop },
      { text: words('Go on', '继续'), onPress: () => removeAfter(2000, key) },
    ]);
  };
  const showForFiveSeconds = () => removeAfter(5000, Toast.info(words('Up for five seconds', '显示五秒'), 0));
  return (
    <DemoScreen title={words('Toasts', '轻提示')}>
      <Sample>
        <Button onPress={() => Toast.info(words('Nothing can be pressed now', '此时无法点击'), 1, undefined, true)}>
          {words('Over a mask', '带遮罩')}
        </Button>
        <Button onPress={() => Toast.show(words('Copied', '已复制'))}>{words('A text', '纯文本')}</Button>
        <Button onPress={() => Toast.success(words('Saved', '保存成功'), 1)}>{words('Success', '成功')}</Button>
        <Button onPress={() => Toast.fail(words('The gateway did not answer', '网关未响应'))}>
          {words('Failure', '失败')}
        </Button>
        <Button onPress={load}>{words('Loading, then once more', '加载后再次加载')}</Button>
        <Button onPress={loadAndAsk}>{words('Loading that asks', '加载时提问')}</Button>
        <Button onPress={showForFiveSeconds}>{words('Until it is removed', '直到被移除')}</Button>
      </Sample>
    </DemoScreen>
  );
}
