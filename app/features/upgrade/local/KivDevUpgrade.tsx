import { useEffect, useRef, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { pickWifi } from '#/components/network/pickWifi';
import { ask } from '#/components/overlay/ask';
import { getImage } from '#/components/picture/getImage';
import { Picture } from '#/components/picture/Picture';
import { Card } from '#/components/screen/Card';
import { Empty } from '#/components/screen/Empty';
import { RunProgress } from '#/components/screen/RunProgress';
import { Screen } from '#/components/screen/Screen';
import { type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { back, type ScreenProps } from '#/core/navigation';
import { reasonOf } from '#/core/reasonOf';
import { I18n } from '#/core/text/I18n';
import { versionLabel } from '../versionLabel';
import { FACTORY_ADDRESS, prepareFactoryPoint, refuseWifi } from './factoryPoint';
import { doDeviceUpGrade } from './uploadFirmware';

type UpgradeStage =
  { at: 'wifi' } | { at: 'reading' } | { at: 'sent' } | { at: 'sending'; version: string; percent: number };

/**
 * Upgrades one access point that is new, before it belongs to any network. The user joins its own Wi-Fi, and the phone
 * then sends it the firmware.
 */
export default function KivDevUpgrade({ route }: ScreenProps<'KivDevUpgrade'>) {
  useHeader({ title: I18n.t('localUpgrade.apUpgrade') });
  const [stage, setStage] = useState<UpgradeStage>({ at: 'wifi' });
  const isClosed = useRef(false);
  useEffect(() => {
    isClosed.current = false;
    return () => {
      isClosed.current = true;
    };
  }, []);
  const leave = () => back(route);

  /** Leads back to the first step. `tip`: why. */
  const returnToWifi = (tip: string) => {
    setStage({ at: 'wifi' });
    toast.showCenterTips(tip, 1500);
  };

  /** Sends the firmware to the access point. Throws with a text for the user. */
  const upgrade = async () => {
    const accessPoint = await prepareFactoryPoint();
    if (isClosed.current) return;
    if (!accessPoint) return leave();
    const { sid, sn, firmware } = accessPoint;
    const showPercent = (percent: number) =>
      setStage({ at: 'sending', version: versionLabel(firmware.versionCode), percent });
    showPercent(0);
    const fault = await doDeviceUpGrade(FACTORY_ADDRESS, sid, sn, firmware, showPercent);
    if (fault) throw new Error(fault);
    setStage({ at: 'sent' });
  };

  const { run, isBusy } = useWrite(async () => {
    const ssid = await pickWifi();
    if (isClosed.current) return;
    if (!ssid) return returnToWifi(I18n.t('localUpgrade.cannotConnWifi'));
    setStage({ at: 'reading' });
    const refusal = await refuseWifi(ssid);
    if (isClosed.current) return;
    if (refusal) return returnToWifi(refusal);
    try {
      await upgrade();
    } catch (error) {
      ask({
        message: reasonOf(error),
        buttons: [{ text: I18n.t('common.gotit'), onPress: leave }],
        cancelable: false,
      });
    }
  }, []);

  if (stage.at === 'wifi') {
    return (
      <Screen
        foot={
          <Button type="primary" loading={isBusy} onPress={run}>
            {I18n.t('localUpgrade.goConn')}
          </Button>
        }
      >
        <Card>
          <Text role="heading" style={type.title}>
            {I18n.t('localUpgrade.connWifi')}
          </Text>
          <Text style={type.text}>{I18n.t('localUpgrade.connNewPrj')}</Text>
          <Picture source={getImage(I18n.t('imgPath.KivDevUpgrade_tolvarSxxxx'))} style={styles.picture} />
        </Card>
      </Screen>
    );
  }
  if (stage.at === 'sent') {
    return (
      <Screen
        foot={
          <Button type="primary" onPress={leave}>
            {I18n.t('localUpgrade.returnApkDownLoad')}
          </Button>
        }
      >
        <Empty
          icon="progress-clock"
          title={I18n.t('localUpgrade.transeferOkWait')}
          text={I18n.t('localUpgrade.waitAp')}
        />
      </Screen>
    );
  }
  return (
    <Screen>
      {stage.at === 'reading' ? (
        <RunProgress title={I18n.t('localUpgrade.getDevcieInfo')} needsPhone />
      ) : (
        <RunProgress
          percent={stage.percent}
          title={I18n.t('localUpgrade.uploadingApk', { version: stage.version })}
          note={I18n.t('localUpgrade.doNotShutup')}
          needsPhone
        />
      )}
    </Screen>
  );
}

const styles = StyleSheet.create({ picture: { width: '100%', height: 180 } });
