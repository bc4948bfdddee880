import { type ReactNode, useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { SwipeRow, type SwipeRowRef } from '#/components/kit/SwipeRow';
import { radius, shadow, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { projectMenu } from './projectMenu';
import { withRecord } from './withRecord';

const BUTTON_WIDTH = 80;

/** A browser reports a press at the end of a swipe. */
const AFTER_SWIPE_MS = 100;
const CLOSING_MS = 400;

/** The row whose menu is open. */
let openedRow: SwipeRowRef | null = null;
/** When a row was last swiped: `pressRow` ignores presses just after that. */
let movedAt = Number.NEGATIVE_INFINITY;

export const closeRowMenu = () => {
  openedRow?.close();
  openedRow = null;
};

/** While a menu is open, a press anywhere on the list only closes it. */
export const pressRow = (work: () => void) => {
  if (performance.now() - movedAt < AFTER_SWIPE_MS) return;
  if (openedRow) closeRowMenu();
  else work();
};

type Props = { project: NetworkRecord; children: ReactNode };

/** Shows the card of a project, whose menu a swipe to the left uncovers. Only one menu is open at a time. */
export function RowMenu({ project, children }: Props) {
  const row = useRef<SwipeRowRef>(null);
  const [isOpen, setOpen] = useState(false);
  const { lnid } = project;
  // Closes the menu when the list removes this card or uses it for another project.
  // biome-ignore lint/correctness/useExhaustiveDependencies: the change of projects counts
  useEffect(() => {
    // Once the card has gone, as when the user turns to the other tab, `row` is empty.
    const { current } = row;
    return () => {
      if (openedRow && openedRow === current) closeRowMenu();
    };
  }, [lnid]);
  const onMove = (offset: number) => {
    const { current } = row;
    movedAt = performance.now();
    if (offset) {
      if (openedRow !== current) closeRowMenu();
      openedRow = current;
      return setOpen(true);
    }
    if (openedRow === current) openedRow = null;
    // The menu's buttons stay until the card covers them again.
    setTimeout(() => openedRow !== current && setOpen(false), CLOSING_MS);
  };
  const items = isOpen ? projectMenu(project) : [];
  return (
    <SwipeRow
      ref={row}
      toLeft={BUTTON_WIDTH * (items.length || 1)}
      onMove={onMove}
      style={styles.card}
      back={
        <View style={styles.menu}>
          {items.map(({ key, icon, label, danger, run }) => (
            <Press
              key={key}
              onPress={() => {
                closeRowMenu();
                void withRecord(run)(project);
              }}
              style={[styles.button, danger && styles.danger]}
            >
              <Iconfont name={icon} color={Colors.white} />
              <Text numberOfLines={1} style={styles.label}>
                {label}
              </Text>
            </Press>
          ))}
        </View>
      }
    >
      {children}
    </SwipeRow>
  );
}

const styles = StyleSheet.create({
  card: {
    marginHorizontal: space.l,
    marginBottom: space.m,
    borderRadius: radius.card,
    overflow: 'hidden',
    backgroundColor: Colors.bg3,
    ...shadow.card,
  },
  menu: { flex: 1, flexDirection: 'row', justifyContent: 'flex-end' },
  button: {
    width: BUTTON_WIDTH,
    alignItems: 'center',
    justifyContent: 'center',
    gap: space.xs,
    backgroundColor: Colors.primary5,
  },
  danger: { backgroundColor: Colors.danger5 },
  label: { ...type.note, color: Colors.white, fontWeight: '600' },
});
