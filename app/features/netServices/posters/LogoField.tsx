/*
 * Shows a logo at a fixed size or, without one, an outlined area of the same size that starts the
 * choice of one. It keeps no state: `value` decides which of the two is drawn, and both buttons
 * only call back, so the picture changes when the owner passes a new `value`.
 */
import { Image, StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { outlineColor, radius, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import type { PosterPicture } from './Poster';

type Props = { value?: PosterPicture; onPick: () => void; onRemove: () => void };

/** Shows a poster's logo with a button to remove it or, without a logo, a button to add one. */
export const LogoField = ({ value, onPick, onRemove }: Props) =>
  value ? (
    <View style={styles.place}>
      <Image source={{ uri: value.path }} resizeMode="contain" style={styles.logo} />
      <Press reach={12} aria-label={I18n.t('scanConnectWifi.removeLogo')} onPress={onRemove} style={styles.remove}>
        <Iconfont name="guanbi" size={16} color={Colors.bg3} />
      </Press>
    </View>
  ) : (
    <Press onPress={onPick} style={[styles.place, styles.empty]}>
      <Iconfont name="zengjia" size={20} color={Colors.primary5} />
      <Text style={styles.add}>{I18n.t('scanConnectWifi.addLogo')}</Text>
    </Press>
  );

/**
 * Both states share `place`, so the form doesn't move when a logo is added or removed. `remove`
 * hangs 8 over the top right corner, with 12 of its 20 on the logo.
 */
const styles = StyleSheet.create({
  place: { width: 160, height: 60 },
  empty: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: space.xs,
    borderWidth: 1,
    borderColor: outlineColor,
    borderRadius: radius.input,
  },
  add: { ...type.label, color: Colors.primary5 },
  logo: { width: '100%', height: '100%' },
  remove: {
    position: 'absolute',
    top: -8,
    right: -8,
    width: 20,
    height: 20,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 10,
    backgroundColor: Colors.text2,
  },
});
