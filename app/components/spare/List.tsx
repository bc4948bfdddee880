import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { Row } from '../screen/Row';
import { Rows } from '../screen/Rows';

type Props = { renderHeader?: string | (() => string); style?: StyleProp<ViewStyle>; children?: ReactNode };

type ItemProps = {
  /** At the row's end: a text, or an element such as a switch. */
  extra?: ReactNode;
  /** Has no effect: the group draws the lines. */
  last?: boolean;
  onPress?: () => void;
  disabled?: boolean;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
};

const Group = ({ renderHeader, style, children }: Props) => (
  <Rows title={typeof renderHeader === 'function' ? renderHeader() : renderHeader} style={style}>
    {children}
  </Rows>
);

const Item = ({ extra, last: _last, children, ...row }: ItemProps) => <Row title={children} value={extra} {...row} />;

/** A group of rows. */
export const List = Object.assign(Group, { Item });
