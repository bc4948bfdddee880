/*
 * Shows a day as text and lets the user replace it in a calendar. The day itself belongs to the
 * parent: a confirmed one goes up through `onChange` and comes back as `value`, while only the
 * open or closed state is kept here. The calendar works with a `Date`, so the text becomes noon of
 * that day on the phone's clock, far from midnight on both sides, and the chosen `Date` becomes
 * text again.
 */
import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { size, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { formatDateTime } from '#/core/helpers/format';
import { I18n } from '#/core/text/I18n';
import { DatePicker } from '#/platform/datePicker';

/** `value`: "YYYY-MM-DD", whatever the zone. */
type Props = { value: string; onChange: (day: string) => void };

/** Shows the chosen day. A press opens a calendar, in which the user chooses another day. */
export function MonitorDatePicker({ value, onChange }: Props) {
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <Press onPress={() => setOpen(true)} aria-label={I18n.t('NetMonitor.dayIs', { day: value })} style={styles.day}>
        <Text style={styles.text}>{value}</Text>
        <Iconfont name="xia" size={20} color={Colors.text3} />
      </Press>
      <DatePicker
        visible={isOpen}
        mode="date"
        value={new Date(`${value}T12:00:00`)}
        confirmText={I18n.t('Common.Confirm')}
        cancelText={I18n.t('Common.Cancel')}
        onCancel={() => setOpen(false)}
        onConfirm={(date) => {
          // Cancelling closes the calendar too, but calls no `onChange`, so the parent keeps its
          // day.
          setOpen(false);
          onChange(formatDateTime(date.getTime(), 'yyyy-MM-dd'));
        }}
      />
    </>
  );
}

const styles = StyleSheet.create({
  day: { flexDirection: 'row', alignItems: 'center', gap: space.s, minHeight: size.touch },
  text: { ...type.text, fontWeight: '600' },
});
