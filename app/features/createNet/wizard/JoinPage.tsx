import { StyleSheet, Text } from 'react-native';
import { Button } from '#/components/kit/Button';
import { LoadingModal } from '#/components/overlay/LoadingModal';
import { Picture } from '#/components/picture/Picture';
import { Card } from '#/components/screen/Card';
import { Notice } from '#/components/screen/Notice';
import { Screen } from '#/components/screen/Screen';
import { space, type } from '#/components/theme';
import { I18n } from '#/core/text/I18n';

type Props = {
  /** The new devices are wireless bridges. */
  isBridge?: boolean;
  /** The Wi-Fi that the phone is on already, and what the user can do with it. */
  joinedWifi?: { name: string; text: string } | '';
  /** No device answers on the phone's Wi-Fi. */
  isDeviceMissing: boolean;
  /** The phone has left the Wi-Fi several times. */
  isStuck: boolean;
  /** The text key of the current action. */
  busyTextKey?: string;
  isOpening: boolean;
  onJoin: () => void;
  onOther: () => void;
  onOpen: () => void;
};

/**
 * Asks the user to join a new device's Wi-Fi. If the phone is on one already, he can go on with it or choose another.
 */
export function JoinPage({ isBridge, joinedWifi, isDeviceMissing, isStuck, busyTextKey, isOpening, ...on }: Props) {
  const { onJoin, onOther, onOpen } = on;
  const t = I18n.t;
  return (
    <Screen
      foot={
        joinedWifi
          ? [
              <Button key="other" onPress={onOther}>
                {t('createNet2.addOtherNetwork')}
              </Button>,
              <Button key="manage" type="primary" loading={isOpening} onPress={onOpen}>
                {t('createNet2.directManage')}
              </Button>,
            ]
          : [
              <Button key="join" type="primary" onPress={onJoin}>
                {t('createNet2.goForConnect')}
              </Button>,
            ]
      }
    >
      {joinedWifi ? (
        <Card style={styles.card}>
          <Picture source={{ kind: 'wifi', name: joinedWifi.name, joined: true }} style={styles.picture} />
          <Text role="heading" style={[type.title, styles.centred]}>
            {t('createNet2.onNetwork', { name: joinedWifi.name })}
          </Text>
          <Text style={[type.text, styles.centred]}>{joinedWifi.text}</Text>
        </Card>
      ) : (
        <>
          {isDeviceMissing ? <Notice text={t('createNet2.wifiNotThere')} /> : null}
          {isStuck ? <Notice text={t('createNet2.manyTries')} /> : null}
          <Card style={styles.card}>
            <Picture
              source={{ kind: 'wifi', name: isBridge ? '@Tolvar-bXXXX' : '@Tolvar-mXXXX' }}
              style={styles.picture}
            />
            <Text role="heading" style={[type.title, styles.centred]}>
              {t('createNet2.joinDeviceWifi')}
            </Text>
            <Text style={[type.text, styles.centred]}>{t('createNet2.joinDeviceWifiText')}</Text>
          </Card>
        </>
      )}
      <LoadingModal visible={!!busyTextKey} txt={busyTextKey && t(busyTextKey)} />
    </Screen>
  );
}

const styles = StyleSheet.create({
  card: { alignItems: 'center', paddingVertical: space.xl },
  picture: { width: 220 },
  centred: { textAlign: 'center' },
});
