/*
 * Reads the questionnaire and lays the answers given on this page over it at each render. The
 * merged list feeds everything else: which questions show, whether something is missing, and what
 * is saved. Controls report their answers by place, and only these changes are kept as state.
 * After a save the merged list also replaces the cached one, so reopening the page shows it
 * without waiting for a read.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { LoadingModal } from '#/components/overlay/LoadingModal';
import { Empty } from '#/components/screen/Empty';
import { Failure } from '#/components/screen/Failure';
import { Screen } from '#/components/screen/Screen';
import { useWayBack } from '#/components/screen/useWayBack';
import { space, type } from '#/components/theme';
import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { useWrite } from '#/core/changes/useWrite';
import { retryUntilAnswered } from '#/core/changes/writeAndVerify';
import { toast } from '#/core/helpers/toast';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { queryClient, useRead } from '#/core/useRead';
import { getUserProfileQuestions, saveUserProfile } from './profile';
import { type Answer, isIncomplete, isQuestion, isSkipped, type QuestionRecord } from './questions/answers';
import { Question } from './questions/Question';

/** The answers since the page was opened, by the question's place: "3", or "3.1" within a group. */
type NewAnswers = Record<string, Answer>;

/**
 * Returns the questions with the new answers in place of the earlier ones. `group`: the place of their group, with a
 * dot.
 */
const withAnswers = (list: QuestionRecord[], newAnswers: NewAnswers, group = ''): QuestionRecord[] =>
  list.map((question, index) => {
    // `group` is a string, so this joins rather than adds: '' and 3 give "3", and within that
    // group "3." and 1 give "3.1".
    const place = group + index;
    // Copies keep the cached questions unchanged. The test is for the key, not the value, so an
    // emptied answer also replaces the earlier one.
    return {
      ...question,
      ...(place in newAnswers && { answers: newAnswers[place] }),
      ...(question.subQuestion && { subQuestion: withAnswers(question.subQuestion, newAnswers, `${place}.`) }),
    };
  });

/**
 * A questionnaire about the installer and his work, with his earlier answers. It can be saved once all needed answers
 * are given.
 */
export default function AddUserProfile({ route }: ScreenProps<'AddUserProfile'>) {
  const t = I18n.t;
  // The questions come in the user's language, so each language has its own cache entry. Reading
  // and saving must use the same key.
  const queryKey = ['userProfile', I18n.locale];
  const {
    data,
    error,
    dataUpdatedAt,
    isFetching: loading,
    refetch: fetchQuestion,
  } = useRead(queryKey, () => getUserProfileQuestions());
  // Kept apart from the read data, so a refresh doesn't lose what was just answered.
  const [newAnswers, setNewAnswers] = useState<NewAnswers>({});
  const qList = withAnswers(data?.list ?? [], newAnswers);

  /** Returns a question of `list`, unless another answer there makes it unnecessary. */
  const renderQuestion = (question: QuestionRecord, list: QuestionRecord[], place: string, iconName?: string) =>
    isQuestion(question) && !isSkipped(question, list) ? (
      <Question
        key={place}
        item={question}
        iconName={iconName}
        callback={(answer) => setNewAnswers((answers) => ({ ...answers, [place]: answer }))}
      />
    ) : null;

  // Judged on the merged list, so that each new answer can enable or disable saving at once.
  const isMissing = isIncomplete(qList);
  const save = useWrite(
    async () => {
      // Sending them twice does no harm.
      await retryUntilAnswered(() => ensureSuccess(saveUserProfile(qList)));
      // Reached only when the write has succeeded; a failure throws before it and leaves the cache
      // alone.
      toast.showCenterTips(t('userCenterIntl.profileSaved'));
      // The page opens with these answers next time, unless another user's were read meanwhile.
      queryClient.setQueryData<typeof data>(queryKey, (read) =>
        read && read === data ? { ...read, list: qList } : read,
      );
    },
    [],
    () => back(route),
  );
  // The second argument turns true with the first answer given, even if it equals the earlier one,
  // and is false while saving.
  useHeader({
    title: t('userCenterIntl.userInfo'),
    onBack: useWayBack(route, Object.keys(newAnswers).length > 0 && !save.isBusy),
  });

  // Tells the first read, which shows the loading window, from a refresh, which keeps the
  // questions in view.
  const isRead = !!data;
  // Holds only after reading has ended, so neither message flashes up before. If a refresh fails
  // while questions are there, they stay and no failure shows.
  const isEmpty = !loading && !qList.length;
  return (
    <Screen
      style={styles.page}
      isLocked={save.isBusy}
      refreshing={loading && isRead}
      onRefresh={() => void fetchQuestion()}
      foot={
        qList.length ? (
          <Button type="primary" disabled={isMissing} loading={save.isBusy} onPress={() => save.run()}>
            {t('Common.Save')}
          </Button>
        ) : undefined
      }
    >
      <LoadingModal visible={loading && !isRead} />
      {data?.title || data?.hint ? (
        <View style={styles.head}>
          {data.title ? <Text style={styles.title}>{data.title}</Text> : null}
          {data.hint ? <Text style={styles.hint}>{data.hint}</Text> : null}
        </View>
      ) : null}
      {/* The controls keep their first answer, so each read gets new controls. */}
      <View key={dataUpdatedAt} style={styles.group}>
        {qList.map((question, index) => {
          const { type: questionType, title, iconName, subQuestion } = question;
          // Must match the places that `withAnswers` builds, or an answer would never reach its
          // question. Skipped questions keep their index, so hiding one doesn't shift the others.
          const place = `${index}`;
          // Type 0 is a group: a heading with questions of its own. Whether one of these is
          // skipped depends on answers within the group, not on the outer list.
          const isGroup = questionType === 0;
          if (!isGroup) return renderQuestion(question, qList, place, iconName);
          return (
            <View key={place} style={styles.group}>
              <Text role="heading" style={type.header}>
                {title}
              </Text>
              {subQuestion?.map((groupQuestion, subIndex, group) =>
                renderQuestion(groupQuestion, group, `${place}.${subIndex}`, iconName),
              )}
            </View>
          );
        })}
      </View>
      {isMissing ? <Text style={styles.hint}>{t('userCenterIntl.answerMarked')}</Text> : null}
      {isEmpty && error ? (
        <Failure title={t('userCenterIntl.profileUnread')} error={error} onRetry={() => void fetchQuestion()} />
      ) : null}
      {isEmpty && !error ? <Empty title={t('Common.noData')} text={t('userCenterIntl.noQuestions')} /> : null}
    </Screen>
  );
}

/**
 * The 15 on both sides make up the 30 that the options subtract from the page width.
 */
const styles = StyleSheet.create({
  page: { paddingHorizontal: 15 },
  head: { gap: space.xs, paddingVertical: space.xs },
  title: { ...type.title, textAlign: 'center' },
  hint: { ...type.note, textAlign: 'center' },
  group: { gap: space.m },
});
