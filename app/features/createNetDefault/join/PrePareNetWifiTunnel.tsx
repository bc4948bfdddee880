import { StyleSheet, Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Picture } from '#/components/picture/Picture';
import { Card } from '#/components/screen/Card';
import { Screen } from '#/components/screen/Screen';
import { space, type } from '#/components/theme';
import { navigate, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { hostOf } from '#/features/createNet';

/**
 * Says what must be ready on site before the phone looks for the devices of a project that it isn't near. There is no
 * Wi-Fi to join for that.
 */
export default function PrePareNetWifiTunnel({ route }: ScreenProps<'PrePareNetWifiTunnel'>) {
  const t = I18n.t;
  const { mainDeviceIp } = route.params;
  useHeader({ title: t('createNet2.addProj'), subtitle: hostOf(mainDeviceIp) });
  const goOn = () =>
    navigate('FindNetTopoTunnel', {
      SSID: '',
      isSsidConnected: true,
      isNewNetwork: true,
      showLoadingPortText: '',
      mainDeviceIp,
    });
  return (
    <Screen
      foot={
        <Button type="primary" onPress={goOn}>
          {t('createNet2.lookFromAfar')}
        </Button>
      }
    >
      <Card style={styles.card}>
        <Picture
          source={{ kind: 'chain', nodes: [{ icon: 'cellphone' }, { icon: 'router-network' }], links: 'radio' }}
          style={styles.picture}
        />
        <Text role="heading" style={[type.title, styles.centred]}>
          {t('createNet2.fromAfar')}
        </Text>
        <Text style={[type.text, styles.centred]}>{t('createNet2.fromAfarText')}</Text>
      </Card>
    </Screen>
  );
}

const styles = StyleSheet.create({
  card: { alignItems: 'center', paddingVertical: space.xl },
  picture: { width: 220 },
  centred: { textAlign: 'center' },
});
