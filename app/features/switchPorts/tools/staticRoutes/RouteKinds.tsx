import { StyleSheet, Text, View } from 'react-native';
import { space, type } from '#/components/theme';
import { I18n } from '#/core/text/I18n';

/** What the two kinds of routes do. */
export const RouteKinds = () => (
  <View style={styles.kinds}>
    {(['l3NormalRoute', 'l3NullRoute'] as const).map((name) => (
      <Text key={name} style={type.note}>
        <Text style={styles.name}>{I18n.t(`switch.${name}`)}</Text>
        {`: ${I18n.t(`switch.${name}Tips`)}`}
      </Text>
    ))}
  </View>
);

const styles = StyleSheet.create({
  kinds: { gap: space.xs },
  name: { fontWeight: '700' },
});
