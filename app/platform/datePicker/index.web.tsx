import { useEffect, useRef } from 'react';
import { systemSheet } from '../systemSheet';
import type { DatePickerProps } from './types';

export type * from './types';

const types = { date: 'date', time: 'time', datetime: 'datetime-local' };

/** Formats a date as the browser's input field needs it, in local time. */
const inputText = (date: Date | undefined, mode: DatePickerProps['mode']) => {
  if (!date) return '';
  const text = new Date(date.getTime() - date.getTimezoneOffset() * 60000).toISOString();
  return { date: text.slice(0, 10), time: text.slice(11, 16), datetime: text.slice(0, 16) }[mode];
};

/** Asks the user for a date or time with an input field of the browser, while `visible` is set. */
export function DatePicker(props: DatePickerProps) {
  const latest = useRef(props);
  latest.current = props;
  const { visible } = props;

  useEffect(() => {
    if (!visible) return;
    const { mode, value, minimumDate, maximumDate, title, confirmText, cancelText } = latest.current;
    const closed = new AbortController();
    systemSheet({
      title: title ?? '',
      input: {
        label: title ?? mode,
        type: types[mode],
        value: inputText(value, mode),
        min: inputText(minimumDate, mode),
        max: inputText(maximumDate, mode),
      },
      choices: [{ value: 'confirm', label: confirmText }],
      back: cancelText,
      signal: closed.signal,
    }).then((answer) => {
      if (closed.signal.aborted) return;
      const text = answer?.text ?? '';
      // The part that the user wasn't asked for stays.
      const fullTexts = {
        date: `${text}T${inputText(value, 'time')}`,
        time: `${inputText(value, 'date')}T${text}`,
        datetime: text,
      };
      const date = new Date(fullTexts[mode]);
      if (answer && !Number.isNaN(date.getTime())) latest.current.onConfirm(date);
      else latest.current.onCancel();
    });
    return () => closed.abort();
  }, [visible]);
  return null;
}
