/*
 * Shows all questions and answers in one list below a banner that leads to the teaching videos.
 * The route's `index` says which question the user came for: it is counted once when the page
 * opens, and the list scrolls to it after it has been drawn. `fromPage` changes only what is
 * counted, not what is shown.
 */
import { useEffect, useRef } from 'react';
import { FlatList, StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { Press } from '#/components/kit/Press';
import { Card } from '#/components/screen/Card';
import { Screen } from '#/components/screen/Screen';
import { radius, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { navigate, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { getQuestions } from '#/features/search';

/**
 * Taken from what `getQuestions` returns, so the type follows any change there.
 */
type Question = ReturnType<typeof getQuestions>[number];
type FaqParams = NonNullable<ScreenProps<'Faq'>['route']['params']>;

/** Counts the question that the user came for, or a visit from the discovery page. */
const trackVisit = (questions: Question[], { index = -1, fromPage }: FaqParams) => {
  // With only `index: 2`, the third question is counted. With `fromPage: 'Discovery'` the visit is
  // counted instead, whatever the index. Without parameters the index is -1 and nothing is
  // counted, and the same goes for any other `fromPage`.
  if (!fromPage && index >= 0) trackEvent(eventRecords.FAQPage, { question: questions[index]?.question });
  else if (fromPage === 'Discovery') trackEvent(eventRecords.FAQPage, { fromPage });
};

/**
 * Given to the list as its header, so it scrolls away with the questions.
 */
const Banner = () => (
  <Press onPress={() => navigate('TeachingVideo')} style={styles.banner}>
    <View style={styles.words}>
      <Text style={styles.title}>{I18n.t('Faq.bannerTitle')}</Text>
      <Text style={styles.text}>{I18n.t('Faq.bannerText')}</Text>
    </View>
    <Iconfont name="play-circle" size={56} color={Colors.white} />
  </Press>
);

/** Lists common questions with their answers, and scrolls to the one that the user came for. */
export default function Faq({ route }: ScreenProps<'Faq'>) {
  useHeader({ title: I18n.t('Faq.commonQs') });
  const params = route.params ?? {};
  const questions = getQuestions();
  // Empty until the list is mounted, which is why the scrolling below uses `?.`.
  const list = useRef<FlatList<Question>>(null);
  const { index } = params;
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when the page opens
  useEffect(() => trackVisit(questions, params), []);
  // Does nothing without an index, with 0, or with an index beyond the last question. `viewOffset`
  // leaves a gap above the card, as wide as the one between cards.
  const scrollToQuestion = () => {
    // The first question is visible already.
    if (index && questions[index]) list.current?.scrollToIndex({ index, animated: true, viewOffset: space.m });
  };
  // The list scrolls by itself, so the screen must not. The cards differ in height and no layout
  // is given in advance, so `scrollToIndex` can reach only cards that have been measured; drawing
  // all of them at the start makes that possible. The empty `onScrollToIndexFailed` matters as
  // well: without a handler, `FlatList` throws when it is asked for a card not yet measured.
  // Questions also serve as keys, so no two may be worded alike.
  return (
    <Screen scroll={false}>
      <FlatList
        ref={list}
        data={questions}
        keyExtractor={(item) => item.question}
        initialNumToRender={questions.length}
        // So large that `onEndReached` is called as soon as the list is drawn.
        onEndReachedThreshold={questions.length}
        onEndReached={scrollToQuestion}
        onScrollToIndexFailed={() => {}}
        ListHeaderComponent={Banner}
        contentContainerStyle={styles.list}
        renderItem={({ item }) => (
          <Card style={styles.card}>
            <Text role="heading" style={type.name}>
              {item.question}
            </Text>
            <Text style={styles.answer}>{item.answer}</Text>
          </Card>
        )}
      />
    </Screen>
  );
}

/**
 * The list's `gap` also separates the banner from the first card.
 */
const styles = StyleSheet.create({
  list: { padding: space.l, gap: space.m },
  banner: {
    height: 127,
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.m,
    paddingHorizontal: 20,
    borderRadius: radius.card,
    backgroundColor: Colors.primary5,
  },
  words: { flex: 1, gap: space.xs },
  title: { ...type.title, color: Colors.white },
  text: { ...type.text, color: Colors.white },
  card: { gap: space.s },
  answer: { ...type.text, color: Colors.text2 },
});
