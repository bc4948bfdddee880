import { useState } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import QRCode from 'react-native-qrcode-svg';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { Screen } from '#/components/screen/Screen';
import { fill, radius, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { getAppName } from '#/platform/phone';
import { renderCardButtons } from './CardButtons';
import { getDownloadAddress } from './getDownloadAddress';
import { useDrawnCard } from './useDrawnCard';

const QR_SIZE = 140;
const LOGO_SIZE = 40;

/**
 * Shows a card with a QR code with which friends can download the application. The user can save the card as a picture
 * or send it.
 */
export default function ShareHomeApp() {
  const t = I18n.t;
  useHeader({ title: t('shareHomeApp.title') });
  const width = Math.min(useWindowDimensions().width - 2 * space.l, 400);
  const [address] = useState(getDownloadAddress);
  const drawnCard = useDrawnCard(getAppName());
  return (
    <Screen style={styles.page} foot={renderCardButtons(drawnCard)}>
      <View ref={drawnCard.card} collapsable={false} style={[styles.card, { width, minHeight: width + 70 }]}>
        <Iconfont name="home-heart" size={56} color={Colors.white} />
        <Text style={styles.name}>{getAppName()}</Text>
        <View role="img" aria-label={t('shareHomeApp.code')} style={styles.code}>
          <QRCode value={address} size={QR_SIZE} ecl="Q" color={Colors.text0} backgroundColor={Colors.bg3} />
          <View style={styles.middle}>
            <View style={styles.logo}>
              <Iconfont name="home-heart" size={26} color={Colors.white} />
            </View>
          </View>
        </View>
        <Text style={styles.line}>{t('shareHomeApp.line')}</Text>
      </View>
      <Text style={styles.tip}>{t('shareHomeApp.tip')}</Text>
    </Screen>
  );
}

const styles = StyleSheet.create({
  page: { alignItems: 'center', gap: space.l },
  card: {
    alignItems: 'center',
    justifyContent: 'center',
    gap: space.l,
    padding: space.l,
    borderRadius: radius.card,
    backgroundColor: Colors.primary5,
  },
  name: { ...type.figure, color: Colors.white, textAlign: 'center' },
  code: { padding: space.m, borderRadius: radius.tile, backgroundColor: Colors.bg3 },
  middle: { ...fill, alignItems: 'center', justifyContent: 'center' },
  logo: {
    width: LOGO_SIZE,
    height: LOGO_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.badge,
    backgroundColor: Colors.primary5,
  },
  line: { ...type.text, color: Colors.white, textAlign: 'center' },
  tip: { ...type.text, color: Colors.text2, textAlign: 'center' },
});
