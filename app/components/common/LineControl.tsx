import { type StyleProp, StyleSheet, Text, type TextStyle, View, type ViewStyle } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { debounceClick } from '#/core/helpers/debounceClick';
import { Iconfont } from '../icon/Iconfont';
import { Press } from '../kit/Press';
import { Switch } from '../kit/Switch';
import { hairline, size, space, tones, type } from '../theme';

type Props = {
  switchText?: string;
  miniSwitchText?: string;
  iconName?: string;
  iconColor?: string;
  badgeText?: string;
  /** The badge takes its second look, with the owner's colours. */
  isBeta?: boolean;
  badgeTextBeta?: StyleProp<ViewStyle>;
  badgeTextValueBeta?: StyleProp<TextStyle>;
  badgeTextWrap?: StyleProp<ViewStyle>;
  contentKeyStyle?: StyleProp<TextStyle>;
  contentKeyStyleWrap?: StyleProp<ViewStyle>;
  contentItemWrapStyle?: StyleProp<ViewStyle>;
  switchWrapStyle?: StyleProp<ViewStyle>;
  isNeedRight?: boolean;
  rightText?: string;
  rightIconName?: string;
  isNeedBorder?: boolean;
  borderPosition?: 'top' | 'bottom';
  callBack?: () => void;
  isSwitch?: boolean;
  enable?: boolean;
  disabled?: boolean;
  onValueChange?: (value: boolean) => void;
  onTintColor?: string;
  thumbTintColor?: string;
  tintColor?: string;
};

/** One row of a settings or tool list. */
export function LineControl({
  switchText,
  miniSwitchText,
  iconName,
  iconColor = Colors.text2,
  badgeText,
  isBeta,
  badgeTextBeta,
  badgeTextValueBeta,
  badgeTextWrap,
  contentKeyStyle,
  contentKeyStyleWrap,
  contentItemWrapStyle,
  switchWrapStyle,
  isNeedRight,
  rightText,
  rightIconName = 'youbian',
  isNeedBorder,
  borderPosition,
  callBack,
  isSwitch,
  enable = false,
  disabled,
  onValueChange,
  onTintColor,
  thumbTintColor,
  tintColor,
}: Props) {
  const border = (isNeedBorder || borderPosition) && (borderPosition === 'bottom' ? styles.under : styles.over);
  const face = (
    <>
      {iconName ? <Iconfont name={iconName} size={24} color={iconColor} /> : null}
      <View style={[styles.words, contentKeyStyleWrap]}>
        <View style={[styles.titleRow, badgeTextWrap]}>
          <Text style={[styles.title, contentKeyStyle]}>{switchText}</Text>
          {badgeText ? (
            <View style={[styles.badge, isBeta && [styles.beta, badgeTextBeta]]}>
              <Text style={[styles.badgeText, isBeta && [styles.betaText, badgeTextValueBeta]]}>{badgeText}</Text>
            </View>
          ) : null}
        </View>
        {miniSwitchText ? <Text style={type.note}>{miniSwitchText}</Text> : null}
      </View>
      {isNeedRight || rightText ? (
        <View style={styles.right}>
          {rightText ? (
            <Text numberOfLines={1} style={styles.rightText}>
              {rightText}
            </Text>
          ) : null}
          <Iconfont name={rightIconName} size={24} color={Colors.line1} />
        </View>
      ) : null}
    </>
  );
  const row = [styles.row, contentItemWrapStyle];
  return (
    <View style={[styles.wrap, border, switchWrapStyle]}>
      {callBack ? (
        <Press onPress={() => debounceClick(callBack, 500)} style={row} pressedStyle={styles.pressed}>
          {face}
        </Press>
      ) : (
        <View style={row}>{face}</View>
      )}
      {isSwitch ? (
        <Switch
          value={enable}
          disabled={disabled}
          onChange={onValueChange}
          onColor={onTintColor}
          thumbColor={thumbTintColor}
          offThumbColor={tintColor}
          accessibilityLabel={switchText}
        />
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  wrap: { flexDirection: 'row', alignItems: 'center', gap: space.m, backgroundColor: Colors.bg3 },
  over: hairline,
  under: { borderBottomWidth: StyleSheet.hairlineWidth, borderColor: Colors.line2 },
  row: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.m,
    minHeight: size.row,
    paddingVertical: space.s,
  },
  pressed: { backgroundColor: Colors.bg1 },
  words: { flex: 1, gap: 1 },
  titleRow: { flexDirection: 'row', alignItems: 'center', gap: space.s },
  title: { ...type.row, flexShrink: 1 },
  badge: { paddingHorizontal: 6, paddingVertical: 1, borderRadius: 8, backgroundColor: tones.warning.ground },
  badgeText: { fontSize: 12, lineHeight: 16, fontWeight: '600', color: tones.warning.text },
  beta: { backgroundColor: tones.primary.ground },
  betaText: { color: tones.primary.text },
  right: { flexDirection: 'row', alignItems: 'center', maxWidth: '50%' },
  rightText: { ...type.text, color: Colors.text2, flexShrink: 1 },
});
