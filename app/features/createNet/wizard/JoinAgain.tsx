import { type ReactElement, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { Button } from '#/components/kit/Button';
import { pickWifi } from '#/components/network/pickWifi';
import { Picture } from '#/components/picture/Picture';
import { Card } from '#/components/screen/Card';
import { LateNotice } from '#/components/screen/LateNotice';
import { Screen } from '#/components/screen/Screen';
import { space, type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { I18n } from '#/core/text/I18n';

type Props = {
  top?: ReactElement;
  ssidName: string;
  onJoined: () => void;
  /** Goes on without that Wi-Fi, if possible. */
  onSkip?: () => void;
  skipText?: string;
};

/**
 * Asks the user to join the devices' Wi-Fi again, which the phone has left, and checks that he has chosen the right
 * one. With `onSkip` he can go on without it.
 */
export function JoinAgain({ top, ssidName, onJoined, onSkip, skipText }: Props) {
  const t = I18n.t;
  const [fault, setFault] = useState<string>();
  const join = useWrite(
    async () => {
      const name = await pickWifi();
      if (name && name !== ssidName) throw new Error(t('createNet2.onOtherWifi', { name }));
      return !!name;
    },
    [],
    (isOn) => {
      if (isOn) onJoined();
    },
    { setFault },
  );
  const joinButton = (
    <Button key="join" type="primary" loading={join.isBusy} onPress={() => join.run()}>
      {t('createNet2.disAndReconnect')}
    </Button>
  );
  const skipButton = (
    <Button key="skip" disabled={join.isBusy} onPress={onSkip}>
      {skipText ?? t('createNet2.goOnWithout')}
    </Button>
  );
  return (
    <Screen top={top} foot={onSkip ? [skipButton, joinButton] : joinButton}>
      {fault ? <LateNotice tone="danger" text={fault} /> : null}
      <Card style={styles.card}>
        <Picture source={{ kind: 'wifi', name: ssidName }} style={styles.picture} />
        <Text role="heading" style={[type.title, styles.centred]}>
          {t('createNet2.reconnectToConfig')}
        </Text>
        <Text style={[type.text, styles.centred]}>{t('createNet2.reconnectWiFi', { name: ssidName })}</Text>
      </Card>
    </Screen>
  );
}

const styles = StyleSheet.create({
  card: { alignItems: 'center', paddingVertical: space.xl },
  picture: { width: 220 },
  centred: { textAlign: 'center' },
});
