import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { KIT_KIND, type ScheduleTypeEntry } from '../eventCalls';
import type { ShownSchedule } from '../eventTimes';
import { KindLabel } from '../KindLabel';

type Props = { event: ShownSchedule; kinds: ScheduleTypeEntry[]; visitors?: number };

/**
 * Shows an event's theme, kind and time, and the number of its visitors. Events where branded kits are handed out have no
 * end, so they show no time.
 */
export const EventHead = ({ event: { theme, activityType, createTime, expiredTime }, kinds, visitors }: Props) => (
  <View style={styles.head}>
    <View style={styles.line}>
      <Text role="heading" style={styles.theme}>
        {theme}
      </Text>
      <KindLabel filled kinds={kinds} type={activityType} />
    </View>
    <View style={styles.line}>
      {activityType === KIT_KIND ? null : <Text style={styles.time}>{`${createTime} ~ ${expiredTime}`}</Text>}
      <View style={styles.count}>
        <Iconfont name="customerlibrary" size={18} color={Colors.text2} />
        <Text style={type.text}>{labelled(I18n.t('Workshop.title'), visitors ?? '…')}</Text>
      </View>
    </View>
  </View>
);

const styles = StyleSheet.create({
  head: { gap: space.xs, paddingTop: space.m },
  line: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: space.m, rowGap: space.xs },
  theme: { ...type.name, flexShrink: 1 },
  time: { ...type.note, flexGrow: 1 },
  count: { flexDirection: 'row', alignItems: 'center', gap: space.xs },
});
