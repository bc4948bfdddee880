import { StyleSheet, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { Row } from '#/components/screen/Row';
import { size, space } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import type { SchemeDeviceRow } from '../../making/schemeRecords';
import { isOwnRow } from '../quoteRows';
import { quoteText } from '../quoteTexts';
import { countOf } from '../RowPrice';

type Props = { row: SchemeDeviceRow; onSelect: () => void; onEdit: () => void; onRemove: () => void };

const labelOf = (row: SchemeDeviceRow) => row.room?.name ?? (isOwnRow(row) ? row.model : row.type);

/** What a row comes to, as long as it belongs to the quote. */
const noteOf = (row: SchemeDeviceRow) => {
  if (!row.selected) return undefined;
  if (isOwnRow(row)) return [countOf(row), row.unit].filter(Boolean).join(' ');
  const device = `${row.model} ${countOf(row)}`;
  return row.room ? `${device}\n${quoteText('places', { count: row.room.number })}` : device;
};

/** A row of a quote that is being edited. Only what serves rooms can be left out; all else can be deleted. */
export const EditRow = ({ row, onSelect, onEdit, onRemove }: Props) => {
  const tool = (icon: string, name: string, onPress: () => void) => (
    <Press aria-label={`${name}: ${row.room?.name ?? row.model}`} onPress={onPress} style={styles.tool}>
      <Iconfont name={icon} size={20} color={Colors.text2} />
    </Press>
  );
  const choice = row.room ? { several: true, chosen: row.selected, onPress: onSelect } : {};
  return (
    <Row
      title={labelOf(row)}
      note={noteOf(row)}
      {...choice}
      control={
        <View style={styles.tools}>
          {row.selected || isOwnRow(row) ? tool('pencil', I18n.t('common.edit'), onEdit) : null}
          {tool('delete', I18n.t('common.delete'), onRemove)}
        </View>
      }
    />
  );
};

const styles = StyleSheet.create({
  tools: { flexDirection: 'row', marginRight: -space.m },
  tool: { width: size.touch, height: size.touch, alignItems: 'center', justifyContent: 'center' },
});
