import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { outlineColor, radius, size, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import type { IpAddressCell } from './ipCells';

type Look = 'ip' | 'sta';

const grounds = {
  online: Colors.success5,
  offline: Colors.text2,
  conflict: Colors.danger5,
  unUsed: Colors.bg3,
};
const words = { online: 'online', offline: 'offline', conflict: 'exception', unUsed: 'unUsed' };

const nameOf = ({ staList }: IpAddressCell) => staList[0]?.clientAlias || '--';

function Cell({
  cell,
  view,
  isOpen,
  onPress,
}: {
  cell: IpAddressCell;
  view: Look;
  isOpen: boolean;
  onPress: () => void;
}) {
  const t = I18n.t;
  const { ip, ipNumber, isGw, isbinded, status, warnStatus } = cell;
  const color = status === 'unUsed' ? type.note.color : Colors.bg3;
  const mark = isGw ? 'gateway_new' : isbinded && status !== 'unUsed' ? 'guanlian' : undefined;
  const label = [
    ip,
    isGw ? t('utils.gateway') : t(`IpManageShowStatus.${words[status]}`),
    mark === 'guanlian' ? t('IpManageShowStatus.binded') : '',
    warnStatus ? t('IpManageShowStatus.exception') : '',
  ];
  return (
    <Press
      aria-label={label.filter(Boolean).join(', ')}
      aria-expanded={isOpen}
      onPress={onPress}
      style={[
        styles.cell,
        { backgroundColor: grounds[status] },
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
      {mark ? <Iconfont name={mark} size={12} color={color} style={styles.mark} /> : null}
      {warnStatus ? <View style={styles.warning} /> : null}
    </Press>
  );
}

type Line = { key: string; cells?: IpAddressCell[] };

/** Returns rows of addresses, and after the row of the open one a line for its details. */
export const linesOf = (cells: IpAddressCell[], view: Look, open?: IpAddressCell): Line[] => {
  const count = view === 'ip' ? 6 : 3;
  const rows = Array.from({ length: Math.ceil(cells.length / count) }, (_, index) => {
    const row = cells.slice(index * count, (index + 1) * count);
    return { key: `${row[0]?.isGw}${row[0]?.ip}`, cells: row };
  });
  return rows.flatMap((row) => (open && row.cells.includes(open) ? [row, { key: 'details' }] : [row]));
};

type Props = { cells: IpAddressCell[]; view: Look; open?: IpAddressCell; onOpen: (cell: IpAddressCell) => void };

export const IpCells = ({ cells, view, open, onOpen }: Props) => {
  const missing = (view === 'ip' ? 6 : 3) - cells.length;
  return (
    <View style={styles.row}>
      {cells.map((cell) => (
        <Cell
          key={`${cell.isGw}${cell.ip}`}
          cell={cell}
          view={view}
          isOpen={cell === open}
          onPress={() => onOpen(cell)}
        />
      ))}
      {missing ? <View style={{ flex: missing, marginLeft: (missing - 1) * space.s }} /> : null}
    </View>
  );
};

const signs = [
  ['online', { backgroundColor: Colors.success5 }],
  ['offline', { backgroundColor: Colors.text2 }],
  ['unUsed', { borderWidth: 1, borderColor: outlineColor }],
  ['exception', { backgroundColor: Colors.danger5 }],
] as const;

export const Legend = ({ isStatic }: { isStatic: boolean }) => (
  <View style={styles.legend}>
    {signs.map(([name, look]) => (
      <View key={name} style={styles.sign}>
        <View style={[styles.dot, look]} />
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
