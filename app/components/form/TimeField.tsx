import { useState } from 'react';
import { I18n } from '#/core/text/I18n';
import { DatePicker } from '#/platform/datePicker';
import { Row } from '../screen/Row';
import { ClockTime } from './ClockTime';

type Props = {
  label: string;
  /** "HH:mm" */
  value: string;
  onChange: (time: string) => void;
  isNextDay?: boolean;
  note?: string;
  /** Can't be pressed. */
  fixed?: boolean;
};

const twoDigits = (number: number) => `${number}`.padStart(2, '0');

/** Uses a day on which the clocks don't change. */
const dateOf = (time: string) => {
  const [hours = 0, minutes = 0] = time.split(':').map(Number);
  return new Date(2024, 0, 1, hours || 0, minutes || 0);
};

/** A time of day in a `Rows` card. Pressing it opens the phone's own picker. */
export function TimeField({ label, value, onChange, isNextDay, note, fixed }: Props) {
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <Row
        title={label}
        note={note}
        onPress={fixed ? undefined : () => setOpen(true)}
        right={<ClockTime time={value} isNextDay={isNextDay} />}
      />
      <DatePicker
        visible={isOpen}
        mode="time"
        value={dateOf(value)}
        title={label}
        confirmText={I18n.t('common.confirm')}
        cancelText={I18n.t('common.cancel')}
        onCancel={() => setOpen(false)}
        onConfirm={(date) => {
          setOpen(false);
          onChange(`${twoDigits(date.getHours())}:${twoDigits(date.getMinutes())}`);
        }}
      />
    </>
  );
}
