import { StyleSheet, Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import type { Drawing } from '#/components/picture/drawing';
import { Picture } from '#/components/picture/Picture';
import { Card } from '#/components/screen/Card';
import { Notice } from '#/components/screen/Notice';
import { Screen } from '#/components/screen/Screen';
import { space, type } from '#/components/theme';
import { back, replace, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';

const labelPicture: Drawing = { kind: 'one', icon: 'bridge', mark: { icon: 'qrcode-scan', tone: 'primary' } };
const linkPicture: Drawing = {
  kind: 'chain',
  links: ['cable', 'radio', 'cable'],
  nodes: [
    { icon: 'harddisk', label: 'utils.dvr' },
    { icon: 'bridge', label: 'AP' },
    { icon: 'bridge', label: 'CPE' },
    { icon: 'camera1', label: 'utils.camera2' },
  ],
};

const Step = ({ title, text, picture }: { title: string; text: string; picture?: Drawing }) => (
  <Card>
    {picture ? <Picture source={picture} style={styles.picture} /> : null}
    <Text role="heading" style={type.name}>
      {title}
    </Text>
    <Text style={type.text}>{text}</Text>
  </Card>
);

/** Explains what to do before a wireless bridge is added, then leads on to the scanner for its code. */
export function CreatNetBrideLead() {
  const t = I18n.t;
  useHeader({ title: t('netBridgeMng.scanLead') });
  return (
    <Screen
      foot={
        <Button type="primary" onPress={() => replace('ScanCode')}>
          {t('netBridgeMng.startScan')}
        </Button>
      }
    >
      <Step title={t('netBridgeMng.scanConfig')} text={t('netBridgeMng.scanQRAfterPower')} picture={labelPicture} />
      <Step title={t('netBridgeMng.whichEnd')} text={t('netBridgeMng.whichEndText')} picture={linkPicture} />
      <Notice text={t('netBridgeMng.wireStandard')} />
    </Screen>
  );
}

/** Explains what to check if a wireless bridge finds no other to link with. */
export function NetBrideLead({ route }: ScreenProps<'NetBrideLead'>) {
  const t = I18n.t;
  useHeader({ title: t('netBridgeMng.pairLead') });
  return (
    <Screen
      foot={
        <Button type="primary" onPress={() => back(route)}>
          {t('common.gotit')}
        </Button>
      }
    >
      <Step title={t('netBridgeMng.pairPower')} text={t('netBridgeMng.pairPowerText')} picture={linkPicture} />
      <Step title={t('netBridgeMng.pairSight')} text={t('netBridgeMng.pairSightText')} />
      <Step title={t('netBridgeMng.pairRoles')} text={t('netBridgeMng.pairRolesText')} />
    </Screen>
  );
}

const styles = StyleSheet.create({ picture: { width: 220, alignSelf: 'center', marginBottom: space.s } });
