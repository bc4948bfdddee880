import { StyleSheet, Text } from 'react-native';
import { kitTheme } from '../kit/kitTheme';
import { memoControl } from '../kit/memoControl';
import { Switch } from '../kit/Switch';
import { type } from '../theme';
import { Row, type RowProps } from './Row';

type Props = Omit<RowProps, 'value' | 'control' | 'arrow' | 'chosen' | 'several'> & {
  /** Undefined until it is known. */
  value: boolean | undefined;
  onChange: (value: boolean) => void;
  /** The change is on its way. */
  loading?: boolean;
};

export const SwitchRow = memoControl(({ value, onChange, loading, disabled, ...row }: Props) => {
  const control =
    value === undefined ? (
      <Text style={styles.unknown}>–</Text>
    ) : (
      <Switch {...{ value, onChange, loading, disabled }} />
    );
  return <Row {...row} arrow={false} control={control} />;
});

const styles = StyleSheet.create({
  // As wide as the control: the note beside it keeps its lines, and the page doesn't move.
  unknown: { ...type.row, width: kitTheme.stLgWidth, textAlign: 'right' },
});
