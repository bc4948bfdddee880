/*
 * Draws a divider with a caption and, below it, a round button with the WeChat icon. It keeps no
 * state and leaves the login to `onPress`. `isBusy` swaps the icon for a spinner and also disables
 * the button, so the caller must reset it after a failure too. `disabled` alone blocks the button
 * but keeps the icon.
 */
import { ActivityIndicator, type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { hairline, radius, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';

type Props = { isBusy: boolean; disabled?: boolean; onPress: () => void; style?: StyleProp<ViewStyle> };

/** The button to sign in with WeChat. */
export const WechatWay = ({ isBusy, disabled, onPress, style }: Props) => (
  <View style={[styles.place, style]}>
    <View style={styles.divider}>
      <View style={styles.line} />
      <Text style={type.note}>{I18n.t('login.otherLogin')}</Text>
      <View style={styles.line} />
    </View>
    <Press
      aria-label={I18n.t('login.wechatLogin')}
      aria-busy={isBusy}
      disabled={isBusy || disabled}
      onPress={onPress}
      style={styles.button}
    >
      {isBusy ? (
        <ActivityIndicator color={Colors.success5} />
      ) : (
        <Iconfont name="wechat" size={26} color={Colors.success5} />
      )}
    </Press>
  </View>
);

/**
 * Both lines have `flex: 1`, so they share equally the width that the caption leaves. `alignSelf`
 * stretches the divider, which `place` would otherwise shrink to its content.
 */
const styles = StyleSheet.create({
  place: { alignItems: 'center', gap: space.l, paddingTop: space.xl },
  divider: { flexDirection: 'row', alignItems: 'center', gap: space.m, alignSelf: 'stretch' },
  line: { ...hairline, flex: 1, borderColor: Colors.line1 },
  button: {
    width: 48,
    height: 48,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.full,
    backgroundColor: Colors.success10,
  },
});
