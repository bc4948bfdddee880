import { StyleSheet, Text, View } from 'react-native';
import { Pie } from '#/components/chart/Pie';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import type { AppUsage } from '#/services/cloud/childGuard';
import { appGroupOf } from './appGroups';

const MAX_LEGEND_ENTRIES = 4;

/** "1 h 20 min" */
const durationOf = (seconds: number): string => {
  const minutes = Math.round(seconds / 60);
  const [h, min] = [Math.floor(minutes / 60), minutes % 60];
  return I18n.t(h ? 'guardKid.hours' : 'guardKid.minutes', { h, min });
};

/**
 * Shows how long a client was on the Internet today, and with which kinds of applications, as a ring with a legend. The
 * ring is grey until that is known.
 */
export function UsagePie({ usage }: { usage?: AppUsage }) {
  const t = I18n.t;
  const { appList = [], online } = usage ?? {};
  const usedApps = appList.filter((app) => app.online > 0).sort((a, b) => b.online - a.online);
  const totalSeconds = online ?? usedApps.reduce((sum, app) => sum + app.online, 0);
  const slices = usedApps.map(({ name, online: seconds }) => {
    const group = appGroupOf(name);
    return { name, seconds, label: t(group?.name ?? 'common.other'), color: group?.color ?? Colors.text3 };
  });
  const greySlice = { name: '', seconds: 1, label: '', color: Colors.line2 };
  return (
    <View style={styles.row}>
      <View>
        <Pie iRadius={46} rRadius={54} focusRRadius={54}>
          {(slices.length ? slices : [greySlice]).map((slice) => (
            <Pie.Value key={slice.name} value={slice.seconds} color={slice.color}>
              {slice.label}
            </Pie.Value>
          ))}
        </Pie>
        <View style={styles.centre}>
          <Text style={type.note}>{t('guardKid.today')}</Text>
          <Text style={styles.total}>{usage ? durationOf(totalSeconds) : '–'}</Text>
        </View>
      </View>
      <View style={styles.legend}>
        {slices.slice(0, MAX_LEGEND_ENTRIES).map(({ name, label, color, seconds }) => (
          <View key={name} style={styles.entry}>
            <View style={[styles.mark, { backgroundColor: color }]} />
            <Text style={styles.words}>
              {label} <Text style={styles.time}>{durationOf(seconds)}</Text>
            </Text>
          </View>
        ))}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: space.l },
  centre: {
    position: 'absolute',
    top: 0,
    right: 0,
    bottom: 0,
    left: 0,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'none',
  },
  total: { ...type.label, color: Colors.text0 },
  legend: { flex: 1, gap: 6 },
  entry: { flexDirection: 'row', alignItems: 'baseline', gap: space.s },
  mark: { width: 8, height: 8, borderRadius: 4 },
  words: { ...type.note, flex: 1, color: Colors.text1 },
  time: { color: Colors.text2 },
});
