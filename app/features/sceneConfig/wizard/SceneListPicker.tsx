import { useState } from 'react';
import { FlatList, StyleSheet, Text } from 'react-native';
import { Press } from '#/components/kit/Press';
import { type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';

const HEIGHT = 234;
const ROW_HEIGHT = 48;

type Props = {
  dataList?: string[];
  /** The row that is marked at first. */
  initItem?: string;
  onPickerChange: (item: string) => void;
};

/** Lets the user choose from a list what kind of site a network is for, such as an office or a hotel. */
export function SceneListPicker({ dataList = [], initItem, onPickerChange }: Props) {
  const [markedItem, setMarkedItem] = useState(initItem);
  const choose = (item: string) => {
    setMarkedItem(item);
    onPickerChange(item);
  };
  return (
    <FlatList
      role="radiogroup"
      style={styles.list}
      // Without this, Android doesn't scroll the list within the scrolling page.
      nestedScrollEnabled
      data={dataList}
      extraData={markedItem}
      keyExtractor={(item, index) => `${index} ${item}`}
      getItemLayout={(_, index) => ({ index, length: ROW_HEIGHT, offset: index * ROW_HEIGHT })}
      renderItem={({ item }) => {
        const isMarked = item === markedItem;
        return (
          <Press
            role="radio"
            aria-checked={isMarked}
            onPress={() => choose(item)}
            style={[styles.row, isMarked && styles.marked]}
          >
            <Text style={isMarked ? type.name : styles.other}>{item}</Text>
          </Press>
        );
      }}
    />
  );
}

const styles = StyleSheet.create({
  list: { height: HEIGHT, flexGrow: 0 },
  row: { height: ROW_HEIGHT, alignItems: 'center', justifyContent: 'center', outlineOffset: -2 },
  marked: {
    borderColor: Colors.line1,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderBottomWidth: StyleSheet.hairlineWidth,
    backgroundColor: Colors.primary1,
  },
  other: { ...type.row, color: Colors.text2 },
});
