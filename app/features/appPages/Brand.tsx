/*
 * Draws the block at the top of the about pages: logo, name and four lines of introduction. The
 * logo and the introduction are separate press areas, so that a caller can count taps on each by
 * itself.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { getImage } from '#/components/picture/getImage';
import { Picture } from '#/components/picture/Picture';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { getAppName } from '#/platform/phone';

/**
 * Both are optional. Without `onLogo`, the logo is no element of its own for screen readers; the
 * name below it is still plain text.
 */
type Props = { onLogo?: () => void; onIntroduction?: () => void };

/** Shows the application's logo, name and purpose. */
export const Brand = ({ onLogo, onIntroduction }: Props) => (
  <View style={styles.brand}>
    <Pressable onPress={onLogo} accessible={!!onLogo} aria-label={getAppName()} style={styles.press}>
      <Picture source={getImage('applogo')} style={styles.logo} />
    </Pressable>
    <Text role="heading" style={type.title}>
      {getAppName()}
    </Text>
    <Pressable onPress={onIntroduction} style={styles.press}>
      {[1, 2, 3, 4].map((line) => (
        <Text key={line} style={styles.line}>
          {I18n.t(`home.introduce${line}`)}
        </Text>
      ))}
    </Pressable>
  </View>
);

/**
 * Both press areas share `press`, which centres their content as the block does.
 */
const styles = StyleSheet.create({
  brand: { alignItems: 'center', gap: space.s, paddingVertical: space.l },
  press: { alignItems: 'center', gap: space.xs, cursor: 'auto' },
  logo: { width: 96, height: 96 },
  line: { ...type.text, color: Colors.text2, textAlign: 'center' },
});
