/*
 * Wraps the kit's `Button` with this component's own colours, spinner and press delay. Two flags
 * decide the look: `isBlackBg` picks the light or the coloured form, and `disAbled` then lays its
 * grey over either. Each press goes through `debounceClick` before it reaches the caller.
 */
import type { ReactNode } from 'react';
import { ActivityIndicator, type StyleProp, StyleSheet, type TextStyle, type ViewStyle } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { debounceClick } from '#/core/helpers/debounceClick';
import { I18n } from '#/core/text/I18n';
import { Button } from '../kit/Button';
import { lineOf } from '../theme';

type Props = {
  btnText?: string;
  onPressCallBack?: () => void;
  /**
   * Also turns the background grey, even over a colour from `btnWrapStyle`, because the later
   * style wins. Only `btnDisAbledStyle` comes after it.
   */
  disAbled?: boolean;
  /** Shows a spinner. Only `disAbled` stops presses. */
  isShowLoading?: boolean;
  /**
   * Spinner colour of the coloured form; the light form takes `ActivityColorBlack`.
   */
  ActivityColor?: string;
  /** The light form. */
  isBlackBg?: boolean;
  ActivityColorBlack?: string;
  /**
   * Stands after the spinner and stays while that turns.
   */
  LeftContent?: ReactNode;
  btnWrapStyle?: StyleProp<ViewStyle>;
  btnTextStyle?: StyleProp<TextStyle>;
  loadingStyle?: StyleProp<ViewStyle>;
  btnDisAbledStyle?: StyleProp<ViewStyle>;
};

/**
 * A button as wide as its place, with a spinner if `isShowLoading`. A second press within half a second doesn't count.
 * `isBlackBg`: it is light instead of coloured.
 */
export const BtnCommon = ({
  btnText = I18n.t('common.confirm'),
  onPressCallBack,
  disAbled = false,
  isShowLoading = false,
  ActivityColor = Colors.bg3,
  isBlackBg = false,
  ActivityColorBlack = Colors.text2,
  LeftContent,
  btnWrapStyle,
  btnTextStyle,
  loadingStyle,
  btnDisAbledStyle,
}: Props) => {
  const spinner = isBlackBg ? ActivityColorBlack : ActivityColor;
  return (
    <Button
      type={isBlackBg ? undefined : 'primary'}
      disabled={disAbled}
      onPress={() => debounceClick(() => onPressCallBack?.(), 500)}
      icon={
        <>
          {isShowLoading ? <ActivityIndicator aria-hidden size={15} color={spinner} style={loadingStyle} /> : null}
          {LeftContent}
        </>
      }
      style={[
        styles.button,
        isBlackBg && styles.light,
        btnWrapStyle,
        disAbled && [{ backgroundColor: Colors.text3 }, btnDisAbledStyle],
      ]}
      textStyle={[styles.text, { color: isBlackBg && !disAbled ? Colors.text2 : Colors.bg3 }, btnTextStyle]}
    >
      {btnText}
    </Button>
  );
};

/**
 * In a row, `flex` shares out the width. In a column it stretches the height instead, which
 * `maxHeight` stops at 50.
 */
const styles = StyleSheet.create({
  button: { flex: 1, height: 44, maxHeight: 50, margin: 10 },
  light: { borderColor: Colors.line2 },
  text: { fontSize: 14, lineHeight: lineOf(20) },
});
