import { useState } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { Button } from '../kit/Button';
import { NoticeBar } from '../kit/NoticeBar';
import { ModalSheet } from '../overlay/ModalSheet';
import { SheetHead } from '../overlay/SheetHead';
import { space, type as texts } from '../theme';
import { KumaDeviceWithTip } from './MixPictures';

type Props = {
  text?: string;
  rightIcon?: boolean;
  /** The tool that shows it, for the statistics. */
  type?: string;
  title?: string;
  explainText?: string;
  deviceTitle?: string;
  deviceTip?: string;
  btnText?: string;
  showWarnBar?: boolean;
  /** If given, it decides whether the sheet is open. */
  visible?: boolean;
  modalbox?: StyleProp<ViewStyle>;
  containerStyle?: StyleProp<ViewStyle>;
  onClosed?: () => void;
  callBack?: () => void;
  onClose?: () => void;
};

/**
 * Warns that a tool serves only some devices of a network that mixes product lines. A press on the warning opens a
 * sheet that says why.
 */
export function MixSceneTip({
  text,
  rightIcon,
  type,
  title = I18n.t('mixScene.whyNotSupport'),
  explainText,
  deviceTitle = I18n.t('mixScene.kumaDevice'),
  deviceTip = '',
  btnText = I18n.t('qsModalBox2.know'),
  showWarnBar = true,
  visible,
  modalbox,
  containerStyle,
  onClosed,
  callBack,
  onClose,
}: Props) {
  const [isOpen, setOpen] = useState(false);
  const open = () => {
    trackEvent(eventRecords.evMixSceneTip, { from: type });
    setOpen(true);
  };
  const close = () => {
    onClose?.();
    setOpen(false);
  };
  return (
    <View style={containerStyle}>
      {showWarnBar ? (
        <NoticeBar mode={rightIcon ? 'link' : undefined} onPress={open}>
          {text}
        </NoticeBar>
      ) : null}
      <ModalSheet
        isOpen={visible ?? isOpen}
        position="bottom"
        coverScreen
        backdropOpacity={0.7}
        backdropPressToClose={false}
        backButtonClose={false}
        swipeToClose={false}
        onClosed={onClosed}
        label={title}
        style={modalbox}
      >
        <SheetHead title={title} onClose={close} />
        <View style={styles.body}>
          {explainText ? <Text style={styles.explain}>{explainText}</Text> : null}
          <KumaDeviceWithTip deviceTitle={deviceTitle} deviceTip={deviceTip} />
          <Button
            type="primary"
            onPress={() => {
              callBack?.();
              close();
            }}
          >
            {btnText}
          </Button>
        </View>
      </ModalSheet>
    </View>
  );
}

const styles = StyleSheet.create({
  body: { flexGrow: 1, padding: space.l, paddingTop: 0, gap: space.l, justifyContent: 'space-between' },
  explain: { ...texts.text, color: Colors.text2 },
});
