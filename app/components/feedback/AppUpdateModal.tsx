import type { ReactNode } from 'react';
import { ScrollView, type StyleProp, StyleSheet, Text, type TextStyle, View, type ViewStyle } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { Iconfont } from '../icon/Iconfont';
import { Press } from '../kit/Press';
import { AnswerRow } from '../overlay/AnswerRow';
import { ModalSheet } from '../overlay/ModalSheet';
import { getImage } from '../picture/getImage';
import { Picture } from '../picture/Picture';
import { bareDialog, fill, space, type } from '../theme';

type Props = {
  visible: boolean;
  title?: string;
  /** What is new, one line each. */
  notes?: string[];
  /** A line that leads to more about the version. */
  details?: string;
  onDetails?: () => void;
  cancelText?: string;
  confirmText?: string;
  onCancel?: () => void;
  /** Without it the update cannot be started now. */
  onConfirm?: () => void;
  answerStyle?: StyleProp<TextStyle>;
  /** Above the notes: how far the installation has come. */
  children?: ReactNode;
  /** Used only without `activity`. */
  style?: StyleProp<ViewStyle>;
  /** A picture that replaces the notes. */
  activity?: ReactNode;
  /** A box under the picture: "Do not show this again". */
  checkText?: string;
  checked?: boolean;
  onCheck?: (checked: boolean) => void;
};

/** Offers the newer version of the application. */
export function AppUpdateModal(props: Props) {
  const { visible, title = I18n.t('components.newVersion'), activity, onCancel, style } = props;
  return (
    <ModalSheet
      isOpen={visible}
      backdropOpacity={activity ? 0.7 : undefined}
      backdropPressToClose={false}
      onDismiss={onCancel}
      label={title}
      style={activity ? bareDialog : [styles.dialog, style]}
    >
      {activity ? <Activity {...props} /> : <Notes {...props} title={title} />}
    </ModalSheet>
  );
}

/** Says what is new in a version of the application, with buttons to install it or not. */
const Notes = ({
  title,
  notes = [],
  details,
  onDetails,
  cancelText = I18n.t('common.cancel'),
  confirmText = I18n.t('components.update'),
  onCancel,
  onConfirm,
  answerStyle,
  children,
}: Props) => (
  <>
    <View style={styles.head}>
      <Picture source={getImage('updateBg')} style={styles.picture} />
      <Text role="heading" style={styles.title}>
        {title}
      </Text>
    </View>
    <ScrollView style={styles.scroll} contentContainerStyle={styles.notes}>
      {children}
      {notes.map((note) => (
        <Text key={note} style={type.text}>
          {note}
        </Text>
      ))}
    </ScrollView>
    {details ? (
      <Press role="link" disabled={!onDetails} reach={2} onPress={onDetails} style={styles.details}>
        <Text style={styles.quiet}>{details}</Text>
      </Press>
    ) : null}
    <AnswerRow
      cancel={{ text: cancelText, style: answerStyle, onPress: onCancel }}
      confirm={{ text: confirmText, style: answerStyle, onPress: onConfirm }}
    />
  </>
);

/**
 * Offers a new version of the application, with a picture (`activity`) in place of a list of what is new. Below are a
 * button and, with `checkText`, a checkbox.
 */
const Activity = ({
  activity,
  confirmText = I18n.t('components.update'),
  onCancel,
  onConfirm,
  checkText,
  checked = false,
  onCheck,
}: Props) => (
  <View style={styles.activity}>
    <Press aria-label={I18n.t('components.close')} onPress={onCancel} reach={8} style={styles.close}>
      <Iconfont name="guanbi" size={28} color={Colors.white} />
    </Press>
    {activity}
    <Press onPress={onConfirm} style={styles.action} pressedStyle={styles.actionPressed}>
      <Text style={styles.actionText}>{confirmText}</Text>
    </Press>
    {checkText ? (
      <Press
        role="checkbox"
        aria-checked={checked}
        reach={14}
        onPress={() => onCheck?.(!checked)}
        style={styles.checkLine}
      >
        <View style={styles.check}>{checked ? <Iconfont name="dagou" size={14} color={Colors.primary5} /> : null}</View>
        <Text style={styles.checkText}>{checkText}</Text>
      </Press>
    ) : null}
  </View>
);

const styles = StyleSheet.create({
  dialog: { width: 300, borderRadius: 10, overflow: 'hidden' },
  head: { height: 80, alignItems: 'center', justifyContent: 'center', paddingHorizontal: space.l },
  picture: { ...fill, width: '100%', height: '100%' },
  title: { fontSize: 24, lineHeight: 30, fontWeight: '700', color: Colors.white, textAlign: 'center' },
  scroll: { flexGrow: 1, flexShrink: 1 },
  notes: { padding: 20, gap: space.xs },
  details: { height: 40, alignItems: 'center', justifyContent: 'center' },
  quiet: { ...type.text, color: Colors.text2, textAlign: 'center' },
  activity: { alignItems: 'center', paddingTop: 40 },
  close: { position: 'absolute', top: 0, right: 24 },
  action: {
    width: 160,
    height: 44,
    marginTop: space.l,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 36,
    backgroundColor: Colors.primary5,
  },
  actionPressed: { backgroundColor: Colors.primary6 },
  actionText: { fontSize: 14, lineHeight: 20, fontWeight: '600', color: Colors.white },
  checkLine: { flexDirection: 'row', alignItems: 'center', gap: space.s, marginTop: space.m },
  check: {
    width: 16,
    height: 16,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: Colors.line1,
    borderRadius: 2,
    backgroundColor: Colors.white,
  },
  checkText: { fontWeight: '400', fontSize: 12, lineHeight: 16, color: Colors.white },
});
