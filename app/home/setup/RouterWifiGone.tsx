import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { Button } from '#/components/kit/Button';
import { pickWifi } from '#/components/network/pickWifi';
import { Picture } from '#/components/picture/Picture';
import { Card } from '#/components/screen/Card';
import { Screen } from '#/components/screen/Screen';
import { type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { platformName } from '#/platform/phone';
import { readCurrentSsid } from '#/services/device/phoneWifi';

type Props = {
  ssidName: string;
  /** The Wi-Fi that the phone is on instead, if any. */
  current?: string;
  onJoined: () => void;
};

/**
 * Tells the user that the phone has left the router's Wi-Fi, and lets him join it again. `onJoined` is called once he
 * has.
 */
export function RouterWifiGone({ ssidName, current = '', onJoined }: Props) {
  const t = I18n.t;
  const [joinedSsid, setJoinedSsid] = useState(current);
  const join = useWrite(
    async () => {
      trackEvent(eventRecords.evClickNwCkDevWifiErr, { currentWifiName: await readCurrentSsid(), ssidName });
      const name = await pickWifi();
      return { name };
    },
    [],
    ({ name }) => {
      if (name === ssidName) onJoined();
      else setJoinedSsid(name);
    },
  );
  return (
    <Screen
      foot={
        <Button type="primary" loading={join.isBusy} onPress={() => join.run()}>
          {t('createNet.gotoConWifi')}
        </Button>
      }
    >
      <Card style={styles.card}>
        <Text role="heading" style={[type.title, styles.centred]}>
          {t(joinedSsid ? 'createNet.wifiGooutTips' : 'createNet.wifiGoneTips', {
            currentSsidName: joinedSsid,
            ssidName,
          })}
        </Text>
        <Picture source={{ kind: 'wifi', name: ssidName }} style={styles.picture} />
        {platformName === 'ios' ? <Text style={[type.text, styles.centred]}>{t('components.joinWifiIos')}</Text> : null}
      </Card>
    </Screen>
  );
}

const styles = StyleSheet.create({
  card: { alignItems: 'center' },
  picture: { width: 240 },
  centred: { textAlign: 'center' },
});
