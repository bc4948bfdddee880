import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { outlineColor, radius, size, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import type { IpAddressCell } from './ipCells';

/** The grid shows only addresses, or also their clients. */
type GridView = 'ip' | 'sta';

const backgrounds = {
  online: Colors.success5,
  offline: Colors.text2,
  conflict: Colors.danger5,
  unUsed: Colors.bg3,
};
const statusNames = { online: 'online', offline: 'offline', conflict: 'exception', unUsed: 'unUsed' };

const nameOf = ({ staList }: IpAddressCell) => staList[0]?.clientAlias || '--';

/**
 * Shows an IP address in the grid of a range, coloured by its state. Signs mark the gateway, addresses that are bound
 * to a client, and clients with a wrong or missing binding. `view`: "sta" also shows the name of the client. `isOpen`:
 * its details are shown below.
 */
function Cell({
  cell,
  view,
  isOpen,
  onPress,
}: {
  cell: IpAddressCell;
  view: GridView;
  isOpen: boolean;
  onPress: () => void;
}) {
  const t = I18n.t;
  const { ip, ipNumber, isGw, isbinded, status, warnStatus } = cell;
  const color = status === 'unUsed' ? type.note.color : Colors.bg3;
  const isBound = !isGw && isbinded && status !== 'unUsed';
  const label = [
    ip,
    isGw ? t('utils.gateway') : t(`IpManageShowStatus.${statusNames[status]}`),
    isBound ? t('IpManageShowStatus.binded') : '',
    warnStatus ? t('IpManageShowStatus.exception') : '',
  ];
  return (
    <Press
      aria-label={label.filter(Boolean).join(', ')}
      aria-expanded={isOpen}
      onPress={onPress}
      style={[
        styles.cell,
        { backgroundColor: backgrounds[status] },
        status === 'unUsed' && styles.free,
        isOpen && styles.open,
      ]}
    >
      {view === 'sta' && status !== 'unUsed' ? (
        <Text numberOfLines={1} style={[type.note, { color }]}>
          {nameOf(cell)}
        </Text>
      ) : null}
      <Text style={[type.label, { color }]}>{ipNumber}</Text>
      {isGw || isBound ? (
        <Iconfont name={isGw ? 'gateway_new' : 'guanlian'} size={12} color={color} style={styles.mark} />
      ) : null}
      {warnStatus ? <View style={styles.warning} /> : null}
    </Press>
  );
}

/** A row without cells shows the details of the open address. */
type GridRow = { key: string; cells?: IpAddressCell[] };

const cellsPerRow = { ip: 6, sta: 3 };

/** Returns the addresses in rows, and after the row of the open one a row for its details. */
export const gridRowsOf = (cells: IpAddressCell[], view: GridView, openCell?: IpAddressCell): GridRow[] => {
  const rows: GridRow[] = [];
  for (let index = 0; index < cells.length; index += cellsPerRow[view]) {
    const rowCells = cells.slice(index, index + cellsPerRow[view]);
    rows.push({ key: `${rowCells[0]?.isGw}${rowCells[0]?.ip}`, cells: rowCells });
    if (openCell && rowCells.includes(openCell)) rows.push({ key: 'details' });
  }
  return rows;
};

type Props = {
  cells: IpAddressCell[];
  view: GridView;
  openCell?: IpAddressCell;
  onPress: (cell: IpAddressCell) => void;
};

/** Shows one row of the grid of IP addresses. A press on an address opens or closes its details. */
export const IpCells = ({ cells, view, openCell, onPress }: Props) => {
  // The last row may be shorter. An empty space keeps its cells as wide as those above.
  const missingCells = cellsPerRow[view] - cells.length;
  return (
    <View style={styles.row}>
      {cells.map((cell) => (
        <Cell
          key={`${cell.isGw}${cell.ip}`}
          cell={cell}
          view={view}
          isOpen={cell === openCell}
          onPress={() => onPress(cell)}
        />
      ))}
      {missingCells ? <View style={{ flex: missingCells, marginLeft: (missingCells - 1) * space.s }} /> : null}
    </View>
  );
};

const legendSigns = [
  ['online', { backgroundColor: Colors.success5 }],
  ['offline', { backgroundColor: Colors.text2 }],
  ['unUsed', { borderWidth: 1, borderColor: outlineColor }],
  ['exception', { backgroundColor: Colors.danger5 }],
] as const;

/**
 * Explains the colours and signs in the grid of IP addresses. `isStatic`: the addresses are set on the clients, so that
 * the gateway binds them only by ARP, not by DHCP.
 */
export const Legend = ({ isStatic }: { isStatic: boolean }) => (
  <View style={styles.legend}>
    {legendSigns.map(([name, style]) => (
      <View key={name} style={styles.sign}>
        <View style={[styles.dot, style]} />
        <Text style={type.note}>{I18n.t(`IpManageShowStatus.${name}`)}</Text>
      </View>
    ))}
    <View style={styles.sign}>
      <Iconfont name="guanlian" size={14} color={Colors.text2} />
      <Text style={type.note}>{I18n.t(`IpManageShowStatus.${isStatic ? 'arpBind' : 'binded'}`)}</Text>
    </View>
    <View style={styles.sign}>
      <Iconfont name="gateway_new" size={14} color={Colors.text2} />
      <Text style={type.note}>{I18n.t('utils.gateway')}</Text>
    </View>
  </View>
);

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: space.s, paddingHorizontal: space.l, paddingVertical: space.xs },
  cell: {
    flex: 1,
    minWidth: 0,
    minHeight: size.touch,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 2,
    borderWidth: 1,
    borderColor: 'transparent',
    borderRadius: radius.badge,
  },
  free: { borderColor: outlineColor },
  open: { boxShadow: `0 0 0 3px ${Colors.primary5}` },
  mark: { position: 'absolute', right: 2, bottom: 2 },
  warning: {
    position: 'absolute',
    left: 3,
    top: 3,
    width: 8,
    height: 8,
    borderRadius: 4,
    borderWidth: 1,
    borderColor: Colors.bg3,
    backgroundColor: Colors.warning5,
  },
  legend: { flexDirection: 'row', flexWrap: 'wrap', columnGap: space.l, rowGap: space.xs },
  sign: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  dot: { width: 12, height: 12, borderRadius: 4 },
});
