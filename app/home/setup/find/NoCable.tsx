import { StyleSheet, Text } from 'react-native';
import { Button } from '#/components/kit/Button';
import type { Drawing } from '#/components/picture/drawing';
import { Picture } from '#/components/picture/Picture';
import { Card } from '#/components/screen/Card';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { type } from '#/components/theme';
import { judgeNewVersion } from '#/core/helpers/version';
import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';

/** The first version of the firmware that can repeat another Wi-Fi. */
const REPEATS_SINCE = 60;

type Props = {
  picture: Drawing;
  router: DeviceRecord | undefined;
  onRetry: () => void;
  onBridge: () => void;
  onMesh: () => void;
};

/**
 * Tells the user that no cable is plugged into the router's Internet port. He can check again, let the router repeat
 * another Wi-Fi, or pair it with another router.
 */
export function NoCable({ picture, router, onRetry, onBridge, onMesh }: Props) {
  const t = I18n.t;
  return (
    <Screen
      foot={
        <Button type="primary" onPress={onRetry}>
          {t('createNet.checkNetRestry')}
        </Button>
      }
    >
      <Card style={styles.card}>
        <Text role="heading" style={[type.title, styles.centred]}>
          {t('createNet.lineNotAccess')}
        </Text>
        <Picture source={picture} style={styles.picture} />
        <Text style={[type.text, styles.centred]}>{t('createNet.lineNotAccessTips')}</Text>
      </Card>
      <Rows title={t('createNet.withoutCable')}>
        {judgeNewVersion(router?.softwareVersion, REPEATS_SINCE) ? (
          <Row
            icon="wifi"
            title={t('createNet.wirelessBridge')}
            note={t('createNet.wirelessBridgeTips')}
            onPress={onBridge}
          />
        ) : null}
        <Row
          icon="router-network"
          title={t('createNet.oneKeyMesh')}
          note={t('createNet.oneKeyMeshNote')}
          onPress={onMesh}
        />
      </Rows>
    </Screen>
  );
}

const styles = StyleSheet.create({
  card: { alignItems: 'center' },
  picture: { width: 280 },
  centred: { textAlign: 'center' },
});
