import type { ReactNode } from 'react';
import { StyleSheet, Text } from 'react-native';
import { getImage } from '#/components/picture/getImage';
import { Picture } from '#/components/picture/Picture';
import { Card } from '#/components/screen/Card';
import { space, type } from '#/components/theme';
import { Constant } from '#/core/constants/Constant';
import { I18n } from '#/core/text/I18n';
import { DISTANCE_BRIDGE_MODELS } from '#/model/catalog/models';

/** Explains how the phone joins the Wi-Fi of a wireless bridge. `children`: another way to find the bridge. */
export function BridgeWifi({ wifiName, children }: { wifiName?: string; children?: ReactNode }) {
  const t = I18n.t;
  const [first, second] = DISTANCE_BRIDGE_MODELS;
  return (
    <>
      <Card style={styles.card}>
        <Picture
          source={wifiName ? { kind: 'wifi', name: wifiName } : getImage(t('imgPath.BridgeCreate_tolvarBxxxx'))}
          style={styles.picture}
        />
        <Text role="heading" style={[type.title, styles.centred]}>
          {t('netBridgeMng.connectionBridge')}
        </Text>
        <Text style={[type.text, styles.centred]}>{t('netBridgeMng.connectToBridge')}</Text>
      </Card>
      {children}
      <Card title={t('common.notice')}>
        <Text style={type.text}>{t('netBridgeMng.waitSecondsBeforeConnectingAgain')}</Text>
        <Picture source={getImage(t('imgPath.BridgeCreate_bridgeReboot'))} style={styles.small} />
        <Text style={type.text}>{t('netBridgeMng.wifiHidden')}</Text>
        <Text style={type.text}>{t('netBridgeMng.mngWiFi')}</Text>
      </Card>
      <Card title={t('netBridgeMng.announcements')}>
        <Text style={type.text}>
          {Constant.isIntlVersion()
            ? t('netBridgeMng.bridgeWirelessTip')
            : t('netBridgeMng.connect', { first, second })}
        </Text>
      </Card>
    </>
  );
}

const styles = StyleSheet.create({
  card: { alignItems: 'center', paddingVertical: space.xl },
  picture: { width: 220 },
  small: { width: 160, alignSelf: 'center' },
  centred: { textAlign: 'center' },
});
