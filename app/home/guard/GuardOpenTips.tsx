/*
 * Draws an introduction with a picture, a card of texts and a button at the foot. Apart from the
 * network's name in the header, what it shows is fixed, so it has no loading or error state. The
 * one decision is made on the press of the button, where the abilities of the router choose the
 * next page.
 */
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { IconTile } from '#/components/screen/IconTile';
import { Screen } from '#/components/screen/Screen';
import { radius, space, tones, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { hasGuardService } from './guarded';
import { useGuarded } from './useGuarded';

/**
 * Pairs of an icon and the key of its text. The icon is also the React key of its line, so each
 * may appear only once.
 */
const uses = [
  ['bed', 'guardKid.useTimes'],
  ['controller', 'guardKid.useApps'],
  ['wifi-off', 'guardKid.useOff'],
] as const;

/** Explains the limits for children while no client has any, and leads to the choice of a client. */
export default function GuardOpenTips({ route }: ScreenProps<'GuardOpenTips'>) {
  const t = I18n.t;
  // A missing `fromNimbo` counts as `true`, while an explicit `false` is kept. The value is passed
  // on to either next page.
  const { network, fromNimbo = true } = route.params;
  useHeader({ title: t('guardKid.title'), subtitle: network.networkName });
  // Reads the clients early, for the next page.
  useGuarded(network);
  // The two pages belong to different kinds of routers: those with the guard service, and older
  // ones that only keep offline times.
  const chooseClient = () =>
    hasGuardService(network)
      ? navigate('GuardStaList', { network, fromNimbo })
      : navigate('AclUserList', { network, fromNimbo });
  return (
    <Screen
      foot={
        <Button type="primary" onPress={chooseClient}>
          {t('guardKid.start')}
        </Button>
      }
    >
      <View style={styles.picture} aria-hidden>
        <Iconfont name="shield-check" size={96} color={Colors.primary5} />
      </View>
      <Card style={styles.card}>
        <View style={styles.words}>
          <Text role="heading" style={type.title}>
            {t('guardKid.openTitle')}
          </Text>
          <Text style={type.text}>{t('guardKid.openText')}</Text>
        </View>
        {uses.map(([icon, text]) => (
          <View key={icon} style={styles.use}>
            <IconTile name={icon} size={36} />
            <Text style={styles.useText}>{t(text)}</Text>
          </View>
        ))}
      </Card>
    </Screen>
  );
}

/**
 * `flex: 1` comes after the spread of `type.row` and lets a long text wrap beside its icon.
 */
const styles = StyleSheet.create({
  picture: {
    height: 175,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.card,
    backgroundColor: tones.primary.ground,
  },
  card: { gap: space.l },
  words: { gap: space.s },
  use: { flexDirection: 'row', alignItems: 'center', gap: space.m },
  useText: { ...type.row, flex: 1 },
});
