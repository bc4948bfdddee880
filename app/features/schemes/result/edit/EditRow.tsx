import { Row } from '#/components/screen/Row';
import { I18n } from '#/core/text/I18n';
import type { SchemeDeviceRow } from '../../making/schemeRecords';
import { RowTools } from '../../RowTools';
import { isOwnRow } from '../quoteRows';
import { quoteText } from '../quoteTexts';
import { countOf } from '../RowPrice';

type Props = { row: SchemeDeviceRow; onSelect: () => void; onEdit: () => void; onRemove: () => void };

const labelOf = (row: SchemeDeviceRow) => row.room?.name ?? (isOwnRow(row) ? row.model : row.type);

/** Returns a selected row's device and number. */
const noteOf = (row: SchemeDeviceRow) => {
  if (!row.selected) return undefined;
  if (isOwnRow(row)) return [countOf(row), row.unit].filter(Boolean).join(' ');
  const device = `${row.model} ${countOf(row)}`;
  return row.room ? `${device}\n${quoteText('places', { count: row.room.number })}` : device;
};

/**
 * A row of a quote with buttons to edit and delete it. The user can also deselect a row for rooms, which then has no
 * edit button.
 */
export const EditRow = ({ row, onSelect, onEdit, onRemove }: Props) => {
  const choice = row.room ? { several: true, chosen: row.selected, onPress: onSelect } : {};
  return (
    <Row
      title={labelOf(row)}
      note={noteOf(row)}
      {...choice}
      control={
        <RowTools
          name={row.room?.name ?? row.model}
          tools={[
            ...(row.selected || isOwnRow(row)
              ? [{ icon: 'pencil', label: I18n.t('common.edit'), onPress: onEdit }]
              : []),
            { icon: 'delete', label: I18n.t('common.delete'), onPress: onRemove },
          ]}
        />
      }
    />
  );
};
