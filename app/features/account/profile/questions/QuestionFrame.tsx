import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { radius, shadow, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';

export type FrameProps = {
  title?: string;
  /** Marks the title with a star. */
  required?: boolean;
  /** The user has tried to continue without an answer. */
  isMissing?: boolean;
  /** A small white glyph on a round ground before the title. */
  iconName?: string;
  /** A larger glyph in its place. */
  fontName?: string;
};

type Props = FrameProps & { style?: StyleProp<ViewStyle>; children: ReactNode };

/** A question's text, with the area for its answer under it. */
export const QuestionFrame = ({ title, required, isMissing, iconName, fontName, style, children }: Props) => (
  <View style={styles.card}>
    {title ? (
      <View style={styles.head}>
        {fontName ? <Iconfont name={fontName} size={24} color={Colors.primary5} /> : null}
        {iconName && !fontName ? (
          <View style={styles.badge}>
            <Iconfont name={iconName} size={14} color={Colors.white} />
          </View>
        ) : null}
        <Text role="heading" style={styles.title}>
          {title}
          {required ? <Text style={styles.star}> *</Text> : null}
        </Text>
      </View>
    ) : null}
    {isMissing ? (
      <Text role="alert" style={styles.missing}>
        {I18n.t('components.required')}
      </Text>
    ) : null}
    <View style={style}>{children}</View>
  </View>
);

const styles = StyleSheet.create({
  card: { borderRadius: radius.card, backgroundColor: Colors.bg3, paddingBottom: space.s, ...shadow.card },
  head: { flexDirection: 'row', gap: space.s, padding: space.l, paddingBottom: space.s },
  badge: {
    width: 22,
    height: 22,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 11,
    backgroundColor: Colors.primary5,
  },
  title: { ...type.name, flex: 1 },
  star: { color: Colors.danger5 },
  missing: { ...type.note, color: Colors.danger5, paddingHorizontal: space.l, paddingBottom: space.s },
});
