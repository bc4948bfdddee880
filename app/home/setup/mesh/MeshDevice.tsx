import { useEffect, useState } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import type { IconName } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import type { Drawing } from '#/components/picture/drawing';
import { Picture } from '#/components/picture/Picture';
import { Card } from '#/components/screen/Card';
import { ResultHeader } from '#/components/screen/ResultHeader';
import { Screen } from '#/components/screen/Screen';
import { space, type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { replace, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { atMainDevice } from '#/model/onSite/mainDeviceSession';
import { demandWriting } from '#/model/share/demandWriting';
import { HomeLoadingRing } from '../HomeLoadingRing';
import { pair } from './pairing';

type Reason = { title: string; more?: string; tips: string; picture: Drawing };

const warningPicture = (icon: IconName): Drawing => ({
  kind: 'one',
  icon: 'router-wireless',
  mark: { icon, tone: 'warning' },
});

const reasons: Reason[] = [
  { title: 'mesh.meshFailTitle1', tips: 'mesh.meshFailTips1', picture: warningPicture('flash-off') },
  { title: 'mesh.meshFailTitle2', tips: 'mesh.meshFailTips2', picture: warningPicture('wifi-off') },
  {
    title: 'mesh.meshFailTitle3',
    more: 'mesh.meshFailTitle31',
    tips: 'mesh.meshFailTips3',
    picture: warningPicture('restart'),
  },
  { title: 'mesh.meshFailTitle3', tips: 'mesh.meshFailTips3', picture: warningPicture('lightbulb') },
];

const ReasonRow = ({ title, more, tips, picture }: Reason) => (
  <Card>
    <View style={styles.reason}>
      <Picture source={picture} style={styles.picture} />
      <View style={styles.words}>
        <Text style={type.label}>{I18n.t(title)}</Text>
        {more ? <Text style={type.text}>{I18n.t(more)}</Text> : null}
        <Text style={type.note}>{I18n.t(tips)}</Text>
      </View>
    </View>
  </Card>
);

/** Lets the new router join the home as soon as the page opens. If that fails, lists likely reasons. */
export default function MeshDevice({ route }: ScreenProps<'MeshDevice'>) {
  const t = I18n.t;
  const { network, device } = route.params;
  const { height } = useWindowDimensions();
  useHeader({ title: t('mesh.meshing') });
  const [fault, setFault] = useState<string>();
  /** Lets the home's main router take in the new one, then opens the last page. */
  const pairing = useWrite(
    async () => {
      const report = (success: boolean) => trackEvent(eventRecords.rspMeshDevice, { success }, { network });
      await demandWriting(network);
      try {
        await atMainDevice(network, (host, sid) => pair({ host, sid }, [device]));
        report(true);
      } catch (error) {
        report(false);
        throw error;
      }
    },
    [],
    () => replace('MeshSuccess', { network, device }),
    { name: `mesh ${device.mac}`, setFault },
  );
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, from the beginning
  useEffect(() => pairing.run(), []);
  const retryMesh = () => {
    trackEvent(eventRecords.evClickMeshRestry);
    pairing.run();
  };

  if (pairing.isBusy || !fault) {
    return (
      <Screen style={{ paddingTop: height / 5 }}>
        <HomeLoadingRing
          loading
          text={t('mesh.joining', { name: device.hostName || device.deviceType })}
          subTips={t('createNet.plsWaitTips')}
        />
      </Screen>
    );
  }
  return (
    <Screen
      foot={
        <Button type="primary" onPress={retryMesh}>
          {t('common.retry')}
        </Button>
      }
    >
      <ResultHeader tone="warning" title={t('mesh.meshFail')} text={t('mesh.meshFailTips')} />
      {reasons.map((reason, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: always the same four
        <ReasonRow key={index} {...reason} />
      ))}
    </Screen>
  );
}

const styles = StyleSheet.create({
  reason: { flexDirection: 'row', alignItems: 'center', gap: space.l },
  picture: { width: 64 },
  words: { flex: 1, gap: 2 },
});
