/*
 * Draws a bar with a back button, a title and a place on the right. The title is centred in the
 * space between the two sides, so it stands in the middle of the bar only if both are equally
 * wide.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Colors, Distances } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { Iconfont } from '../icon/Iconfont';
import { Press } from '../kit/Press';
import { useInsets } from '../screen/useInsets';
import { size } from '../theme';

/**
 * Without `rightButton`, an empty view as wide as the back button keeps the balance.
 */
type Props = { title?: string; onBack?: () => void; rightButton?: ReactNode };

/** A header bar with its title in the middle. */
export function ImageHeader({ title, onBack, rightButton }: Props) {
  const { top } = useInsets();
  // The inset is added to the height and to the padding: with a `top` of 40 the bar is 104 high,
  // and 64 remain for its content.
  return (
    <View style={[styles.bar, { height: 64 + top, paddingTop: top }]}>
      <Press aria-label={I18n.t('common.back')} onPress={onBack} style={styles.side}>
        <Iconfont name="zuoxiang" size={28} color={Colors.black} style={styles.arrow} />
      </Press>
      <Text role="heading" numberOfLines={1} style={styles.title}>
        {title}
      </Text>
      {rightButton ?? <View style={styles.side} />}
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: Distances.marginScreenHorizontal,
    backgroundColor: Colors.white,
  },
  side: { width: size.touch, height: size.touch, justifyContent: 'center' },
  arrow: { marginLeft: -8 },
  title: { flex: 1, fontSize: 20, lineHeight: 26, fontWeight: '700', color: Colors.black, textAlign: 'center' },
});
