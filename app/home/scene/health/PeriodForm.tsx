import type { ReactElement, ReactNode } from 'react';
import { StyleSheet, Text } from 'react-native';
import { clockNote } from '#/components/device/clockNote';
import { TimeField } from '#/components/form/TimeField';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import type { Period } from './schedule';

type Props = {
  /** The home's time zone. */
  zone?: string;
  /** Shown above the times. */
  children: ReactNode;
  period: Period;
  onChange: (period: Period) => void;
  /** The user has tried to save, so errors are shown. */
  isChecked: boolean;
  foot: ReactElement | ReactElement[];
};

/** Whether the start is before the end. */
export const isPeriod = ([start, end]: Period): boolean => start < end;

/** A form for a start and an end, with an error if the end isn't later. */
export function PeriodForm({ zone, children, period, onChange, isChecked, foot }: Props) {
  const t = I18n.t;
  const [start, end] = period;
  return (
    <Screen foot={foot}>
      {children}
      <Rows note={clockNote('project', zone)}>
        <TimeField label={t('accessControl.startTime')} value={start} onChange={(time) => onChange([time, end])} />
        <TimeField label={t('accessControl.endTime')} value={end} onChange={(time) => onChange([start, time])} />
      </Rows>
      {isChecked && !isPeriod(period) ? (
        <Text role="alert" style={styles.error}>
          {t('healtMode.endFirst')}
        </Text>
      ) : null}
    </Screen>
  );
}

const styles = StyleSheet.create({ error: { ...type.note, color: Colors.danger5 } });
