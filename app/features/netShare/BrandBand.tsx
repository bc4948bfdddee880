/*
 * Stacks a title bar and the network's own item in one coloured block. The top inset becomes
 * padding of the block, so the colour reaches the upper edge of the screen while the bar starts
 * below the inset. Inside, `pageColumn` sets the bounds for both the bar and the item.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { NetworkItem } from '#/components/network/NetworkItem';
import { pageColumn } from '#/components/pageWidth';
import { useInsets } from '#/components/screen/useInsets';
import { radius, size, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { back } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/**
 * `centred` does more than align the text: it also adds an empty box to the right of the title, as
 * wide as the back button. Without that box the title's middle would lie half a button's width too
 * far right.
 */
type Props = { title: string; centred?: boolean; network: NetworkRecord };

/**
 * Draws the head of a page about one network: the title with a back button, and below it the network, on the brand's
 * colour.
 */
export function BrandBand({ title, centred, network }: Props) {
  const { top } = useInsets();
  return (
    <View style={[styles.band, { paddingTop: top }]}>
      <View style={pageColumn()}>
        <View style={styles.bar}>
          <Press aria-label={I18n.t('common.back')} onPress={() => back()} style={styles.side}>
            <Iconfont name="zuoxiang" color={Colors.white} />
          </Press>
          <Text role="heading" numberOfLines={1} style={[styles.title, centred && styles.centred]}>
            {title}
          </Text>
          {centred ? <View style={styles.side} /> : null}
        </View>
        <NetworkItem networkItem={network} style={styles.network} />
      </View>
    </View>
  );
}

/**
 * `side` styles both the back button and the empty box opposite it, so the two widths stay equal.
 * `title` takes the space that is left, and a long one is cut to one line.
 */
const styles = StyleSheet.create({
  band: { backgroundColor: Colors.primary5, paddingBottom: space.l },
  bar: { flexDirection: 'row', alignItems: 'center', height: size.header, paddingHorizontal: space.s },
  side: { width: size.touch, height: size.touch, alignItems: 'center', justifyContent: 'center' },
  title: { ...type.header, flex: 1, color: Colors.white },
  centred: { textAlign: 'center' },
  network: { marginHorizontal: space.l, marginBottom: 0, borderRadius: radius.card },
});
