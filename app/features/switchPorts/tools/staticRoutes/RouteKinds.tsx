/*
 * Draws one note for each kind of route, with its name in bold. The texts come from two keys per
 * kind, such as `switch.l3NullRoute` and `switch.l3NullRouteTips`, so a further kind needs both.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Phrase } from '#/components/screen/Phrase';
import { space, type } from '#/components/theme';
import { I18n } from '#/core/text/I18n';

/** Explains the two kinds of routes. */
export const RouteKinds = () => (
  <View style={styles.kinds}>
    {(['l3NormalRoute', 'l3NullRoute'] as const).map((name) => (
      <Text key={name} style={type.note}>
        <Phrase
          text="common.labelled"
          params={{ label: I18n.t(`switch.${name}`), value: I18n.t(`switch.${name}Tips`) }}
          marks={{ label: styles.name }}
        />
      </Text>
    ))}
  </View>
);

const styles = StyleSheet.create({
  kinds: { gap: space.xs },
  name: { fontWeight: '700' },
});
