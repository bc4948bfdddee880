import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { hairline, radius, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';

type Props = { isBusy: boolean; onPress: () => void };

/** The other way to sign in. */
export const WechatWay = ({ isBusy, onPress }: Props) => (
  <View style={styles.place}>
    <View style={styles.divider}>
      <View style={styles.line} />
      <Text style={type.note}>{I18n.t('login.otherLogin')}</Text>
      <View style={styles.line} />
    </View>
    <Press
      aria-label={I18n.t('login.wechatLogin')}
      aria-busy={isBusy}
      disabled={isBusy}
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

const styles = StyleSheet.create({
  place: { flexGrow: 1, justifyContent: 'flex-end', alignItems: 'center', gap: space.l, paddingTop: space.xl },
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
