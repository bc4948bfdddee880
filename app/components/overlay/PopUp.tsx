import { type ReactNode, useState } from 'react';
import { type StyleProp, StyleSheet, Text, type TextInputProps, type TextStyle, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { Iconfont } from '../icon/Iconfont';
import { Button } from '../kit/Button';
import { Field } from '../screen/Field';
import { Input } from '../screen/Input';
import { space, type } from '../theme';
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

/** A prompt with an optional text field. Its buttons do not hide it: the owner clears `visible`. */
export function PopUp({ visible, onClosed, backdropPressToClose = false, mbPosition, coverScreen, ...body }: Props) {
  return (
    <ModalSheet
      isOpen={visible}
      position={mbPosition}
      coverScreen={coverScreen}
      backdropPressToClose={backdropPressToClose}
      backButtonClose={backdropPressToClose}
      swipeToClose={false}
      onDismiss={onClosed}
      label={body.headTitle || body.showText}
      style={styles.box}
    >
      <Body {...body} />
    </ModalSheet>
  );
}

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
  sureText = '确定',
  calcelText,
  sureTextStyle,
  cancelTextStyle,
  isSureCallBack,
  isCancelCallBack,
  ...input
}: Omit<Props, 'visible' | 'onClosed' | 'backdropPressToClose' | 'mbPosition' | 'coverScreen'>) {
  const [text, setText] = useState(iptDefaultValue ?? '');
  return (
    <>
      {iconName ? <Iconfont name={iconName} size={iconSize} color={iconColor} style={styles.icon} /> : null}
      {headTitle ? (
        <Text role="heading" style={[type.title, iconName && styles.centred]}>
          {headTitle}
        </Text>
      ) : null}
      {isTextInput ? (
        <Field error={errorMsg}>
          <Input
            {...input}
            autoFocus
            accessibilityLabel={headTitle || showText}
            value={text}
            maxLength={maxLength}
            secureTextEntry={isNeedsecureTextEntry || undefined}
            textStyle={multitextInput}
            onChangeText={(next) => {
              setText(next);
              onChangeText?.(next);
            }}
          />
        </Field>
      ) : null}
      {showText ? <Text style={[styles.message, iconName && styles.centred]}>{showText}</Text> : null}
      {conetntComponent}
      <View style={styles.buttons}>
        {calcelText ? (
          <Button style={styles.button} textStyle={cancelTextStyle} onPress={() => isCancelCallBack?.()}>
            {calcelText}
          </Button>
        ) : null}
        <Button
          type="primary"
          style={styles.button}
          textStyle={sureTextStyle}
          onPress={() => isSureCallBack?.(isTextInput ? text : undefined)}
        >
          {sureText}
        </Button>
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  box: { padding: 20, gap: space.m },
  icon: { alignSelf: 'center' },
  centred: { textAlign: 'center' },
  message: { ...type.row, color: Colors.text2 },
  buttons: { flexDirection: 'row', gap: space.m, marginTop: space.s },
  button: { flex: 1 },
});
