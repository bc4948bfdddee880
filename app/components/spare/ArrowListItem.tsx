/*
 * Draws a list row in which an optional icon, an optional picture and the title are plain content,
 * while the subtitle and arrow sit inside one `Press`. The title takes the free width and so
 * pushes that part to the right edge. Title and subtitle together name the button for screen
 * readers.
 */
import { Image, type ImageSourcePropType, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { Iconfont } from '../icon/Iconfont';
import { Press } from '../kit/Press';
import { space } from '../theme';
import { Txt } from './Txt';

type Props = {
  title: string;
  subtitle?: string;
  /**
   * Independent of `image`: with both set, the icon stands before the picture.
   */
  fontname?: string;
  image?: ImageSourcePropType;
  /**
   * Hides the arrow only; the right part still reacts if there is an `onPress`.
   */
  noArrow?: boolean;
  /**
   * Without it the right part is disabled.
   */
  onPress?: () => void;
  style?: StyleProp<ViewStyle>;
};

/** A row of which only the right part, with the arrow, can be pressed. */
export const ArrowListItem = ({ title, subtitle, fontname, image, noArrow, onPress, style }: Props) => (
  <View style={[styles.row, style]}>
    {fontname ? <Iconfont name={fontname} size={18} color={Colors.text3} /> : null}
    {image ? <Image source={image} style={styles.image} /> : null}
    <Txt.H2 numberOfLines={2} style={styles.title}>
      {title}
    </Txt.H2>
    <Press disabled={!onPress} onPress={onPress} aria-label={`${title} ${subtitle ?? ''}`.trim()} style={styles.right}>
      {subtitle ? <Txt.Section style={styles.subtitle}>{subtitle}</Txt.Section> : null}
      {noArrow ? null : <Iconfont name="youbian" size={22} color={Colors.text3} />}
    </Press>
  </View>
);

const styles = StyleSheet.create({
  row: {
    height: 44,
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.s,
    paddingHorizontal: space.l,
    backgroundColor: Colors.bg3,
  },
  image: { width: 25, height: 25 },
  title: { flex: 1 },
  subtitle: { color: Colors.text2 },
  right: { minWidth: 44, height: 44, flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-end' },
});
