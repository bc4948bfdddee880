/*
 * Draws a one-row warning with an icon and a text. It doesn't check the connection itself, so the
 * parent mounts it when needed. An empty `networkTip` counts as none and gives the standard text.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { Iconfont } from '../icon/Iconfont';
import { space, type } from '../theme';

/** A strip over a list: there is no network. */
export const NoNetworkTip = ({ networkTip }: { networkTip?: string }) => (
  <View role="status" style={styles.strip}>
    <Iconfont name="zhuyi" size={18} color={Colors.danger5} />
    <Text numberOfLines={2} style={styles.text}>
      {networkTip || I18n.t('Home.networkUnavailable')}
    </Text>
  </View>
);

/**
 * The height is fixed, so the text is cut after two lines.
 */
const styles = StyleSheet.create({
  strip: {
    height: 40,
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.s,
    paddingHorizontal: space.l,
    backgroundColor: Colors.danger10,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderColor: Colors.line2,
  },
  text: { ...type.note, flex: 1 },
});
