/*
 * Runs the search page: the typed text is trimmed and given to `useSearch`, whose classes are
 * drawn as sections with a `ResultList` each. The same trimmed text decides what the page says
 * when there are no results, and goes on to the page with all results of a class. The search
 * follows the typing itself; submitting the field only records an event.
 */
import { useState } from 'react';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Press } from '#/components/kit/Press';
import { Empty } from '#/components/screen/Empty';
import { Failure } from '#/components/screen/Failure';
import { Screen } from '#/components/screen/Screen';
import { SearchField } from '#/components/screen/SearchField';
import { useInsets } from '#/components/screen/useInsets';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { back, navigate, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { ResultList } from './ResultList';
import { firstWord } from './SearchItem';
import { MAX_PER_CLASS, useSearch } from './useSearch';

/**
 * Searches the application and the cloud while the user types, and shows the first results of each class: projects,
 * products, questions and others. He can open one, or see all of a class.
 */
export default function Search({ route }: ScreenProps<'Search'>) {
  // The page draws its own bar with the field and the cancel button, so it hides the header and
  // has to add the top inset itself.
  useHeader({ title: I18n.t('Search.title'), hidden: true });
  const insets = useInsets();
  // The route may be opened without params, so both the params and the text have a fallback.
  const { searchValue = '' } = route.params ?? {};
  // The text from the route is only the starting value. Later changes come from the field alone.
  const [typedText, setTyped] = useState(searchValue);
  // The field keeps the untrimmed text, or a space between two words could not be typed. "wifi "
  // and "wifi" give the same search.
  const text = typedText.trim();
  const { classes, state, error, retry } = useSearch(text);
  // Only the first word is searched for, so only that is marked in the results.
  const words = [firstWord([text])];
  /** Returns what stands there before the user types, and if nothing was found. */
  const renderEmptyState = () => {
    // Comes first, so an empty field shows the start text whatever state the search is in.
    if (!text) return <Empty icon="fangdajing" title={I18n.t('Search.startTitle')} text={I18n.t('Search.startText')} />;
    // While the search still runs nothing is said about its outcome. With results on the page an
    // error is not shown either, so a failed cloud search doesn't hide the projects found.
    if (state !== 'done' || classes.length) return null;
    // Checked before the "none" text, because a failed search can't tell that nothing exists.
    if (error) return <Failure title={I18n.t('Search.cloudFailed')} error={error} onRetry={retry} />;
    return <Empty title={I18n.t('Search.noneTitle', { text })} text={I18n.t('Search.noneText')} />;
  };
  // Sections, the sign of a slow search and the empty state stand below each other. Results
  // already found therefore stay visible during "slow", and the failure and "none" texts can't
  // appear beside the spinner because they need "done".
  return (
    <View style={styles.page}>
      <View style={[styles.bar, { paddingTop: insets.top + space.s }]}>
        <SearchField
          autoFocus
          value={typedText}
          onChangeText={setTyped}
          onSubmitEditing={() => trackEvent(eventRecords.evClickGlobalSearch, { searchText: text })}
          placeholder={I18n.t('Search.hint')}
          style={styles.field}
        />
        <Press reach={12} onPress={() => back()}>
          <Text style={styles.link}>{I18n.t('common.cancel')}</Text>
        </Press>
      </View>
      <Screen>
        {classes.map(({ bigClass, items }) => {
          // The class name is part of the text key: "project" reads `Search.project`.
          const title = I18n.t(`Search.${bigClass}`);
          // The page with all results doesn't list help questions ("robot").
          const mayHaveMore = items.length === MAX_PER_CLASS && bigClass !== 'robot';
          // Hands over the whole text for the search, but only the first word for the marking. For
          // "office router" that is "office".
          const seeAll = () => navigate('MoreSearch', { bigClass, searchValue: text, searchWords: words, title });
          // "See all" depends on a full section: fewer than `MAX_PER_CLASS` items means that all
          // are shown already. Exactly that many may also be all there are, so the other page can
          // turn out no longer.
          return (
            <View key={bigClass} style={styles.section}>
              <View style={styles.head}>
                <Text role="heading" style={styles.title}>
                  {title}
                </Text>
                {mayHaveMore ? (
                  <Press reach={12} onPress={seeAll} aria-label={labelled(I18n.t('Search.seeAll'), title)}>
                    <Text style={styles.link}>{I18n.t('Search.seeAll')}</Text>
                  </Press>
                ) : null}
              </View>
              <ResultList searchWords={words} bigClass={bigClass} items={items} />
            </View>
          );
        })}
        {state === 'slow' ? (
          <View role="status" style={styles.searching}>
            <ActivityIndicator size="small" color={Colors.text3} />
            <Text style={type.note}>{I18n.t('Search.inCloud')}</Text>
          </View>
        ) : null}
        {renderEmptyState()}
      </Screen>
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.m,
    paddingHorizontal: space.l,
    paddingBottom: space.s,
    backgroundColor: Colors.bg3,
  },
  field: { flex: 1 },
  section: { gap: space.s, marginBottom: space.s },
  head: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', marginHorizontal: space.xs },
  title: { ...type.label, color: Colors.text2 },
  link: { ...type.text, color: Colors.primary5 },
  searching: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: space.s, padding: space.s },
});
