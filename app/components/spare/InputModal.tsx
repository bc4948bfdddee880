/*
 * Shows a dialog made of optional parts: icon, words, text field, the caller's own content and a
 * column of buttons. `InputModal` keeps the props that concern the sheet and passes all others to
 * `Body`, which holds the typed text. A press on a button hands that text to its handler and does
 * nothing else, so closing is up to the caller, who changes `visible`.
 */
import type { ReactNode } from 'react';
import { ScrollView, type StyleProp, StyleSheet, Text, type TextInputProps, type TextStyle, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { Iconfont } from '../icon/Iconfont';
import { Button } from '../kit/Button';
import { ModalSheet } from '../overlay/ModalSheet';
import type { SurfacePosition } from '../overlay/Surface';
import { Input } from '../screen/Input';
import { useText } from '../screen/useText';
import { space, type } from '../theme';

/**
 * `color` applies to the name only. The name is also the key in the list, so two buttons can't
 * share one.
 */
type AnswerButton = { name: string; color?: string; callBack: (text: string) => void };

type BodyProps = Pick<
  TextInputProps,
  | 'placeholder'
  | 'keyboardType'
  | 'maxLength'
  | 'multiline'
  | 'returnKeyType'
  | 'clearButtonMode'
  | 'clearTextOnFocus'
  | 'editable'
> & {
  /**
   * Without a name no icon is drawn, and size and colour have no effect.
   */
  iconName?: string;
  iconSize?: number;
  iconColor?: string;
  /**
   * Also the spoken label of the dialog and of the field; `showText` steps in if it is empty.
   */
  headTitle?: string;
  showText?: string;
  isTextInput?: boolean;
  /**
   * Reaches the handlers unchanged if the user doesn't edit it.
   */
  iptDefaultValue?: string;
  /** Of the text in the field. */
  multitextInput?: StyleProp<TextStyle>;
  /**
   * `false` is passed on as undefined, as if the prop had been left out.
   */
  isNeedsecureTextEntry?: boolean;
  conetntComponent?: ReactNode;
  /** The buttons, from top to bottom. */
  callBackList: AnswerButton[];
};

/**
 * The back button and swiping never close the dialog. A press on the background does so only if
 * `backdropPressToClose` is set and `backdrop` isn't false.
 */
type InputModalProps = BodyProps & {
  visible?: boolean;
  startOpen?: boolean;
  coverScreen?: boolean;
  /**
   * False makes the background fully transparent.
   */
  backdrop?: boolean;
  backdropPressToClose?: boolean;
  mbPosition?: SurfacePosition;
  onClosed?: () => void;
};

/**
 * A dialog with a text field, if `isTextInput`, and the caller's buttons, whose handlers get the typed text. The caller
 * closes it.
 */
export const InputModal = ({
  visible,
  startOpen,
  coverScreen,
  backdrop = true,
  backdropPressToClose = false,
  mbPosition,
  onClosed,
  ...body
}: InputModalProps) => (
  <ModalSheet
    isOpen={visible}
    startOpen={startOpen}
    coverScreen={coverScreen}
    position={mbPosition}
    backdropOpacity={backdrop ? 0.7 : 0}
    backdropPressToClose={backdrop && backdropPressToClose}
    backButtonClose={false}
    swipeToClose={false}
    onClosed={onClosed}
    label={body.headTitle || body.showText}
    style={styles.box}
  >
    <Body {...body} />
  </ModalSheet>
);

/** Draws the dialog's icon, words, text field and buttons. */
function Body({
  iconName,
  iconSize = 40,
  iconColor = Colors.primary5,
  headTitle,
  showText,
  isTextInput,
  iptDefaultValue,
  multitextInput,
  isNeedsecureTextEntry,
  conetntComponent,
  callBackList,
  ...input
}: BodyProps) {
  // With undefined as the value, no outside text controls the field; the default only supplies its
  // start.
  const [text, setText] = useText(undefined, iptDefaultValue);
  return (
    <ScrollView contentContainerStyle={styles.body} keyboardShouldPersistTaps="handled">
      {iconName ? <Iconfont name={iconName} size={iconSize} color={iconColor} style={styles.icon} /> : null}
      {headTitle ? (
        <Text role="heading" style={styles.title}>
          {headTitle}
        </Text>
      ) : null}
      {showText ? <Text style={styles.message}>{showText}</Text> : null}
      {isTextInput ? (
        <Input
          {...input}
          accessibilityLabel={headTitle || showText}
          value={text}
          onChangeText={setText}
          secureTextEntry={isNeedsecureTextEntry || undefined}
          textStyle={multitextInput}
        />
      ) : null}
      {conetntComponent}
      <View style={styles.answers}>
        {callBackList.map(({ name, color, callBack }, index) => (
          <Button key={name} type={index ? undefined : 'primary'} onPress={() => callBack(text)}>
            {color ? <Text style={[type.name, { color }]}>{name}</Text> : name}
          </Button>
        ))}
      </View>
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  box: { width: 320, maxWidth: '90%', overflow: 'hidden' },
  body: { padding: 20, gap: space.m },
  icon: { alignSelf: 'center' },
  title: { ...type.title, textAlign: 'center' },
  message: { ...type.text, color: Colors.text2, textAlign: 'center' },
  answers: { gap: space.s, paddingTop: space.xs },
});
