/*
 * Turns two device counts into a pie and a legend beside it, both drawn from the same `parts`, so
 * that names, numbers and colours agree. The sum of both parts stands in the middle of the pie. No
 * focus is kept here: a touch goes to the parent through `onFocus` under the name 'deviceInfo',
 * and comes back as `focusData`.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Text as SvgText } from 'react-native-svg';
import { Pie } from '#/components/chart/Pie';
import { Card } from '#/components/screen/Card';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import type { FocusProps } from './focus';

type Props = FocusProps & { data: { jsonBuildDevCount?: { onlineDevCount?: number; totalDevCount?: number } } };

/** Shows in a pie chart how many of the network's devices are online and how many are offline. */
export function MonitorDeviceInfo({ data, focusData, onFocus }: Props) {
  const t = I18n.t;
  // An absent object or online count gives 0. The total gets no default, because the next step
  // must tell an unknown total from one of 0.
  const { onlineDevCount: online = 0, totalDevCount } = data.jsonBuildDevCount ?? {};
  // With 5 online of 8, 3 are offline. An unknown total gives 0, and so does one that lags behind:
  // 5 online of 4 would otherwise be -1. The middle of the pie then shows 5, not 4.
  const offline = totalDevCount === undefined ? 0 : Math.max(0, totalDevCount - online);
  // `color` fills the slice and the block in the legend and is also the React key, so it must
  // differ between the parts. `dark` is for the number in the legend.
  const parts = [
    { name: t('NetMonitor.onlineDevices'), count: online, color: 'rgb(19,186,114)', dark: '#0C7A4A' },
    { name: t('NetMonitor.offlineDevices'), count: offline, color: 'rgb(0,160,222)', dark: '#00709C' },
  ];
  return (
    <Card title={t('NetMonitor.deviceInfo')}>
      <View style={styles.side}>
        <Pie
          focus={focusData}
          onFocus={(focus, pie) => onFocus('deviceInfo', focus, pie)}
          addons={
            <>
              <SvgText textAnchor="middle" y={4} fontSize={20} fontWeight="700" fill={Colors.text0}>
                {online + offline}
              </SvgText>
              <SvgText textAnchor="middle" y={18} fontSize={10} fill={Colors.text2}>
                {t('NetMonitor.devices', { count: online + offline })}
              </SvgText>
            </>
          }
        >
          {parts.map(({ name, count, color }) => (
            <Pie.Value key={color} value={count} color={color}>
              {name}
            </Pie.Value>
          ))}
        </Pie>
        <View style={styles.legend}>
          {parts.map(({ name, count, color, dark }) => (
            <View key={color} style={styles.part}>
              <View style={[styles.block, { backgroundColor: color }]} />
              <Text style={styles.name}>{name}</Text>
              <Text style={[styles.count, { color: dark }]}>{count}</Text>
            </View>
          ))}
        </View>
      </View>
    </Card>
  );
}

const styles = StyleSheet.create({
  side: { flexDirection: 'row', alignItems: 'center', gap: space.xl },
  legend: { flex: 1, gap: space.m },
  part: { flexDirection: 'row', alignItems: 'center', gap: space.s },
  block: { width: 12, height: 12, borderRadius: 3 },
  name: { ...type.text, flex: 1 },
  count: { ...type.row, fontWeight: '700' },
});
