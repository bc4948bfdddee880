/*
 * Lists prompts by name and opens the one whose row is pressed. `prompts` maps each name to a
 * function that draws the prompt from an open flag and a function that closes it. `PromptSamples`
 * holds the name of the open prompt and derives each flag by comparing names. To add a prompt, add
 * an entry to the table; the row follows from it. The answers are not acted on: where a handler is
 * given, it just closes the prompt.
 */
import { type ReactNode, useState } from 'react';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { AppUpdateModal } from '../feedback/AppUpdateModal';
import { EvaluateModal } from '../feedback/EvaluateModal';
import { ChooseProjectMethodOld } from '../network/ChooseProjectMethodOld';
import { MultiGatewayHandle } from '../network/MultiGatewayHandle';
import { ActionListSheet } from '../overlay/ActionListSheet';
import { HandOverQrBox } from '../overlay/HandOverQrBox';
import { InputDialog } from '../overlay/InputDialog';
import { ListPickerModal } from '../overlay/ListPickerModal';
import { LoadingModal } from '../overlay/LoadingModal';
import { PopUp } from '../overlay/PopUp';
import { PublishModal } from '../overlay/PublishModal';
import { RemotePushReceive } from '../overlay/RemotePushReceive';
import { SelectCheckSsidModal } from '../overlay/SelectCheckSsidModal';
import { getImage } from '../picture/getImage';
import { Picture } from '../picture/Picture';
import { Row } from '../screen/Row';
import { Rows } from '../screen/Rows';
import { ChooseProjectMethod } from '../spare/ChooseProjectMethod';
import WifiAccessTip from '../spare/WifiAccessTip';
import { words } from './words';

/**
 * The cast lets these records carry only a few fields of `DeviceRecord`. The compiler therefore
 * reports no missing ones, and a field that is read but not listed here is undefined. The second
 * record has no `aliasName`, so the list shows a device with a name and one without.
 */
const gateways = [
  { serialNumber: 'QKVUX1', productType: 'VUX', productClass: 'VU60W', aliasName: 'Lobby', localIp: '192.168.110.1' },
  { serialNumber: 'QKGAT2', productType: 'GATEWAY', productClass: 'KG20', localIp: '192.168.110.2' },
] as DeviceRecord[];

/**
 * Has to contain '02:00', which the list picker below names as its initial item.
 */
const hours = ['00:00', '01:00', '02:00', '03:00', '04:00', '05:00', '06:00', '07:00', '08:00'];

