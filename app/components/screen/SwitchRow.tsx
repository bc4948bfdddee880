import { Switch } from '../kit/Switch';
import { Row, type RowProps } from './Row';

type Props = Pick<RowProps, 'title' | 'note' | 'icon' | 'iconColor' | 'disabled' | 'style'> & {
  value: boolean;
  onChange: (value: boolean) => void;
  /** The change is on its way. */
  loading?: boolean;
};

export const SwitchRow = ({ value, onChange, loading, disabled, ...row }: Props) => (
  <Row {...row} right={<Switch {...{ value, onChange, loading, disabled }} />} />
);
