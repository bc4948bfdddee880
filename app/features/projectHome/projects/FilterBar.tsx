import { useEffect, useRef, useState } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { Iconfont } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { meantPress } from '#/components/kit/meantPress';
import { Press } from '#/components/kit/Press';
import { onBackKey } from '#/components/overlay/backKey';
import { useDialogFocus } from '#/components/overlay/dialogFocus';
import { usePageWidth } from '#/components/pageWidth';
import { useColumns } from '#/components/textWidth';
import { fill, hairline, lineOf, noOutline, radius, shadow, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { useIsInFront } from '#/core/inFront';
import { I18n } from '#/core/text/I18n';
import {
  emptyFilter,
  type FilterOption,
  filterLabel,
  optionText,
  type ProjectFilter,
  pressOption,
  resetOptions,
} from './projectFilter';

/**
 * Returns the filters of one tab of projects: those applied now, and those that the user is choosing in the open panel
 * (`draft`). The functions are what the buttons of the filters do.
 */
export const useProjectFilter = () => {
  const [applied, setApplied] = useState(emptyFilter);
  const [draft, setDraft] = useState<ProjectFilter>();
  const [activeFilterTab, setActive] = useState(-1);

  const close = (result: ProjectFilter) => {
    setApplied(result);
    setDraft(undefined);
    if (!result[activeFilterTab]?.some(({ selected }) => selected)) setActive(-1);
  };
  return {
    applied,
    draft,
    activeFilterTab,
    onFilterTabPress: (index: number) => {
      if (draft && index === activeFilterTab) return close(applied);
      setActive(index);
      setDraft(draft ?? applied);
    },
    onFilterItemPress: (option: FilterOption) =>
      setDraft((current) => current && pressOption(current, activeFilterTab, option)),
    onResetFilterPress: () => setDraft((current) => current && resetOptions(current, activeFilterTab)),
    onConfirmFilterPress: () => draft && close(draft),
    /** Closes the panel and leaves everything as it was. */
    onHideFilterItemPress: () => close(applied),
    clear: () => close(emptyFilter()),
  };
};

type Filter = ReturnType<typeof useProjectFilter>;

/**
 * Shows a button for each filter of the projects, marked if the filter is in use. A press opens or closes its options.
 */
export const FilterBar = ({ filter }: { filter: Filter }) => (
  <ScrollView
    horizontal
    showsHorizontalScrollIndicator={false}
    style={styles.bar}
    contentContainerStyle={styles.tabs}
    keyboardShouldPersistTaps="handled"
  >
    {filter.applied.map((_, index) => {
      const isOpen = !!filter.draft && filter.activeFilterTab === index;
      const isChosen = isOpen || !!filter.applied[index]?.some(({ selected }) => selected);
      const label = filterLabel(filter.applied, index);
      return (
        <Press
          // biome-ignore lint/suspicious/noArrayIndexKey: the three filters keep their places
          key={index}
          aria-expanded={isOpen}
          onPress={() => filter.onFilterTabPress(index)}
          reach={6}
          style={[styles.tab, isChosen && styles.chosen]}
        >
          <Text numberOfLines={1} style={[styles.label, isChosen && styles.chosenLabel]}>
            {label}
          </Text>
          <Iconfont name={isOpen ? 'shangSj' : 'xiaSj'} size={18} color={isChosen ? Colors.primary5 : Colors.text3} />
        </Press>
      );
    })}
  </ScrollView>
);

/** The place of the filters while there are no projects: what stands below would move when they come. */
export const FilterRoom = () => <View style={styles.room} />;

/** The options of the open filter. Each filter has its own panel, so that its button gets the focus back. */
export const FilterPanel = ({ filter }: { filter: Filter }) =>
  filter.draft ? <OpenPanel key={filter.activeFilterTab} filter={filter} draft={filter.draft} /> : null;

/** Shows the options of the open filter over the list of projects. They apply once the user confirms them. */
function OpenPanel({ filter, draft }: { filter: Filter; draft: ProjectFilter }) {
  const { activeFilterTab } = filter;
  const width = usePageWidth(true);
  const columnCount = useColumns((draft[0] ?? []).map(optionText), 3, {
    around: 2 * space.l - space.s,
    inside: space.s + 2,
    letters: type.label,
  });
  const panel = useRef<View>(null);
  useDialogFocus(panel);
  const isSeen = useIsInFront();
  useEffect(() => {
    if (!isSeen) return;
    return onBackKey(() => {
      filter.onHideFilterItemPress();
      return true;
    });
  }, [isSeen, filter]);
  /** In the first filter, the user can choose several types of projects; in the others, only one option. */
  const hasSeveralChoices = activeFilterTab === 0;
  const tileStyle = { width: Math.floor((width - 2 * space.l + space.s) / columnCount) - space.s };
  return (
    <View style={[fill, styles.above]}>
      <Pressable
        style={fill}
        onPress={meantPress(filter.onHideFilterItemPress)}
        aria-label={I18n.t('components.close')}
      />
      <View ref={panel} tabIndex={-1} style={styles.panel}>
        <ScrollView style={styles.scroll} contentContainerStyle={hasSeveralChoices ? styles.options : styles.lines}>
          {draft[activeFilterTab]?.map((option) => (
            <Press
              key={option.sceneType ?? option.text}
              role={hasSeveralChoices ? 'checkbox' : 'radio'}
              aria-checked={option.selected}
              onPress={() => filter.onFilterItemPress(option)}
              style={[styles.option, hasSeveralChoices && tileStyle, option.selected && styles.selected]}
            >
              <Text numberOfLines={2} style={[styles.word, option.selected && styles.selectedText]}>
                {optionText(option)}
              </Text>
            </Press>
          ))}
        </ScrollView>
        <View style={styles.foot}>
          <Button style={styles.button} onPress={filter.onResetFilterPress}>
            {I18n.t('common.reset')}
          </Button>
          <Button type="primary" style={styles.button} onPress={filter.onConfirmFilterPress}>
            {I18n.t('common.confirm')}
          </Button>
        </View>
      </View>
    </View>
  );
}

const HEIGHT = 32;
const MARGIN = 10;

const styles = StyleSheet.create({
  room: { height: HEIGHT + 2 * MARGIN },
  // Reaches the window's edges, where further filters are cut off.
  bar: { flexGrow: 0, marginHorizontal: -space.l },
  tabs: { gap: space.s, paddingHorizontal: space.l, paddingVertical: MARGIN },
  tab: {
    flexDirection: 'row',
    alignItems: 'center',
    // A long choice leaves room for the other filters.
    maxWidth: 168,
    minHeight: HEIGHT,
    paddingLeft: space.m,
    paddingRight: 6,
    borderRadius: radius.full,
    backgroundColor: Colors.bg1,
  },
  chosen: { backgroundColor: Colors.primary1 },
  label: { ...type.text, color: Colors.text2, flexShrink: 1 },
  chosenLabel: { color: Colors.primary5, fontWeight: '600' },
  above: { zIndex: 1 },
  panel: {
    maxHeight: '90%',
    borderBottomLeftRadius: radius.dialog,
    borderBottomRightRadius: radius.dialog,
    backgroundColor: Colors.bg3,
    ...hairline,
    ...noOutline,
    ...shadow.raised,
  },
  scroll: { flexGrow: 0, flexShrink: 1 },
  options: { flexDirection: 'row', flexWrap: 'wrap', gap: space.s, padding: space.l },
  lines: { gap: space.s, padding: space.l },
  option: {
    minHeight: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: Colors.bg1,
    borderRadius: radius.input,
    backgroundColor: Colors.bg1,
  },
  word: { ...type.text, lineHeight: lineOf(18), textAlign: 'center' },
  selected: { borderColor: Colors.primary5, backgroundColor: Colors.primary1 },
  selectedText: { color: Colors.primary5, fontWeight: '600' },
  // The line shows that there are more options below.
  foot: { ...hairline, flexDirection: 'row', gap: space.m, padding: space.l, paddingTop: space.m },
  button: { flex: 1 },
});
