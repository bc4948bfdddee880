import { Switch } from '../kit/Switch';
import { Row, type RowProps } from './Row';

type Props = Pick<RowProps, 'title' | 'note' | 'icon' | 'iconColor' | 'disabled' | 'style'> & {
  value: boolean;
  onChange: (value: boolean) => void;
  /** The change is on its way. */
  loading?: boolean;
};

export function SwitchRow({ value, onChange, loading, disabled, ...row }: Props) {
  const label = typeof row.title === 'string' ? row.title : undefined;
  return <Row {...row} right={<Switch accessibilityLabel={label} {...{ value, onChange, loading, disabled }} />} />;
}
