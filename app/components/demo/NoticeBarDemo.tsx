/*
 * Puts variants of two notice components below each other so that their looks can be compared.
 * Most bars share one text, which leaves mode, icon and action as the differences. The screen
 * keeps no state of its own.
 */
import { Colors } from '#/core/constants/Colors';
import { Iconfont } from '../icon/Iconfont';
import { NoticeBar } from '../kit/NoticeBar';
import { Notice } from '../screen/Notice';
import { Modal } from '../spare/Modal';
import { Toast } from '../spare/Toast';
import { DemoScreen } from './Sample';
import { words } from './words';

/** Shows notices of all colours, with and without a button. */
export default function NoticeBarDemo() {
  const text = words('The cloud is being renewed tonight from 2 to 4.', '云平台将于今晚 2 点至 4 点升级。');
  // Two sentences joined, for the bar with `marqueeProps` alone. A press on that bar opens an
  // alert with just the first sentence.
  const longText = `${text} ${words('Devices go on working without it.', '期间设备仍可正常工作。')}`;
  // Shared by three bars and by the action of the first `Notice`, so a press on any of them gives
  // the same notice.
  const showPressed = () => Toast.info(words('Pressed', '已点击'));
  // `icon` comes in three ways: left out, given as an element, and given as null. Null is not the
  // same as leaving it out, since a default value for a prop applies only to undefined. The first
  // `Notice` likewise leaves out its `tone`, while the other three name one.
  return (
    <DemoScreen title={words('Notices', '通知栏')}>
      <NoticeBar marqueeProps={{ loop: true }} onPress={() => Modal.alert('', text)}>
        {longText}
      </NoticeBar>
      <NoticeBar mode="closable" onPress={showPressed}>
        {text}
      </NoticeBar>
      <NoticeBar mode="closable" icon={<Iconfont name="guanyuwomen" size={20} color={Colors.functionOrange} />}>
        {text}
      </NoticeBar>
      <NoticeBar mode="link" onPress={showPressed}>
        {text}
      </NoticeBar>
      <NoticeBar mode="closable" icon={null}>
        {text}
      </NoticeBar>
      <NoticeBar mode="closable" action={words('Not again', '不再提示')}>
        {text}
      </NoticeBar>
      <NoticeBar mode="link" action={words('Look', '查看')} onPress={showPressed}>
        {text}
      </NoticeBar>
      <Notice
        text={words('Access point “Meeting room” is offline', '接入点“会议室”已离线')}
        action={words('Diagnose', '诊断')}
        onAction={showPressed}
      />
      <Notice tone="danger" text={words('The gateway is offline since 07:42', '网关自 07:42 起离线')} />
      <Notice tone="success" text={words('All devices have the newest version', '所有设备均为最新版本')} />
      <Notice tone="primary" text={words('Settings reach a device within a minute', '设置将在一分钟内下发到设备')} />
    </DemoScreen>
  );
}
