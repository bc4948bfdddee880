/*
 * Maps one flat set of props onto the shared `Row`: the label and badge become its title, the
 * small text its note, and the icon and switch go to its right side. It keeps no state, so the
 * owner holds the switch's value, passes it as `enable` and hears of changes through
 * `onValueChange`. Presses on the row go through `debounceClick`, while those on the switch go
 * straight to the owner.
 */
import { type StyleProp, StyleSheet, Text, type TextStyle, View, type ViewStyle } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { debounceClick } from '#/core/helpers/debounceClick';
import { Iconfont } from '../icon/Iconfont';
import { Switch } from '../kit/Switch';
import { Row } from '../screen/Row';
import { StatusBadge } from '../screen/StatusBadge';
import { space, type } from '../theme';

type Props = {
  switchText?: string;
  miniSwitchText?: string;
  iconName?: string;
  iconColor?: string;
  badgeText?: string;
  /** Gives the badge its second look, with the styles below. */
  isBeta?: boolean;
  /**
   * This and `badgeTextValueBeta` are applied only if `isBeta` is set; otherwise the badge keeps
   * its plain look.
   */
  badgeTextBeta?: StyleProp<ViewStyle>;
  badgeTextValueBeta?: StyleProp<TextStyle>;
  /**
   * Styles the box around both label and badge, not the badge alone, and wins over
   * `contentKeyStyleWrap` because it comes later in the array.
   */
  badgeTextWrap?: StyleProp<ViewStyle>;
  contentKeyStyle?: StyleProp<TextStyle>;
  contentKeyStyleWrap?: StyleProp<ViewStyle>;
  contentItemWrapStyle?: StyleProp<ViewStyle>;
  switchWrapStyle?: StyleProp<ViewStyle>;
  /**
   * Shows the icon at the right even without `rightText`; a `rightText` brings the icon by itself.
   */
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
  /**
   * Colours the thumb while the switch is off, not the track.
   */
  tintColor?: string;
};

/** One row of a list of settings or tools, with an arrow or, if `isSwitch`, a switch. */
export function LineControl(props: Props) {
  const { switchText, badgeText, isBeta, isNeedRight, rightText, rightIconName = 'youbian', callBack } = props;
  // An explicit `isNeedBorder` decides; if it is left out, a given `borderPosition` is enough. So
  // 'bottom' alone gives 'bottom', `isNeedBorder` alone gives 'top', and false with 'bottom' gives
  // 'none'.
  const border = (props.isNeedBorder ?? props.borderPosition) ? (props.borderPosition ?? 'top') : 'none';
  return (
    <Row
      icon={props.iconName}
      iconColor={props.iconColor}
      title={
        <View style={[styles.titles, props.contentKeyStyleWrap, props.badgeTextWrap]}>
          <Text style={[styles.title, props.contentKeyStyle]}>{switchText}</Text>
          {badgeText ? (
            <StatusBadge
              text={badgeText}
              tone={isBeta ? 'primary' : 'warning'}
              style={isBeta && props.badgeTextBeta}
              textStyle={isBeta && props.badgeTextValueBeta}
            />
          ) : null}
        </View>
      }
      note={props.miniSwitchText}
      value={rightText}
      right={isNeedRight || rightText ? <Iconfont name={rightIconName} color={Colors.line1} /> : null}
      control={
        props.isSwitch ? (
          <Switch
            value={props.enable}
            disabled={props.disabled}
            onChange={props.onValueChange}
            onColor={props.onTintColor}
            thumbColor={props.thumbTintColor}
            offThumbColor={props.tintColor}
            accessibilityLabel={switchText}
          />
        ) : null
      }
      arrow={false}
      onPress={callBack && (() => debounceClick(callBack, 500))}
      style={[styles.row, props.switchWrapStyle]}
      lineStyle={[styles[border], props.contentItemWrapStyle]}
    />
  );
}

/**
 * `none`, `top` and `bottom` are looked up by the value of `border`, so their names must match it.
 * `top` is empty because it leaves the line as `Row` draws it.
 */
const styles = StyleSheet.create({
  row: { backgroundColor: Colors.bg3 },
  none: { borderTopWidth: 0 },
  top: {},
  bottom: { borderTopWidth: 0, borderBottomWidth: StyleSheet.hairlineWidth },
  titles: { flexDirection: 'row', alignItems: 'center', gap: space.s },
  title: { ...type.row, flexShrink: 1 },
});
