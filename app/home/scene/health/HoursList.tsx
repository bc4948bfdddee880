import { clockNote } from '#/components/device/clockNote';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { type Weekday, type WeekSchedule, weekdayNameMap } from '#/core/helpers/weekday';
import { type Period, week } from './schedule';

export type HoursProps = {
  /** The home's time zone. */
  zone?: string;
  time: WeekSchedule;
  /** `index`: the place of the period in its day. */
  onPress: (day: Weekday, period: Period, index: number) => void;
};

/** The hours of a week, day by day. */
export const HoursList = ({ zone, time, onPress }: HoursProps) => (
  <Rows note={clockNote('project', zone)}>
    {week.flatMap((day) =>
      (time[day] ?? []).map((period, index) => (
        <Row
          key={`${day} ${period[0]}`}
          title={weekdayNameMap[day]}
          value={period.join(' – ')}
          onPress={() => onPress(day, period, index)}
        />
      )),
    )}
  </Rows>
);
