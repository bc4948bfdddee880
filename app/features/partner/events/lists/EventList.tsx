import type { ReactElement, ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { LongRows } from '#/components/screen/LongRows';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { space } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import type { EventFamily, ScheduleTypeEntry } from '../eventCalls';
import type { ShownSchedule } from '../eventTimes';
import { EventRow } from './EventRow';
import type { useEvents } from './useEvents';

type Props = {
  query: ReturnType<typeof useEvents>;
  onRefresh?: () => void;
  /** Shows the organiser. */
  head?: ReactNode;
  empty: ReactElement | null;
  family: EventFamily;
  kinds: ScheduleTypeEntry[];
  showsPublic: boolean;
  showsKitTime?: boolean;
  onPress: (event: ShownSchedule) => void;
  /** Opens the list of visitors. */
  onVisitors?: () => void;
};

/** Lists events, below the number of those that had visitors and the number of all visitors. */
export function EventList({ query, onRefresh, head, empty, family, onVisitors, onPress, ...row }: Props) {
  const t = I18n.t;
  return (
    <LongRows
      data={query.data?.list ?? []}
      keyExtractor={({ workshopCode }) => workshopCode}
      renderRow={(event) => <EventRow {...row} event={event} onPress={() => onPress(event)} />}
      refreshing={query.isRefetching}
      onRefresh={onRefresh}
      ListHeaderComponent={
        <View style={styles.above}>
          {head}
          <Reading query={query} failure={t('Workshop.workshopListError')}>
            {({ visitorCount, visitedCount }) => (
              <Rows>
                <Row
                  title={t(
                    family === 'workshop' ? 'Workshop.totalWorkshopWithAttend' : 'Workshop.totalTavrinWithAttend',
                  )}
                  value={visitedCount}
                />
                <Row
                  icon="customerlibrary"
                  title={labelled(t('Workshop.totalAttend'), visitorCount)}
                  onPress={onVisitors}
                />
              </Rows>
            )}
          </Reading>
        </View>
      }
      ListEmptyComponent={query.data ? empty : null}
    />
  );
}

const styles = StyleSheet.create({ above: { gap: space.m, marginBottom: space.m } });
