import { StyleSheet, Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { ask } from '#/components/overlay/ask';
import { refuse } from '#/components/overlay/refuse';
import { Picture } from '#/components/picture/Picture';
import { Card } from '#/components/screen/Card';
import { Notice } from '#/components/screen/Notice';
import { Screen } from '#/components/screen/Screen';
import { type } from '#/components/theme';
import { navigate } from '#/core/navigation';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { requestPermission } from '#/platform/phone';

const openScanner = async () => {
  const { success, msg } = await requestPermission({ type: 'camera', tipTextPre: I18n.t('common.scanQrCode') });
  if (!success) return refuse(msg);
  navigate('ScanDeviceQrCode', {});
};

const scanIfSignedIn = () => {
  if (store.getState().app.nimboAuth) return void openScanner();
  ask({
    title: I18n.t('createNetPreWork.alertTitle'),
    message: I18n.t('createNetPreWork.loginNow'),
    buttons: [
      { text: I18n.t('common.cancel'), style: 'cancel' },
      { text: I18n.t('createNetPreWork.login'), onPress: () => navigate('Login') },
    ],
  });
};

/**
 * Shows how to connect switches and gateways without Wi-Fi before they are added. The button leads on to the scanner
 * for their codes.
 */
export default function CreateLoqPreWork() {
  const t = I18n.t;
  useHeader({ title: t('createNetPreWork.addSWGW') });
  return (
    <Screen
      foot={
        <Button type="primary" onPress={scanIfSignedIn}>
          {t('createNetPreWork.confirmAndAdd')}
        </Button>
      }
    >
      <Card style={styles.card}>
        <Picture
          source={{
            kind: 'chain',
            nodes: [{ icon: 'web' }, { icon: 'router-network' }, { icon: 'server-network' }],
            links: 'cable',
          }}
          style={styles.picture}
        />
        <Text role="heading" style={[type.title, styles.centred]}>
          {t('createNetPreWork.confirmSWVUconnectedAndPowerUp')}
        </Text>
        <Text style={[type.text, styles.centred]}>{t('createNetPreWork.connectInternet')}</Text>
      </Card>
      <Notice tone="primary" text={t('createNetPreWork.tipSWAutoDetect')} />
    </Screen>
  );
}

const styles = StyleSheet.create({
  card: { alignItems: 'center' },
  picture: { width: 240 },
  centred: { textAlign: 'center' },
});
