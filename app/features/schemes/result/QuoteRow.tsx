import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Row } from '#/components/screen/Row';
import { space, type } from '#/components/theme';
import type { SchemeDeviceRow } from '../making/schemeRecords';
import { DevicePicture } from './DevicePicture';
import { isOwnRow, typeOf } from './quoteRows';
import { quoteText } from './quoteTexts';

/** Returns the kind and number of rooms that a row serves. */
const placeOf = ({ room }: SchemeDeviceRow) => (room ? quoteText('served', room) : '');

type Props = {
  row: SchemeDeviceRow;
  /** Number and price. */
  children?: ReactNode;
};

/** Describes a row: a device, or the user's own item. */
export const RowWords = ({ row, children }: Props) => (
  <View style={styles.row}>
    <DevicePicture model={row.model} isOwn={isOwnRow(row)} />
    <View style={styles.words}>
      <Text style={type.name}>{row.model}</Text>
      <Text style={type.note}>{[typeOf(row), placeOf(row)].filter(Boolean).join(' · ')}</Text>
      {row.shotDesc ? <Text style={type.note}>{row.shotDesc}</Text> : null}
      {children}
    </View>
  </View>
);

/** A row of a quote, not editable. */
export const QuoteRow = (props: Props) => <Row title={<RowWords {...props} />} />;

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: space.m },
  words: { flex: 1, gap: 2 },
});
