/*
 * Offers a button for each kind of dialog, from a plain message to a question, a text prompt and a
 * loading indicator. The functions above the component open them by calls, so the screen needs no
 * state and renders no dialog itself. The answers have no effect beyond a notice.
 */
import { Button } from '../kit/Button';
import { Dialog } from '../overlay/Dialog';
import { Loading } from '../overlay/Loading';
import { Modal } from '../spare/Modal';
import { Toast } from '../spare/Toast';
import { DemoScreen, Sample } from './Sample';
import { words } from './words';

/**
 * Only the second answer has a handler. `void` drops what `Toast.success` returns, so the handler
 * returns nothing.
 */
const askRestart = () =>
  Modal.alert(
    words('Restart the gateway?', '重启网关？'),
    words('All 137 clients lose their connection for about two minutes.', '137 个终端将断网约两分钟。'),
    [
      { text: words('Cancel', '取消') },
      { text: words('Restart', '重启'), onPress: () => void Toast.success(words('Restarting', '正在重启')) },
    ],
  );

/**
 * Neither answer has a handler, so nothing is deleted. The 'danger' style marks the second one.
 */
const askDeletion = () =>
  Modal.alert(
    words('Delete this Wi-Fi?', '删除该 Wi-Fi？'),
    words('Its clients lose their connection at once.', '其终端将立即断开连接。'),
    [{ text: words('Cancel', '取消') }, { text: words('Delete', '删除'), style: 'danger' }],
  );

/**
 * Three answers instead of two, with the last marked by the 'cancel' style. None has a handler.
 */
const askWayToAdd = () =>
  Modal.alert(words('How should it be added?', '如何添加？'), '', [
    { text: words('Scan its code', '扫描二维码') },
    { text: words('Enter its serial number', '输入序列号') },
    { text: words('Cancel', '取消'), style: 'cancel' },
  ]);

/**
 * `kind` chooses the title and the starting text and is also passed on to the prompt. With
 * 'default' the text starts as 'Lobby'.
 */
const askText = (kind: 'default' | 'secure-text') =>
  Modal.prompt(
    kind === 'default' ? words('Rename', '重命名') : words('Device password', '设备密码'),
    words('One line, told back in a notice', '输入一行文字，将以提示显示'),
    (text) => void Toast.info(text),
    kind,
    kind === 'default' ? words('Lobby', '大厅') : '',
  );

/**
 * `modal` is passed through unchanged; the buttons below call this once with true and once with
 * false.
 */
const showLoading = (modal: boolean) => {
  Loading.show({ text: words('Applying the settings', '正在应用设置'), modal });
  // The timer is not tied to the screen, so `Loading.hide` is called even if the user has left by
  // then. It is passed without its object and so is called without `Loading` as `this`.
  setTimeout(Loading.hide, 2000);
};

/** Opens dialogs of all kinds. */
export default function ModalDemo() {
  // The first three functions take no parameters and can be handlers directly. `askText` and
  // `showLoading` need an argument, so they are wrapped; otherwise they would receive the press
  // event.
  return (
    <DemoScreen title={words('Dialogs', '对话框')}>
      <Sample>
        <Button onPress={askRestart}>{words('A question', '确认')}</Button>
        <Button onPress={askDeletion}>{words('A dangerous one', '危险操作')}</Button>
        <Button onPress={askWayToAdd}>{words('Several answers', '多个选项')}</Button>
        <Button onPress={() => Dialog.alert(words('The settings were saved.', '设置已保存。'))}>
          {words('A message', '消息')}
        </Button>
        <Button onPress={() => askText('default')}>{words('Ask for a text', '输入文本')}</Button>
        <Button onPress={() => askText('secure-text')}>{words('Ask for a password', '输入密码')}</Button>
        <Button onPress={() => showLoading(true)}>{words('Wait for two seconds', '等待两秒')}</Button>
        <Button onPress={() => showLoading(false)}>{words('Wait, and go on', '等待时可继续操作')}</Button>
      </Sample>
    </DemoScreen>
  );
}
