import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { LoadingBox } from '#/components/overlay/LoadingBox';
import { Screen } from '#/components/screen/Screen';
import { fill, space, type } from '#/components/theme';
import { TopologyPage } from '#/components/web/TopologyPage';
import { navigate, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';

const MAP_TIMEOUT_MS = 5000;

/**
 * Shows a map of how a network's devices are connected, so that the installer can check it. A button opens the report
 * for the customer, even while the map is still being drawn.
 */
export default function DeliveryReportIndex({ route }: ScreenProps<'DeliveryReportIndex'>) {
  const { network } = route.params;
  const t = I18n.t;
  useHeader({ title: t('deliverReport.title'), subtitle: network.networkName });
  const [isWaiting, setWaiting] = useState(true);
  useEffect(() => {
    const limit = setTimeout(() => setWaiting(false), MAP_TIMEOUT_MS);
    return () => clearTimeout(limit);
  }, []);

  const open = () => {
    if (isWaiting) trackEvent(eventRecords.evSkipRealTopo, undefined, { network });
    navigate('DeliveryReportPdf', { network });
  };
  return (
    <Screen
      scroll={false}
      foot={
        <View style={styles.foot}>
          <View style={styles.tips}>
            <Text style={styles.question}>{t('deliverReport.isItRight')}</Text>
            <Text style={styles.tip}>{t('deliverReport.mendFirst')}</Text>
          </View>
          <Button type="primary" onPress={open} style={styles.button}>
            {t('NetCheck.seeReport')}
          </Button>
        </View>
      }
    >
      <TopologyPage path="/topo" groupId={network.nimboGroupId} commands={{}} onLoadEnd={() => setWaiting(false)} />
      {isWaiting ? (
        <View style={[fill, styles.waiting]}>
          <LoadingBox size={64} text={t('deliverReport.drawingMap')} />
        </View>
      ) : null}
    </Screen>
  );
}

const styles = StyleSheet.create({
  waiting: { alignItems: 'center', justifyContent: 'center' },
  foot: { alignItems: 'center', gap: space.l },
  tips: { alignItems: 'center', gap: space.xs },
  question: { ...type.label, textAlign: 'center' },
  tip: { ...type.note, textAlign: 'center' },
  button: { alignSelf: 'stretch' },
});
