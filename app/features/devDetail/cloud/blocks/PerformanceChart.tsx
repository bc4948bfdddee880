import { StyleSheet, View } from 'react-native';
import { Card } from '#/components/screen/Card';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import type { DevicePage } from '../../common/devicePage';
import { deviceKey } from '../../common/useDevice';
import { askAbout, getPerformance } from './deviceFigures';
import { UsagePie } from './UsagePie';

/** Use of a device's memory and processor, if it is online. */
export function PerformanceChart({ page, isOnline }: { page: DevicePage; isOnline: boolean }) {
  const { data } = useRead([...deviceKey(page), 'performance'], () => askAbout(page, getPerformance));
  const { memoryRate, cpuRate } = (isOnline && data?.data) || {};
  return (
    <Card title={I18n.t('devDetailIntl.systemStatus')}>
      <View style={styles.pies}>
        <UsagePie kind="memory" rate={memoryRate} look="large" />
        <UsagePie kind="cpu" rate={cpuRate} look="large" />
      </View>
    </Card>
  );
}

const styles = StyleSheet.create({ pies: { flexDirection: 'row', justifyContent: 'space-around' } });
