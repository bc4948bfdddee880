import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Row } from '#/components/screen/Row';
import { space, type } from '#/components/theme';
import type { SchemeDeviceRow } from '../making/schemeRecords';
import { DevicePicture } from './DevicePicture';
import { isOwnRow, typeOf } from './quoteRows';
import { quoteText } from './quoteTexts';

/** The kind of room that a row serves, and how many there are. */
const placeOf = ({ room }: SchemeDeviceRow) => (room ? quoteText('served', room) : '');

type Props = {
  row: SchemeDeviceRow;
  /** How many, and what they cost. */
  children?: ReactNode;
};

/** What a row is: a device, or what the user has added. */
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

/** One row of a quote, to read. */
export const QuoteRow = (props: Props) => <Row title={<RowWords {...props} />} />;

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: space.m },
  words: { flex: 1, gap: 2 },
});
