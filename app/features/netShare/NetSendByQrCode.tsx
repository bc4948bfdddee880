import { StyleSheet, Text, View } from 'react-native';
import QRCode from 'react-native-qrcode-svg';
import { useHeader } from '#/components/header/useHeader';
import { Card } from '#/components/screen/Card';
import { Screen } from '#/components/screen/Screen';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { goBackToPage } from '#/core/helpers/goBack';
import { type ScreenProps, useBackButton } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';

/**
 * Confirms that the network was handed over to its owner, and says in which application he finds it. Shows a code for
 * him to scan if the cloud has sent one. Back leads to the projects.
 */
export default function NetSendByQrCode({ route }: ScreenProps<'NetSendByQrCode'>) {
  const t = I18n.t;
  const { phone, qrCodeUrl, isAtHome = true } = route.params.sendParams;
  const onBack = () => goBackToPage(undefined, 'HomeTabs');
  useHeader({ title: t('NetSend.title1'), onBack });
  useBackButton(onBack);
  return (
    <Screen centred>
      <Card style={styles.card}>
        <Text style={[type.name, styles.centred]}>{t('NetSend.sendTo', { phone })}</Text>
        {qrCodeUrl ? (
          <View role="img" aria-label={t('NetSend.scan')} style={styles.code}>
            <QRCode value={qrCodeUrl} size={118} color={Colors.text0} backgroundColor={Colors.bg3} />
            <Text style={type.note}>{t('NetSend.scan')}</Text>
          </View>
        ) : null}
        <Text style={[type.row, styles.centred]}>{t('NetSend.bossGetNet')}</Text>
        <Text style={[type.note, styles.centred]}>{t(isAtHome ? 'NetSend.bossGetNetUsage' : 'NetSend.notAtHome')}</Text>
      </Card>
    </Screen>
  );
}

const styles = StyleSheet.create({
  card: { alignItems: 'center', gap: space.m, paddingVertical: space.xl },
  code: { alignItems: 'center', gap: space.s, padding: space.s },
  // A long address breaks within the card.
  centred: { alignSelf: 'stretch', textAlign: 'center' },
});