/** Each prompt is on the screen while `open` is true. */
const prompts: Record<string, (open: boolean, close: () => void) => ReactNode> = {
  // Confirming and cancelling both close the prompt, and the text typed into it is not read here.
  PopUp: (open, close) => (
    <PopUp
      visible={open}
      iconName="zhuyi"
      headTitle={words('Rename the access point?', '重命名无线 AP？')}
      isTextInput
      iptDefaultValue={words('Lobby', '大厅')}
      sureText={words('Rename', '重命名')}
      calcelText={words('Cancel', '取消')}
      isSureCallBack={close}
      isCancelCallBack={close}
    />
  ),
  LoadingModal: (open) => (
    <LoadingModal visible={open} backdropPressToClose isTimeOutCloseModal timeOut={3} countDown={30} />
  ),
  // This dialog is given no flag for its visibility, so it is mounted only while open; the `false`
  // in the other case renders nothing. Each opening mounts it anew, so state kept inside it does
  // not survive closing.
  InputDialog: (open, close) =>
    open && (
      <InputDialog
        title={words('Password of the device', '设备密码')}
        secureTextEntry
        tips={words('It stands under the device.', '见设备底部铭牌')}
        onCancel={close}
        onConfirm={close}
      />
    ),
  // Only closing is handled; the chosen hour is not passed back to this screen.
  ListPickerModal: (open, close) => (
    <ListPickerModal
      isOpen={open}
      initItem="02:00"
      modalTitle={words('Restart at', '重启时间')}
      dataList={hours}
      onCloseModal={close}
    />
  ),
  // `act` is the key of an action and `actName` the text for it. No handler is given for a choice,
  // only one for closing.
  ActionListSheet: (open, close) => (
    <ActionListSheet
      visible={open}
      onClosed={close}
      actList={[
        { act: 'rename', actName: words('Rename', '重命名') },
        { act: 'restart', actName: words('Restart', '重启') },
      ]}
    />
  ),
  // The button with `sureText` and closing by other means lead to the same `close`.
  HandOverQrBox: (open, close) => (
    <HandOverQrBox
      visible={open}
      headTitle={words('Let the customer scan this', '请客户扫码')}
      qrcodeUrl="https://pages.example/hand-over?id=204"
      sureText={words('Done', '完成')}
      isSureCallBack={close}
      closeCallBack={close}
    />
  ),
  SelectCheckSsidModal: (open, close) => (
    <SelectCheckSsidModal
      visible={open}
      isCertainSsid
      ssidName="@Tolvar-m3F20"
      system="android"
      onConfirm={close}
      onCancel={close}
    />
  ),
  // Makes nine numbered paragraphs: index 0 gives '1.' and index 8 gives '9.'. Both answers close
  // the prompt, so agreeing and disagreeing differ only in their text.
  PublishModal: (open, close) => (
    <PublishModal
      visible={open}
      title={words('User agreement', '用户协议')}
      content={Array.from({ length: 9 }, (_, index) =>
        words(`${index + 1}. What both sides may expect of each other.`, `${index + 1}. 双方的权利与义务。`),
      )}
      buttons={[
        { text: words('Disagree', '不同意'), onPress: close },
        { text: words('Agree', '同意'), onPress: close },
      ]}
    />
  ),
  // This entry fills the modal with notes and a link to details. The next one uses the same modal
  // with a picture and a `checkText` instead.
  AppUpdateModal: (open, close) => (
    <AppUpdateModal
      visible={open}
      notes={[words('Projects open faster.', '项目打开更快。'), words('Ports can be renamed.', '端口可重命名。')]}
      details={words('More about this version', '版本详情')}
      onDetails={close}
      onCancel={close}
      onConfirm={close}
    />
  ),
  'AppUpdateModal, with a picture': (open, close) => (
    <AppUpdateModal
      visible={open}
      activity={<Picture source={getImage('initAd')} style={{ width: 260 }} />}
      checkText={words('Do not show this again', '不再提示')}
      onCancel={close}
      onConfirm={close}
    />
  ),
  EvaluateModal: (open, close) => (
    <EvaluateModal isOpen={open} onClosed={close} title={words('How did you like it?', '您的评价')} />
  ),
  // The open flag goes in as `shareBegin` here. `callbackVideo` and `onClosed` both clear it.
  RemotePushReceive: (open, close) => (
    <RemotePushReceive shareBegin={open} isAwait="awaitNext" callbackVideo={close} onClosed={close} />
  ),
  // Takes the same two props as the entry after it, so the two components can be compared
  // directly.
  ChooseProjectMethod: (open, close) => <ChooseProjectMethod isOpen={open} onClosed={close} />,
  ChooseProjectMethodOld: (open, close) => <ChooseProjectMethodOld isOpen={open} onClosed={close} />,
  // `gateways` is a constant of the module, so the modal gets the same array at each render.
  MultiGatewayHandle: (open, close) => <MultiGatewayHandle visible={open} deviceList={gateways} onClose={close} />,
  // Starting, changing and cancelling all just close the tip.
  WifiAccessTip: (open, close) => (
    <WifiAccessTip visible={open} ssidName="Linden office" onCancel={close} onChange={close} onStart={close} />
  ),
};

/** Lists the dialogs and sheets that several areas use. A press on a row opens one. */
export function PromptSamples() {
  // Holds a key of `prompts`, or undefined while none is open. With one name for the whole list,
  // opening a prompt also takes the open flag from the one before.
  const [openName, setOpenName] = useState<string>();
  // `draw` is called for each row at each render, open or not, and its result goes into the row's
  // `right` slot. Prompts that take a flag thus stay mounted while closed and see it change. The
  // draw functions run inside this render, so they must not call hooks themselves.
  return (
    <Rows title={words('Prompts', '弹窗')}>
      {Object.entries(prompts).map(([name, draw]) => (
        <Row
          key={name}
          title={name}
          arrow={false}
          onPress={() => setOpenName(name)}
          right={draw(openName === name, () => setOpenName(undefined))}
        />
      ))}
    </Rows>
  );
}
