import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Card } from '#/components/screen/Card';
import { space } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import type { DevicePage } from '../../common/devicePage';
import { SysInfoChart } from './SysInfoChart';

type Props = {
  page: DevicePage;
  /** Beside memory and processor: a `ClientCountBlock`. */
  children: ReactNode;
};

export const SystemStatusBlock = ({ page, children }: Props) => (
  <Card title={I18n.t('devDetailIntl.systemStatus')}>
    <View style={styles.row}>
      <View style={styles.counts}>{children}</View>
      <SysInfoChart page={page} />
    </View>
  </Card>
);

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: space.s },
  counts: { flex: 1 },
});
