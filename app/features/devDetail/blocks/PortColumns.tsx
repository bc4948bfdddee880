import { StyleSheet, Text, View } from 'react-native';
import { Press } from '#/components/kit/Press';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import type { SortMap } from '#/model/switch/sortPorts';

export type Column = 'outBits' | 'powerUsed';

/** The widths that head and rows share. */
export const columnStyles = StyleSheet.create({
  outBits: { width: 50, textAlign: 'right' },
  powerUsed: { width: 40, textAlign: 'right' },
  action: { width: 36 },
  arrow: { width: 16 },
});

/** `marks`: by which column the list is sorted, and in which order. `hasPower`: ports can supply power. */
type Props = { marks: SortMap; hasPower: boolean; onSort: (column: Column | 'port') => void };

/**
 * The column heads above a list of ports. A press on one sorts the list by it; once it is sorted, a press on the first
 * one restores the order of the ports. `marks`: how the list is sorted now.
 */
export function PortColumns({ marks, hasPower, onSort }: Props) {
  const t = I18n.t;
  const isSorted = Object.values(marks).some(({ newValue }) => newValue);
  /** Draws the head of a column, with a sign for the order if the list is sorted by it. */
  const renderHead = (column: Column, name: string, unit: string) => {
    const mark = marks[column]?.newValue;
    const sign = mark ? { top: '▲', bottom: '▼' }[mark] : '↕';
    const order = mark && t(mark === 'top' ? 'devDetail.smallestFirst' : 'devDetail.largestFirst');
    return (
      <Press
        onPress={() => onSort(column)}
        reach={6}
        aria-label={[`${name} ${unit}`, order].filter(Boolean).join(', ')}
        style={columnStyles[column]}
      >
        <Text style={[styles.text, mark && styles.sorted]}>{name}</Text>
        <Text style={[styles.text, mark && styles.sorted]}>
          {unit} {sign}
        </Text>
      </Press>
    );
  };
  return (
    <View style={styles.row}>
      <View style={styles.first}>
        {isSorted ? (
          <Press onPress={() => onSort('port')} reach={10}>
            <Text style={styles.cancel}>{t('devDetail.cancelSort')}</Text>
          </Press>
        ) : (
          <Text style={type.note}>{t('devDetail.portAndState')}</Text>
        )}
      </View>
      {renderHead('outBits', t('devDetail.upSpeedRate'), 'Mbps')}
      {hasPower ? renderHead('powerUsed', t('devDetail.outputPower'), 'W') : null}
      {hasPower ? <View style={columnStyles.action} /> : null}
      <View style={columnStyles.arrow} />
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: space.xs },
  first: { flex: 1, alignItems: 'flex-start' },
  text: { ...type.note, textAlign: 'right' },
  sorted: { color: Colors.primary5, fontWeight: '600' },
  cancel: { ...type.note, color: Colors.primary5, fontWeight: '600' },
});
