import type { ReactNode } from 'react';
import {
  ScrollView,
  type StyleProp,
  StyleSheet,
  Text,
  type TextInputProps,
  type TextStyle,
  useWindowDimensions,
} from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { Iconfont } from '../icon/Iconfont';
import { Field } from '../screen/Field';
import { Input } from '../screen/Input';
import { useText } from '../screen/useText';
import { space, type } from '../theme';
import { AnswerRow } from './AnswerRow';
import { ModalSheet } from './ModalSheet';
import type { SurfacePosition } from './Surface';

type Props = Pick<
  TextInputProps,
  'placeholder' | 'keyboardType' | 'multiline' | 'editable' | 'clearTextOnFocus' | 'returnKeyType' | 'clearButtonMode'
> & {
  visible: boolean;
  iconName?: string;
  iconSize?: number;
  iconColor?: string;
  headTitle?: string;
  showText?: string;
  conetntComponent?: ReactNode;
  isTextInput?: boolean;
  iptDefaultValue?: string;
  maxLength?: number;
  multitextInput?: StyleProp<TextStyle>;
  isNeedsecureTextEntry?: boolean;
  onChangeText?: (text: string) => void;
  errorMsg?: string;
  sureText?: string;
  calcelText?: string;
  sureTextStyle?: StyleProp<TextStyle>;
  cancelTextStyle?: StyleProp<TextStyle>;
  isSureCallBack?: (text?: string) => void;
  isCancelCallBack?: () => void;
  onClosed?: () => void;
  backdropPressToClose?: boolean;
  mbPosition?: SurfacePosition;
  coverScreen?: boolean;
};

const MAX_WIDTH = 440;

/** A prompt with an optional text field. Its buttons don't hide it: the owner has to set `visible` to false. */
export function PopUp({ visible, onClosed, backdropPressToClose = false, mbPosition, coverScreen, ...body }: Props) {
  const width = Math.min(useWindowDimensions().width - 40, MAX_WIDTH);
  const { calcelText, isTextInput, isCancelCallBack, isSureCallBack } = body;
  /**
   * What going back does, unless a press beside the prompt closes it: it presses the cancel button, or the only one. It
   * never sends a text.
   */
  const leave = () => {
    if (calcelText) isCancelCallBack?.();
    else if (!isTextInput) isSureCallBack?.();
  };
  return (
    <ModalSheet
      isOpen={visible}
      position={mbPosition}
      coverScreen={coverScreen}
      backdropPressToClose={backdropPressToClose}
      onBack={backdropPressToClose ? undefined : leave}
      swipeToClose={false}
      onDismiss={onClosed}
      label={body.headTitle || body.showText}
      style={[styles.box, { width, maxWidth: width }]}
    >
      <Body {...body} />
    </ModalSheet>
  );
}

/** The icon, the words and the field of a prompt, with its buttons. */
function Body({
  iconName,
  iconSize = 40,
  iconColor = Colors.danger5,
  headTitle,
  showText,
  conetntComponent,
  isTextInput,
  iptDefaultValue,
  maxLength = 100,
  multitextInput,
  isNeedsecureTextEntry,
  onChangeText,
  errorMsg,
  sureText = I18n.t('common.confirm'),
  calcelText,
  sureTextStyle,
  cancelTextStyle,
  isSureCallBack,
  isCancelCallBack,
  ...input
}: Omit<Props, 'visible' | 'onClosed' | 'backdropPressToClose' | 'mbPosition' | 'coverScreen'>) {
  const [text, change] = useText(undefined, iptDefaultValue, onChangeText);
  const confirm = () => isSureCallBack?.(isTextInput ? text : undefined);
  return (
    <>
      <ScrollView style={styles.scroll} contentContainerStyle={styles.body} keyboardShouldPersistTaps="handled">
        {iconName ? <Iconfont name={iconName} size={iconSize} color={iconColor} style={styles.icon} /> : null}
        {headTitle ? (
          <Text role="heading" style={styles.title}>
            {headTitle}
          </Text>
        ) : null}
        {isTextInput ? (
          <Field error={errorMsg}>
            <Input
              returnKeyType="done"
              clearButtonMode="while-editing"
              {...input}
              autoFocus
              accessibilityLabel={headTitle || showText}
              value={text}
              maxLength={maxLength}
              secureTextEntry={isNeedsecureTextEntry || undefined}
              style={styles.field}
              textStyle={multitextInput}
              onChangeText={change}
              onSubmitEditing={input.multiline ? undefined : confirm}
            />
          </Field>
        ) : null}
        {showText ? <Text style={styles.message}>{showText}</Text> : null}
        {conetntComponent}
      </ScrollView>
      <AnswerRow
        cancel={calcelText ? { text: calcelText, style: cancelTextStyle, onPress: isCancelCallBack } : undefined}
        confirm={{ text: sureText, style: sureTextStyle, onPress: confirm }}
      />
    </>
  );
}

const styles = StyleSheet.create({
  box: { overflow: 'hidden' },
  scroll: { flexGrow: 0, flexShrink: 1 },
  body: { padding: 20, gap: space.m },
  icon: { alignSelf: 'center' },
  title: { ...type.title, textAlign: 'center' },
  field: { minHeight: 50 },
  message: { ...type.row, color: Colors.text2, textAlign: 'center' },
});
