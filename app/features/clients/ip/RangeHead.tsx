/*
 * Sums up a range above its grid: the share of its addresses in use, computed from the cells
 * passed in, and a legend that depends on the type of the range.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Card } from '#/components/screen/Card';
import { space, type } from '#/components/theme';
import { cacuStartEndIpNum } from '#/core/helpers/ipv4';
import { I18n, numberText } from '#/core/text/I18n';
import type { IpSegment } from '#/services/cloud/ipManagement';
import { Legend } from './IpCells';
import type { IpAddressCell } from './ipCells';

/** Shows how many IP addresses of a range are in use, and what the colours in its grid mean. */
export function RangeHead({ range, cells }: { range: IpSegment; cells: IpAddressCell[] }) {
  const t = I18n.t;
  const { startIp, endIp } = range;
  const total = cacuStartEndIpNum(startIp, endIp);
  // The gateway's own cell can be among `cells` though its address lies outside the range, so it
  // isn't counted.
  const usedCount = cells.filter(({ isGw, status }) => !isGw && status !== 'unUsed').length;
  // A total of 0 would make the division yield NaN, so it shows 0 instead.
  const percent = numberText(total ? (usedCount / total) * 100 : 0, 1);
  const start = startIp.slice(0, startIp.lastIndexOf('.') + 1);
  return (
    <View style={styles.head}>
      <Card title={`${startIp} - ${endIp}`}>
        <Text style={type.text}>{t('IpManageDetail.usage', { used: usedCount, total, percent })}</Text>
        <Legend isStatic={range.type === 'STATIC'} />
        <Text style={type.note}>{t('IpManageDetail.ipNumTip', { start })}</Text>
      </Card>
    </View>
  );
}

const styles = StyleSheet.create({ head: { paddingBottom: space.m } });
