import { useState } from 'react';
import { FlatList, StyleSheet, Text, View } from 'react-native';
import { Button } from '#/components/kit/Button';
import { Press } from '#/components/kit/Press';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { SheetHead } from '#/components/overlay/SheetHead';
import { radius, size, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';

export type Branch = { code: string; name: string; children: Branch[] };

type Props = {
  isOpen: boolean;
  title: string;
  tree: Branch[];
  /** The number of columns. */
  depth: number;
  /** The names that were chosen last. */
  chosenNames?: string[];
  onClose: () => void;
  /** Gets the choice in each column. The last columns may be empty. */
  onConfirm: (path: Branch[]) => void;
};

/** Chooses in linked columns: each depends on the choice in the previous one. */
export function ColumnPicker({ isOpen, title, onClose, onConfirm, ...choice }: Props) {
  return (
    <ModalSheet isOpen={isOpen} position="bottom" label={title} onDismiss={onClose}>
      {(close) => (
        <>
          <SheetHead title={title} onClose={close} />
          <Columns {...choice} onConfirm={onConfirm} />
        </>
      )}
    </ModalSheet>
  );
}

/**
 * Returns the chosen entry of each column: those with these names, then the first entry of each further column. Ends at
 * an unknown name.
 */
const pathOf = (tree: Branch[], depth: number, names: string[]): Branch[] => {
  const path: Branch[] = [];
  let branches = tree;
  while (path.length < depth) {
    const name = names[path.length];
    const isFirstColumn = !path.length;
    const branch = name || isFirstColumn ? branches.find((otherBranch) => otherBranch.name === name) : branches[0];
    if (!branch) break;
    path.push(branch);
    branches = branch.children;
  }
  return path;
};

/**
 * Shows lists side by side, such as those of provinces and cities: each has what belongs to the choice in the previous
 * one. The button below confirms the whole choice.
 */
function Columns({ tree, depth, chosenNames = [], onConfirm }: Omit<Props, 'isOpen' | 'title' | 'onClose'>) {
  const [names, setNames] = useState(chosenNames);
  const path = pathOf(tree, depth, names);
  const columns = Array.from({ length: depth }, (_, index) => (index ? (path[index - 1]?.children ?? []) : tree));
  const isUnchosen = columns.some(({ length }, index) => length > 0 && !path[index]);
  return (
    <>
      <View style={styles.columns}>
        {columns.map((branches, index) => (
          <Column
            // Another choice in the previous column resets this one.
            key={path[index - 1]?.code ?? index}
            branches={branches}
            chosenBranch={path[index]}
            onChoose={({ name }) => setNames([...path.slice(0, index).map((branch) => branch.name), name])}
          />
        ))}
      </View>
      <View style={styles.foot}>
        <Button type="primary" disabled={isUnchosen} onPress={() => onConfirm(path)}>
          {I18n.t('staffCompany.sureText')}
        </Button>
      </View>
    </>
  );
}

const LINE_HEIGHT = size.touch;

type ColumnProps = { branches: Branch[]; chosenBranch?: Branch; onChoose: (branch: Branch) => void };

/** Lists the entries of one column, of which the user presses one. It opens at the chosen entry. */
function Column({ branches, chosenBranch, onChoose }: ColumnProps) {
  const [firstRow] = useState(() => Math.max((chosenBranch ? branches.indexOf(chosenBranch) : 0) - 2, 0));
  return (
    <FlatList
      role="radiogroup"
      style={styles.column}
      data={branches}
      extraData={chosenBranch}
      initialScrollIndex={firstRow}
      getItemLayout={(_, index) => ({ index, length: LINE_HEIGHT, offset: LINE_HEIGHT * index })}
      keyExtractor={({ code, name }) => `${code} ${name}`}
      renderItem={({ item }) => {
        const isChosen = item === chosenBranch;
        return (
          <Press
            role="radio"
            aria-checked={isChosen}
            onPress={() => onChoose(item)}
            style={[styles.line, isChosen && styles.chosen]}
          >
            <Text numberOfLines={2} style={[type.text, isChosen && styles.chosenText]}>
              {item.name}
            </Text>
          </Press>
        );
      }}
    />
  );
}

const styles = StyleSheet.create({
  columns: { flexDirection: 'row', gap: space.s, height: LINE_HEIGHT * 7, paddingHorizontal: space.m },
  column: { flex: 1 },
  line: { height: LINE_HEIGHT, justifyContent: 'center', paddingHorizontal: space.s, borderRadius: radius.badge },
  chosen: { backgroundColor: Colors.primary1 },
  chosenText: { color: Colors.primary5, fontWeight: '600' },
  foot: { padding: space.l },
});
