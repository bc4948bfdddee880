import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { Button } from '../kit/Button';
import { NoticeBar } from '../kit/NoticeBar';
import { ModalSheet } from '../overlay/ModalSheet';
import { SheetHead } from '../overlay/SheetHead';
import { Notice } from '../screen/Notice';
import { Row } from '../screen/Row';
import { Rows } from '../screen/Rows';
import { StatusBadge } from '../screen/StatusBadge';
import { space, type Tone, type as texts } from '../theme';
import { sortGateways } from './sortGateways';

type Props = {
  /** The devices at the network's exit. */
  deviceList?: DeviceRecord[] | null;
  network?: NetworkRecord | null;
  type?: string;
  title?: string;
  explainText?: string;
  rightIcon?: boolean;
  /** If given, only the sheet is shown; else also a bar that opens it. */
  visible?: boolean;
  /** What the user can't do while there are several gateways. */
  btnType?: 'lanConfig' | 'wanConfig' | 'trafficConfig' | 'natTraversal';
  showWarnBar?: boolean;
  onClose?: () => void;
  onRefreshFunc?: () => void;
};

const isOffline = ({ onlineStatus }: DeviceRecord) => ['OFF', 'NEVER_ONLINE'].includes(onlineStatus);

type Advice = { text: string; tone: Tone };

/**
 * Returns what to do with a device, so that a single one stays at the network's exit. `onlineDevices`: those that
 * count; `gateways`: those of them that can become the controller of the one that stays.
 */
const adviceFor = (device: DeviceRecord, onlineDevices: DeviceRecord[], gateways: DeviceRecord[]): Advice => {
  if (isOffline(device)) return { text: I18n.t('common.offline'), tone: 'danger' };
  // It may have replaced the offline ones, so it gets no advice.
  if (onlineDevices.length < 2) return { text: I18n.t('common.online'), tone: 'success' };
  const stayingDevice = gateways[0] ?? onlineDevices[0];
  if (device === stayingDevice) return { text: I18n.t('mixScene.stays'), tone: 'success' };
  if (gateways.includes(device)) return { text: I18n.t('mixScene.makeController'), tone: 'primary' };
  return { text: I18n.t('topoFind.remove'), tone: 'warning' };
};

/**
 * Warns that a network has several gateways, although only one may connect it to the Internet. A press opens a sheet
 * that lists them and says what to do with each.
 */
export function MultiGatewayHandle({
  deviceList,
  network,
  title = I18n.t('mixScene.setEgressTitle'),
  explainText,
  rightIcon,
  visible,
  btnType,
  showWarnBar = visible === undefined,
  onClose,
  onRefreshFunc,
}: Props) {
  const [isOpen, setOpen] = useState(false);
  const devices = deviceList ?? [];
  const onlineDevices = devices.filter((device) => !isOffline(device));
  const { setACList, isWIMExist, step } = sortGateways(onlineDevices, network);
  const isMain = ({ serialNumber }: DeviceRecord) =>
    network?.masterList?.some((master) => master.serialNumber === serialNumber);
  // On site, the phone only reaches main devices. If all gateways are such, each can be set up from its own Wi-Fi.
  const canSetUpEach = (btnType === 'lanConfig' || btnType === 'wanConfig') && devices.every(isMain);
  const close = () => {
    setOpen(false);
    onClose?.();
  };
  return (
    <>
      {showWarnBar ? (
        <NoticeBar mode={rightIcon ? 'link' : undefined} onPress={() => setOpen(true)}>
          {title}
        </NoticeBar>
      ) : null}
      <ModalSheet isOpen={visible ?? isOpen} position="bottom" onDismiss={close} label={title}>
        <SheetHead title={title} onClose={close} />
        <View style={styles.body}>
          <Text style={styles.text}>
            {sentences(
              explainText || I18n.t(btnType ? `mixScene.needsOneExit_${btnType}` : 'mixScene.needsOneExit'),
              canSetUpEach && I18n.t('mixScene.onSiteEach'),
            )}
          </Text>
          <Rows style={styles.rows}>
            {devices.map((device) => {
              const { text, tone } = adviceFor(device, onlineDevices, setACList);
              return (
                <Row
                  key={device.serialNumber}
                  icon="gateway_new"
                  title={device.aliasName || device.productClass}
                  note={[device.aliasName && device.productClass, device.localIp].filter(Boolean).join(' · ')}
                  right={<StatusBadge text={text} tone={tone} />}
                />
              );
            })}
          </Rows>
          {onlineDevices.length < devices.length ? <Notice text={I18n.t('mixScene.offlineGateway')} /> : null}
          {onlineDevices.length > 1 ? <Text style={styles.text}>{I18n.t(`mixScene.${step}`)}</Text> : null}
          {isWIMExist ? <Notice text={I18n.t('mixScene.homeRouterTip')} /> : null}
          <Button
            type="primary"
            onPress={() => {
              close();
              onRefreshFunc?.();
            }}
          >
            {I18n.t(onRefreshFunc ? 'mixScene.checkAgain' : 'qsModalBox2.know')}
          </Button>
        </View>
      </ModalSheet>
    </>
  );
}

const styles = StyleSheet.create({
  body: { padding: space.l, paddingTop: 0, gap: space.l },
  text: { ...texts.text, color: Colors.text2 },
  rows: { borderWidth: 1, borderColor: Colors.line2, borderRadius: 15 },
});
