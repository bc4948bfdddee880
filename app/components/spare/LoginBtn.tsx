/*
 * Draws a centred card with an account icon and a sentence in which the word for logging in is
 * coloured. The whole card is one press target that runs `callBack`.
 */
import { type StyleProp, StyleSheet, Text, type ViewStyle } from 'react-native';
import { Phrase } from '#/components/screen/Phrase';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { Press } from '../kit/Press';
import { usePageWidth } from '../pageWidth';
import { IconTile } from '../screen/IconTile';
import { radius, shadow, space, type } from '../theme';

/**
 * A given `style` replaces the default one, so the top margin of 150 is then gone.
 */
type Props = { callBack?: () => void; style?: StyleProp<ViewStyle> };

/** Invites a user who is not logged in. */
export function LoginBtn({ callBack, style = styles.place }: Props) {
  // Leaves 10 at each side of the centred card: a page 390 wide gives a card of 370. `style` comes
  // later in the array and can override it.
  const width = usePageWidth();
  return (
    <Press onPress={callBack} style={[styles.card, { width: width - 20 }, style]}>
      <IconTile name="account" size={60} round />
      <Text style={styles.text}>
        <Phrase
          text="components.click"
          params={{ login: I18n.t('components.login') }}
          marks={{ login: styles.login }}
        />
      </Text>
    </Press>
  );
}

const styles = StyleSheet.create({
  place: { marginTop: 150 },
  card: {
    alignSelf: 'center',
    alignItems: 'center',
    gap: space.l,
    padding: space.xl,
    borderRadius: radius.card,
    backgroundColor: Colors.bg3,
    ...shadow.card,
  },
  text: { ...type.header, textAlign: 'center' },
  login: { color: Colors.primary5 },
});
