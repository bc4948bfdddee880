/*
 * Shows the chosen entry in a field that opens an action sheet with all entries and a Cancel
 * button. The choice is kept here for display and reported to the parent, which needn't pass it
 * back.
 */
import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { ActionSheet } from '#/components/kit/ActionSheet';
import { Press } from '#/components/kit/Press';
import { fieldBox, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { type FrameProps, QuestionFrame } from './QuestionFrame';

type Props = FrameProps & {
  selectionList?: string[];
  /** From 0; -1 for none. */
  value?: number;
  selectChange: (index: number) => void;
};

/** A question whose answer is chosen from a list that opens. `selectChange` gets its place there, counted from 0. */
export function DropdownSelection({ selectionList = [], value = -1, selectChange, ...frame }: Props) {
  // `value` counts only at the start; a later change shows only in a newly mounted control.
  const [chosenIndex, setChosenIndex] = useState(value);
  // Undefined for -1, which brings up the prompt to choose.
  const text = selectionList[chosenIndex];
  // Cancel follows the last entry: with three entries, 0 to 2 are answers and 3 is Cancel.
  const cancelButtonIndex = selectionList.length;
  const open = () =>
    ActionSheet.showActionSheetWithOptions(
      { options: [...selectionList, I18n.t('Common.Cancel')], cancelButtonIndex, title: frame.title },
      (index) => {
        // Neither Cancel nor -1 is an entry, so the earlier answer stays.
        if (index === cancelButtonIndex || index === -1) return;
        selectChange(index);
        setChosenIndex(index);
      },
    );
  // The label joins question and choice, so a screen reader gives both; `trim` covers a missing
  // one.
  return (
    <QuestionFrame {...frame} style={styles.area}>
      <Press aria-label={`${frame.title ?? ''} ${text ?? ''}`.trim()} onPress={open} style={styles.field}>
        <Text numberOfLines={1} style={[styles.text, !text && styles.hint]}>
          {text ?? I18n.t('common.choose')}
        </Text>
        <Iconfont name="xia" color={Colors.text3} />
      </Press>
    </QuestionFrame>
  );
}

const styles = StyleSheet.create({
  area: { paddingHorizontal: space.l, paddingBottom: space.s },
  field: fieldBox,
  text: { ...type.row, flex: 1 },
  hint: { color: Colors.text2 },
});
