import { StyleSheet, Text, View } from 'react-native';
import { Row } from '#/components/screen/Row';
import { StatusBadge } from '#/components/screen/StatusBadge';
import { space, type } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import { KIT_KIND, type ScheduleTypeEntry } from '../eventCalls';
import { isFinished, type ShownSchedule } from '../eventTimes';
import { KindLabel } from '../KindLabel';

type Props = {
  event: ShownSchedule;
  kinds: ScheduleTypeEntry[];
  /** Whether it says that an event is public. */
  showsPublic: boolean;
  /** Whether events where branded kits are handed out show their time, too. They last a hundred years. */
  showsKitTime?: boolean;
  onPress: () => void;
};

/**
 * A row with an event's theme, kind, time and description. Events where branded kits are handed out show no time,
 * unless `showsKitTime` is set.
 */
export function EventRow({ event, kinds, showsPublic, showsKitTime, onPress }: Props) {
  const { theme, activityType, publicMeeting, createTime, expiredTime, description } = event;
  return (
    <Row
      title={
        <View style={styles.words}>
          <Text style={type.name}>{theme}</Text>
          <View style={styles.labels}>
            {showsPublic && publicMeeting ? <StatusBadge tone="primary" text={I18n.t('Workshop.published')} /> : null}
            <KindLabel kinds={kinds} type={activityType} />
            {isFinished(event) ? <StatusBadge text={I18n.t('Workshop.workshopFinished')} /> : null}
          </View>
          {showsKitTime || activityType !== KIT_KIND ? (
            <Text style={type.note}>{`${createTime} ~ ${expiredTime}`}</Text>
          ) : null}
          {description ? (
            <Text numberOfLines={2} style={type.text}>
              {description}
            </Text>
          ) : null}
        </View>
      }
      onPress={onPress}
    />
  );
}

const styles = StyleSheet.create({
  words: { gap: space.xs },
  labels: { flexDirection: 'row', flexWrap: 'wrap', gap: 6 },
});
