/*
 * Shows short texts as badges under a heading, in a row that wraps, or nothing if the list is
 * missing, null or empty. Each text is also its badge's key, so no text may occur twice.
 */
import { StyleSheet, Text, View } from 'react-native';
import { radius, space, tones, type } from '#/components/theme';
import { I18n } from '#/core/text/I18n';

/** Lists the advantages of a programme. */
export const Features = ({ features }: { features?: string[] | null }) =>
  features?.length ? (
    <View style={styles.block}>
      <Text role="heading" style={type.label}>
        {I18n.t('NetSceneSmart.schemeFeature')}
      </Text>
      <View style={styles.features}>
        {features.map((feature) => (
          <View key={feature} style={styles.feature}>
            <Text style={styles.text}>{feature}</Text>
          </View>
        ))}
      </View>
    </View>
  ) : null;

/**
 * A badge is as wide as its text; `maxWidth` makes a long one wrap inside the row.
 */
const styles = StyleSheet.create({
  block: { gap: space.s },
  features: { flexDirection: 'row', flexWrap: 'wrap', gap: space.s },
  feature: {
    maxWidth: '100%',
    paddingHorizontal: space.m,
    paddingVertical: 6,
    borderRadius: radius.badge,
    backgroundColor: tones.neutral.ground,
  },
  text: { ...type.text, color: tones.neutral.text },
});
