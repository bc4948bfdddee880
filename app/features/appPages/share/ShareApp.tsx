import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import QRCode from 'react-native-qrcode-svg';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { getImage } from '#/components/picture/getImage';
import { Picture } from '#/components/picture/Picture';
import { Screen } from '#/components/screen/Screen';
import { fill, radius, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { toast } from '#/core/helpers/toast';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { clipboard } from '#/platform/clipboard';
import { getAppName } from '#/platform/phone';
import { share } from '#/platform/sharing';
import { getWebPages } from '#/services/cloud/webPages';

const QR_SIZE = 127;

/** Shows a QR code that leads to the application, and lets the user copy or send its link. */
export default function ShareApp() {
  useHeader({ title: I18n.t('share.shareApp') });
  const width = Math.min(useWindowDimensions().width, 560);
  const url = getWebPages().download;
  const copy = () =>
    clipboard.setString(url).then(
      () => toast.showCenterTips(I18n.t('share.copied')),
      () => toast.showCenterTips(I18n.t('share.notCopied')),
    );
  const send = () => {
    trackEvent(eventRecords.evShareApp);
    share({ title: getAppName(), text: I18n.t('share.appText', { appName: getAppName() }), url }).catch((error) =>
      toast.showCenterTips((error as Error).message),
    );
  };
  return (
    <Screen style={styles.page}>
      <View style={{ width, height: (width * 318) / 360 }}>
        <Picture source={getImage('updateBg')} style={styles.ground} />
        <View role="img" aria-label={I18n.t('share.code')} style={styles.code}>
          <QRCode value={url} size={QR_SIZE - 16} color={Colors.text0} backgroundColor={Colors.bg3} />
        </View>
        <Text style={styles.name}>{getAppName()}</Text>
      </View>
      <Text style={styles.tip}>{I18n.t('share.tip')}</Text>
      <Button size="middle" onPress={() => void copy()} style={styles.copy}>
        {I18n.t('netInfo.copyLink')}
      </Button>
      <Button type="primary" size="large" onPress={send}>
        {I18n.t('share.send')}
      </Button>
    </Screen>
  );
}

const styles = StyleSheet.create({
  page: { alignItems: 'center', padding: 0, gap: space.l },
  ground: { ...fill, width: '100%', height: '100%' },
  code: {
    position: 'absolute',
    top: 53,
    left: 37,
    width: QR_SIZE,
    height: QR_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.tile,
    backgroundColor: Colors.bg3,
  },
  name: { ...type.figure, position: 'absolute', left: 37, right: 37, top: 53 + QR_SIZE + space.l, color: Colors.white },
  tip: { ...type.text, color: Colors.text2, textAlign: 'center', marginHorizontal: space.xl },
  copy: { width: 'auto', paddingHorizontal: space.l },
});
