import { useState } from 'react';
import { FlatList, StyleSheet, Text, View } from 'react-native';
import { Press } from '#/components/kit/Press';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { SheetHead } from '#/components/overlay/SheetHead';
import { hairline, type, unusable } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { type Weekday, weekdayNameMap } from '#/core/helpers/weekday';
import { I18n } from '#/core/text/I18n';
import { allHours, isAlways, isNever, noTimes, timeMarks, type WeekHours, week, wholeWeek } from './weekGrid';

type Props = {
  isOpen: boolean;
  /** What the times are for. */
  title: string;
  initHours: WeekHours;
  onConfirm: (hours: WeekHours) => void;
  onClosed: () => void;
};

/** Opens a sheet in which the user chooses hours of the week. "Confirm" hands them to `onConfirm`. */
export const WeekTimeGridModal = ({ isOpen, title, initHours, onConfirm, onClosed }: Props) => (
  <ModalSheet
    isOpen={isOpen}
    position="bottom"
    swipeToClose={false}
    label={title}
    style={styles.sheet}
    onClosed={onClosed}
  >
    {(close) => (
      <>
        <SheetHead title={title} />
        <Grid {...{ initHours, onConfirm, close }} />
      </>
    )}
  </ModalSheet>
);

/**
 * Lets the user tick hours of the week in a table with a row for each hour and a column for each day. A press on the
 * name of an hour or a day changes all its boxes.
 */
function Grid({ initHours, onConfirm, close }: Pick<Props, 'initHours' | 'onConfirm'> & { close: () => void }) {
  const [hours, setHours] = useState(initHours);
  const nameOf = (day: Weekday) => weekdayNameMap[day];
  const setDay = (day: Weekday, dayHours: number[]) => setHours((current) => ({ ...current, [day]: dayHours }));
  const setHour = (day: Weekday, hour: number, isChosen: boolean) => {
    const otherHours = hours[day].filter((otherHour) => otherHour !== hour);
    setDay(day, isChosen ? [...otherHours, hour].sort((a, b) => a - b) : otherHours);
  };
  const toggleDay = (day: Weekday) => setDay(day, hours[day].length === allHours.length ? [] : allHours);
  const toggleOnAllDays = (hour: number) => {
    const isOnAllDays = week.every((day) => hours[day].includes(hour));
    for (const day of week) setHour(day, hour, !isOnAllDays);
  };
  const isFull = isAlways(hours);
  const isEmpty = isNever(hours);
  return (
    <>
      <View style={styles.row}>
        <View style={styles.label} />
        {week.map((day) => (
          <Press key={day} aria-label={nameOf(day)} onPress={() => toggleDay(day)} style={styles.cell}>
            <Text numberOfLines={1} adjustsFontSizeToFit style={styles.day}>
              {nameOf(day)}
            </Text>
          </Press>
        ))}
      </View>
      <FlatList
        data={allHours}
        extraData={hours}
        keyExtractor={String}
        initialScrollIndex={7}
        initialNumToRender={allHours.length}
        getItemLayout={(_, index) => ({ index, length: ROW_HEIGHT, offset: ROW_HEIGHT * index })}
        renderItem={({ item: hour }) => (
          <View style={styles.row}>
            <Press onPress={() => toggleOnAllDays(hour)} style={styles.label}>
              <Text numberOfLines={1} adjustsFontSizeToFit style={type.note}>
                {timeMarks[hour]}
              </Text>
            </Press>
            {week.map((day) => {
              const isChosen = hours[day].includes(hour);
              return (
                <Press
                  key={day}
                  role="checkbox"
                  aria-checked={isChosen}
                  aria-label={`${nameOf(day)} ${timeMarks[hour]}`}
                  onPress={() => setHour(day, hour, !isChosen)}
                  style={[styles.cell, styles.box, isChosen && styles.chosen]}
                />
              );
            })}
          </View>
        )}
      />
      <View style={styles.bar}>
        <Press onPress={close} style={styles.action}>
          <Text style={styles.other}>{I18n.t('common.cancel')}</Text>
        </Press>
        <Press onPress={() => setHours(isFull ? noTimes() : wholeWeek())} style={styles.action}>
          <Text style={styles.other}>{I18n.t(isFull ? 'pageSsidTime.clear' : 'pageSsidTime.allTime')}</Text>
        </Press>
        <Press
          disabled={isEmpty}
          onPress={() => {
            onConfirm(hours);
            close();
          }}
          style={[styles.action, isEmpty && unusable]}
        >
          <Text style={styles.confirm}>{I18n.t('common.confirm')}</Text>
        </Press>
      </View>
    </>
  );
}

const ROW_HEIGHT = 40;

const styles = StyleSheet.create({
  sheet: { height: 526, width: '100%' },
  row: { flexDirection: 'row', height: ROW_HEIGHT, paddingRight: 8 },
  label: { width: 52, alignItems: 'center', justifyContent: 'center' },
  cell: { flex: 1, alignItems: 'center', justifyContent: 'center', outlineOffset: -2 },
  day: { ...type.note, fontWeight: '600' },
  box: { margin: 2, borderRadius: 6, backgroundColor: Colors.line2 },
  chosen: { backgroundColor: Colors.primary5 },
  bar: { ...hairline, flexDirection: 'row', height: 60 },
  action: { flex: 1, alignItems: 'center', justifyContent: 'center', outlineOffset: -2 },
  other: { ...type.row, color: Colors.text2 },
  confirm: { ...type.name, color: Colors.primary5 },
});
