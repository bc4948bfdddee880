import { memoControl } from '../kit/memoControl';
import { Switch } from '../kit/Switch';
import { Row, type RowProps } from './Row';

type Props = Omit<RowProps, 'value' | 'control' | 'arrow' | 'chosen' | 'several'> & {
  value: boolean;
  onChange: (value: boolean) => void;
  /** The change is on its way. */
  loading?: boolean;
};

export const SwitchRow = memoControl(({ value, onChange, loading, disabled, ...row }: Props) => (
  <Row {...row} arrow={false} control={<Switch {...{ value, onChange, loading, disabled }} />} />
));
