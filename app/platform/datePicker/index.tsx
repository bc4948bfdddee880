import DateTimePicker, { DateTimePickerAndroid } from '@react-native-community/datetimepicker';
import { useEffect, useRef, useState } from 'react';
import { Modal, Platform, Pressable, StyleSheet, Text, View } from 'react-native';
import type { DatePickerProps } from './types';

export type * from './types';

/**
 * For a time: the UTC offset that JavaScript uses on that day. The phone's own may differ, after a journey or after
 * its country has changed its time.
 */
const clockOf = (mode: DatePickerProps['mode'], date: Date) =>
  mode === 'time' ? { timeZoneOffsetInMinutes: -date.getTimezoneOffset() } : {};

/** Opens Android's own dialog for a date or a time. Returns what the user chooses, or null if he closes it. */
const askFor = (props: DatePickerProps, mode: 'date' | 'time', value: Date) =>
  new Promise<Date | null>((resolve) => {
    DateTimePickerAndroid.open({
      mode,
      value,
      ...clockOf(mode, value),
      minimumDate: props.minimumDate,
      maximumDate: props.maximumDate,
      is24Hour: true,
      display: mode === 'time' ? 'spinner' : 'default',
      positiveButton: { label: props.confirmText },
      negativeButton: { label: props.cancelText },
      onValueChange: (_, date) => resolve(date),
      onDismiss: () => resolve(null),
      onError: () => resolve(null),
    });
  });

/**
 * Opens Android's own dialogs while `visible` is set: first the one for the date, then the one for the time, as `mode`
 * says.
 */
function AndroidPicker(props: DatePickerProps) {
  const latest = useRef(props);
  latest.current = props;
  const { visible } = props;
  useEffect(() => {
    if (!visible) return;
    let isOpen = true;
    const askUser = async () => {
      const { mode, value } = latest.current;
      let date: Date | null = value;
      if (mode !== 'time') date = await askFor(latest.current, 'date', date);
      if (date && isOpen && mode !== 'date') date = await askFor(latest.current, 'time', date);
      if (!isOpen) return;
      if (date) latest.current.onConfirm(date);
      else latest.current.onCancel();
    };
    void askUser();
    return () => {
      isOpen = false;
      for (const mode of ['date', 'time'] as const) DateTimePickerAndroid.dismiss(mode).catch(() => {});
    };
  }, [visible]);
  return null;
}

/** How long a wheel may turn after the user lets go. It reports its value only when it stops. */
const WHEEL_SPIN_MS = 1500;

/**
 * Lets the user choose a date or time with an iPhone's wheels. Mounted only while the picker is open, so that it begins
 * with the current value each time. After a press on "Confirm", it waits until the wheels have stopped.
 */
function IosSheet({
  visible: _,
  value,
  title,
  confirmText,
  cancelText,
  onConfirm,
  onCancel,
  ...picker
}: DatePickerProps) {
  const [date, setDate] = useState(value);
  const [isConfirmed, setConfirmed] = useState(false);
  /** When the user has let go of the wheels. */
  const releasedAt = useRef(Number.NEGATIVE_INFINITY);
  // biome-ignore lint/correctness/useExhaustiveDependencies: what is done with it doesn't change meanwhile
  useEffect(() => {
    if (!isConfirmed) return;
    const confirm = () => {
      setConfirmed(false);
      onConfirm(date);
    };
    const timer = setTimeout(confirm, releasedAt.current + WHEEL_SPIN_MS - performance.now());
    return () => clearTimeout(timer);
  }, [isConfirmed, date]);
  return (
    <>
      <Pressable style={styles.backdrop} onPress={onCancel} accessibilityLabel={cancelText} />
      <View style={styles.sheet}>
        <View style={styles.bar}>
          <Text accessibilityRole="button" style={styles.action} onPress={onCancel}>
            {cancelText}
          </Text>
          <Text style={styles.title}>{title}</Text>
          <Text accessibilityRole="button" style={styles.action} onPress={() => setConfirmed(true)}>
            {confirmText}
          </Text>
        </View>
        <View
          testID="wheels"
          style={styles.wheels}
          onTouchEnd={() => {
            releasedAt.current = performance.now();
          }}
        >
          <DateTimePicker
            {...picker}
            {...clockOf(picker.mode, value)}
            value={date}
            display="spinner"
            onValueChange={(_, newDate) => {
              // The wheels have stopped, so "Confirm" needn't wait.
              releasedAt.current = 0;
              setDate(newDate);
            }}
          />
        </View>
      </View>
    </>
  );
}

const IosPicker = (props: DatePickerProps) => (
  <Modal visible={props.visible} transparent animationType="slide" onRequestClose={props.onCancel}>
    <IosSheet {...props} />
  </Modal>
);

export const DatePicker = Platform.OS === 'android' ? AndroidPicker : IosPicker;

const styles = StyleSheet.create({
  backdrop: { flex: 1, backgroundColor: 'rgba(0, 0, 0, 0.4)' },
  sheet: { backgroundColor: '#ffffff', paddingBottom: 24 },
  bar: { flexDirection: 'row', justifyContent: 'space-between', padding: 16 },
  title: { fontSize: 16, fontWeight: '600' },
  wheels: { alignItems: 'center' },
  action: { fontSize: 16, color: '#007aff' },
});
