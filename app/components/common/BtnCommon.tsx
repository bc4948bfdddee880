import type { ReactNode } from 'react';
import { ActivityIndicator, type StyleProp, StyleSheet, Text, type TextStyle, type ViewStyle } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { debounceClick } from '#/core/helpers/debounceClick';
import { Press } from '../kit/Press';
import { radius, space } from '../theme';

type Props = {
  btnText?: string;
  onPressCallBack?: () => void;
  disAbled?: boolean;
  /** The spinner stops no presses: the owner passes `disAbled` when they must wait. */
  isShowLoading?: boolean;
  ActivityColor?: string;
  /** The light form. */
  isBlackBg?: boolean;
  ActivityColorBlack?: string;
  LeftContent?: ReactNode;
  btnWrapStyle?: StyleProp<ViewStyle>;
  btnTextStyle?: StyleProp<TextStyle>;
  loadingStyle?: StyleProp<ViewStyle>;
  btnDisAbledStyle?: StyleProp<ViewStyle>;
};

/** A wide button with an optional spinner. */
export const BtnCommon = ({
  btnText = '确定',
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
}: Props) => (
  <Press
    disabled={disAbled}
    aria-busy={isShowLoading}
    onPress={() => debounceClick(() => onPressCallBack?.(), 500)}
    style={[styles.button, isBlackBg && styles.light, btnWrapStyle, disAbled && [styles.disabled, btnDisAbledStyle]]}
    pressedStyle={isBlackBg ? styles.lightPressed : styles.pressed}
  >
    {isShowLoading ? (
      <ActivityIndicator
        aria-hidden
        size={15}
        color={isBlackBg ? ActivityColorBlack : ActivityColor}
        style={loadingStyle}
      />
    ) : null}
    {LeftContent}
    <Text numberOfLines={1} style={[styles.text, isBlackBg && !disAbled && styles.lightText, btnTextStyle]}>
      {btnText}
    </Text>
  </Press>
);

const styles = StyleSheet.create({
  button: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: space.s,
    height: 44,
    minHeight: 44,
    maxHeight: 50,
    margin: 10,
    paddingHorizontal: space.m,
    borderRadius: radius.full,
    backgroundColor: Colors.primary5,
  },
  pressed: { backgroundColor: Colors.primary6 },
  light: { backgroundColor: Colors.bg3, borderWidth: 1, borderColor: Colors.line2 },
  lightPressed: { backgroundColor: Colors.bg1 },
  disabled: { backgroundColor: Colors.text3, borderWidth: 0 },
  text: { fontSize: 14, lineHeight: 20, fontWeight: '600', color: Colors.bg3 },
  lightText: { color: Colors.text2 },
});
