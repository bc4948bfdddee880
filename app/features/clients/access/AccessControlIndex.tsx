/*
 * Shows a fixed introduction: a heading, a card for each entry of `steps` and a button below them.
 * The component keeps no state of its own. The network and `fromNimbo` come in as route parameters
 * and go on unchanged to the next screen when the button is pressed.
 */
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { IconTile } from '#/components/screen/IconTile';
import { Screen } from '#/components/screen/Screen';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';

/**
 * Each entry holds an icon, the key of a name and the key of a text, in the order in which the
 * cards unpack them. The position gives the number shown, so index 0 becomes 1. The name also
 * serves as React's key and must stay unique.
 */
const steps = [
  ['account-multiple', 'accessControl.stepClient', 'accessControl.stepClientText'],
  ['clock', 'accessControl.stepTime', 'accessControl.stepTimeText'],
  ['anquan', 'accessControl.stepGuard', 'accessControl.stepGuardText'],
] as const;

/** Explains in three steps how to limit when clients may use the Internet. The button opens the list of clients. */
export default function AccessControlIndex({ route }: ScreenProps<'AccessControlIndex'>) {
  const t = I18n.t;
  const { network, fromNimbo } = route.params;
  useHeader({ title: t('accessControl.accessControl'), subtitle: network.networkName });
  return (
    <Screen
      foot={
        <Button type="primary" onPress={() => navigate('AclUserList', { network, fromNimbo })}>
          {t('accessControl.stepClient')}
        </Button>
      }
    >
      <View style={styles.head}>
        <Text role="heading" style={[type.title, styles.centred]}>
          {t('accessControl.introTitle')}
        </Text>
        <Text style={[type.text, styles.centred]}>{t('accessControl.introText')}</Text>
      </View>
      {steps.map(([icon, name, text], index) => (
        <Card key={name} style={styles.step}>
          <IconTile name={icon} size={56} round />
          <View style={styles.words}>
            <Text style={type.name}>
              <Text style={styles.number}>{index + 1} </Text>
              {t(name)}
            </Text>
            <Text style={type.text}>{t(text)}</Text>
          </View>
        </Card>
      ))}
    </Screen>
  );
}

/**
 * `words` takes the width that the icon leaves, so long texts wrap inside the card. `number` sets
 * only a colour, since nested text inherits the rest.
 */
const styles = StyleSheet.create({
  head: { gap: space.s, paddingVertical: space.l },
  centred: { textAlign: 'center' },
  step: { flexDirection: 'row', alignItems: 'center', gap: space.l },
  words: { flex: 1, gap: space.xs },
  number: { color: Colors.primary5 },
});
