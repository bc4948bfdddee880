import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { clockNote } from '#/components/device/clockNote';
import { Card } from '#/components/screen/Card';
import { Segments } from '#/components/screen/Segments';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n, withUnit } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import type { DevicePage } from '../../common/devicePage';
import { deviceKey } from '../../common/useDevice';
import { askAbout, getOnOff } from './deviceFigures';
import { HOUR_MS, labelsOf, onlineByState, segmentsOf } from './timeline';

const DAY_HOURS = 24;
const WEEK_HOURS = 168;

const colors = { on: Colors.success5, off: '#E08A90' };

const percentText = (share: number) => withUnit(100 * share, '%', share === 1 || share === 0 ? 0 : 1);

type Props = {
  page: DevicePage;
  /** The device's `onlineStatus` now. */
  state: string;
};

/**
 * A bar that shows when the device was online during the last day or week, with the share of that time. It is empty
 * while that isn't known.
 */
export function ConnectivityTimeline({ page, state }: Props) {
  const t = I18n.t;
  const [hours, setHours] = useState(DAY_HOURS);
  const { data } = useRead([...deviceKey(page), 'onoff', hours], async () => {
    const end = Date.now();
    const begin = end - hours * HOUR_MS;
    const { historys } = await askAbout(page, (sn) => getOnOff(sn, begin, end));
    return { historys, begin, end };
  });
  // `historys`: the times at which the device went online or offline.
  const { historys, end = Date.now(), begin = end - hours * HOUR_MS } = data ?? {};
  const segments = data ? segmentsOf(historys, begin, end, onlineByState[state]) : [];
  const onlineShare = segments.reduce((sum, { isOn, share }) => sum + (isOn ? share : 0), 0);
  const shares = [
    { mark: 'on', name: t('common.online'), share: onlineShare },
    { mark: 'off', name: t('common.offline'), share: 1 - onlineShare },
  ] as const;
  return (
    <Card title={t('devDetailIntl.connectivity')} more={clockNote('phone', page.network.timezone)}>
      <Segments
        options={[
          { value: DAY_HOURS, label: t('devDetailIntl.last24hours') },
          { value: WEEK_HOURS, label: t('devDetailIntl.last7days') },
        ]}
        value={hours}
        onChange={setHours}
      />
      <View>
        <View style={styles.bar}>
          {segments.map(({ isOn, share }, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: a stretch of time has no other name than its place
            <View key={index} style={{ flex: share, backgroundColor: isOn ? colors.on : colors.off }} />
          ))}
        </View>
        <View style={styles.times}>
          {labelsOf(begin, end).map((label) => (
            <Text key={label} numberOfLines={1} style={styles.time}>
              {label}
            </Text>
          ))}
        </View>
      </View>
      <View style={styles.shares}>
        {shares.map(({ mark, name, share }) => (
          <View key={mark} style={styles.share}>
            <View style={[styles.mark, { backgroundColor: colors[mark] }]} />
            <Text style={type.note}>{segments.length ? `${name} ${percentText(share)}` : name}</Text>
          </View>
        ))}
      </View>
    </Card>
  );
}

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', height: 20, borderRadius: 6, overflow: 'hidden', backgroundColor: Colors.line2 },
  times: { flexDirection: 'row', marginTop: space.xs },
  time: { ...type.note, flex: 1 },
  shares: { flexDirection: 'row', gap: space.l },
  share: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  mark: { width: 10, height: 10, borderRadius: 3 },
});
