import { useEffect, useRef } from 'react';
import { systemSheet } from '../systemSheet';
import type { DatePickerProps } from './types';

export type * from './types';

const types = { date: 'date', time: 'time', datetime: 'datetime-local' };

/** Formats a date as the browser's input field needs it, in local time. */
const written = (date: Date | undefined, mode: DatePickerProps['mode']) => {
  if (!date) return '';
  const text = new Date(date.getTime() - date.getTimezoneOffset() * 60000).toISOString();
  return { date: text.slice(0, 10), time: text.slice(11, 16), datetime: text.slice(0, 16) }[mode];
};

export function DatePicker(props: DatePickerProps) {
  const latest = useRef(props);
  latest.current = props;
  const { visible } = props;

  useEffect(() => {
    if (!visible) return;
    const { mode, value, minimumDate, maximumDate, title, confirmText, cancelText } = latest.current;
    const closing = new AbortController();
    systemSheet({
      title: title ?? '',
      input: {
        label: title ?? mode,
        type: types[mode],
        value: written(value, mode),
        min: written(minimumDate, mode),
        max: written(maximumDate, mode),
      },
      choices: [{ value: 'confirm', label: confirmText }],
      back: cancelText,
      signal: closing.signal,
    }).then((chosen) => {
      if (closing.signal.aborted) return;
      const text = chosen && mode === 'time' ? `${written(value, 'date')}T${chosen.text}` : chosen?.text;
      const date = new Date(mode === 'date' ? `${text}T${written(value, 'time')}` : (text ?? ''));
      if (chosen && !Number.isNaN(date.getTime())) latest.current.onConfirm(date);
      else latest.current.onCancel();
    });
    return () => closing.abort();
  }, [visible]);
  return null;
}
