/*
 * Prepares the user for setting up the gateway with two captioned pictures and a notice, and
 * offers the ways onward in the foot. One button opens the phone's Wi-Fi list, through a settings
 * address where the platform has one and otherwise through the platform's own call. The other goes
 * on to `GatewayGuide`, on the user's word alone, as nothing here checks which Wi-Fi was joined.
 * Two links lead to answers in `Faq` for those who are stuck.
 */
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Press } from '#/components/kit/Press';
import { getImage } from '#/components/picture/getImage';
import { Picture } from '#/components/picture/Picture';
import { Notice } from '#/components/screen/Notice';
import { Screen } from '#/components/screen/Screen';
import { radius, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { openLink } from '#/platform/links';
import { wifi } from '#/platform/wifi';

/**
 * The names are keys below `imgPath`, so each language can have its own picture. Their order
 * counts, as the captions are found by position: the first belongs to `gatewayGuide.before1`, the
 * second to `gatewayGuide.before2`.
 */
const pictures = ['NetInfoDetail_FindCamera_tipImg1', 'CreatNet2_PrePareNetWiFi_tolvarXxxxx'];

/** Opens the phone's own list of Wi-Fi networks. */
const chooseWifi = () =>
  (wifi.settingsAddress ? openLink(wifi.settingsAddress) : wifi.chooseWifi()).catch((error) =>
    console.log('the list of Wi-Fi networks did not open', error),
  );

/** Explains how to connect the gateway and join its Wi-Fi, before it is set up. */
export default function GatewayGuidePre() {
  useHeader({ title: I18n.t('gatewayGuide.guideTitle'), style: styles.header });
  // Leaves 60 of the window's width free and stops growing at a window of 560. A window of 390
  // gives 330, and one of 800 gives 500.
  const width = Math.min(useWindowDimensions().width, 560) - 60;
  // Keeps the frame's proportions at 293 to 227, so a width of 330 gives a height of about 256.
  const size = { width, height: (width * 227) / 293 };
  // The links pass positions in the list of questions, 0 and 2, so a new order of those questions
  // would make them lead to other answers.
  const foot = (
    <View style={styles.foot}>
      <View style={styles.row}>
        <Button onPress={() => void chooseWifi()} style={styles.button}>
          {I18n.t('gatewayGuide.openWifi')}
        </Button>
        <Button
          onPress={() => navigate('GatewayGuide')}
          style={[styles.button, styles.next]}
          textStyle={styles.nextText}
        >
          {I18n.t('gatewayGuide.joined')}
        </Button>
      </View>
      <View style={styles.row}>
        <Press role="link" reach={8} onPress={() => navigate('Faq', { index: 0 })}>
          <Text style={styles.link}>{I18n.t('gatewayGuide.noWifi')}</Text>
        </Press>
        <Press role="link" reach={8} onPress={() => navigate('Faq', { index: 2 })}>
          <Text style={styles.link}>{I18n.t('gatewayGuide.reset')}</Text>
        </Press>
      </View>
    </View>
  );
  return (
    <Screen style={styles.content} foot={foot}>
      {pictures.map((name, index) => (
        <View key={name} style={[styles.step, { width }]}>
          <Text style={type.name}>{I18n.t(`gatewayGuide.before${index + 1}`)}</Text>
          <View style={[styles.frame, size]}>
            <Picture source={getImage(I18n.t(`imgPath.${name}`))} style={styles.picture} />
          </View>
        </View>
      ))}
      <Notice text={I18n.t('gatewayGuide.stay')} />
    </Screen>
  );
}

/**
 * The calculated size is that of the frame, padding included. The picture fills what the padding
 * leaves, and is therefore somewhat smaller.
 */
const styles = StyleSheet.create({
  header: { boxShadow: 'none' },
  content: { alignItems: 'center', gap: space.l },
  step: { gap: space.s },
  frame: {
    alignItems: 'center',
    justifyContent: 'center',
    padding: space.l,
    borderRadius: radius.card,
    backgroundColor: Colors.bg3,
  },
  picture: { width: '100%', height: '100%' },
  foot: { gap: space.l, paddingBottom: space.xs },
  row: { flexDirection: 'row', justifyContent: 'center', gap: space.l },
  button: { width: 130, height: 50, paddingHorizontal: space.s },
  next: { borderColor: Colors.primary5 },
  nextText: { color: Colors.primary5 },
  link: { ...type.text, color: Colors.primary5 },
});
