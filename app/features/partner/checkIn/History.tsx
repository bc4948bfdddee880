import { StyleSheet, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { space, type as texts } from '#/components/theme';
import { formatTimezoneTime } from '#/core/helpers/timezone';
import type { StoreState } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import type { useRead } from '#/core/useRead';
import type { AttendanceLogEntry } from '../events/eventCalls';
import { KindLabel } from '../events/KindLabel';
import { useKinds } from '../events/kinds';

const MAX_ENTRIES = 5;

type Props = {
  query: ReturnType<typeof useRead<AttendanceLogEntry[]>>;
  onOpen: (workshopCode: string) => void;
};

/** Lists the events to which the user has checked in last, without those that have no theme. A press opens one. */
export function History({ query, onOpen }: Props) {
  const t = I18n.t;
  const zone = useSelector(({ app }: StoreState) => app.nimboAuth?.timeZone);
  const kinds = useKinds() ?? [];
  const named = (list: AttendanceLogEntry[]) => list.filter(({ theme }) => theme).slice(0, MAX_ENTRIES);
  return (
    <Reading
      query={query}
      failure={t('Workshop.logFailed')}
      isEmpty={(list) => !named(list).length}
      empty={
        <Rows title={t('Workshop.historyTitle')}>
          <Row title={t('Workshop.noRecord')} />
        </Rows>
      }
    >
      {(list) => (
        <Rows title={t('Workshop.historyTitle')}>
          {named(list).map(({ id, theme, type, createTime, workshopCode }) => (
            <Row
              key={id}
              title={theme}
              note={
                <View style={styles.notes}>
                  <KindLabel kinds={kinds} type={type} />
                  <Text style={texts.note}>{formatTimezoneTime(createTime, zone ?? '', 'String')}</Text>
                  <Text style={texts.note}>{labelled(t('Workshop.scheduleId'), workshopCode)}</Text>
                </View>
              }
              onPress={() => onOpen(workshopCode)}
            />
          ))}
        </Rows>
      )}
    </Reading>
  );
}

const styles = StyleSheet.create({
  notes: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: space.m, rowGap: 2, marginTop: 2 },
});
