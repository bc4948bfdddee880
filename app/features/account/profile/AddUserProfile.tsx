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
type Given = Record<string, Answer>;

const withAnswers = (list: QuestionRecord[], given: Given, group = ''): QuestionRecord[] =>
  list.map((question, index) => {
    const place = group + index;
    return {
      ...question,
      ...(place in given && { answers: given[place] }),
      ...(question.subQuestion && { subQuestion: withAnswers(question.subQuestion, given, `${place}.`) }),
    };
  });

/** Asks the installer about himself and his work. */
export default function AddUserProfile({ route }: ScreenProps<'AddUserProfile'>) {
  const t = I18n.t;
  const queryKey = ['userProfile', I18n.locale];
  const {
    data,
    error,
    dataUpdatedAt,
    isFetching: loading,
    refetch: fetchQuestion,
  } = useRead(queryKey, () => getUserProfileQuestions());
  const [given, setGiven] = useState<Given>({});
  const qList = withAnswers(data?.list ?? [], given);

  const questionCallback = (answer: Answer, index: number) => setGiven((all) => ({ ...all, [index]: answer }));
  const subQuestionCallback = (answer: Answer, index: number, subAt: number) =>
    setGiven((all) => ({ ...all, [`${index}.${subAt}`]: answer }));

  const isMissing = isIncomplete(qList);
  const save = useWrite(
    async () => {
      // Sending them twice does no harm.
      await retryUntilAnswered(() => ensureSuccess(saveUserProfile(qList)));
      toast.showCenterTips(t('userCenterIntl.profileSaved'));
      // The page opens with these answers next time, unless another user's were read meanwhile.
      queryClient.setQueryData<typeof data>(queryKey, (read) =>
        read && read === data ? { ...read, list: qList } : read,
      );
    },
    [],
    () => back(route),
  );
  useHeader({
    title: t('userCenterIntl.userInfo'),
    onBack: useWayBack(route, Object.keys(given).length > 0 && !save.isBusy),
  });

  const isRead = !!data;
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
        {qList.map((question, i) => {
          const key = `workshop_q_${i}`;
          if (question.type === 0) {
            return (
              <View key={key} style={styles.group}>
                <Text role="heading" style={type.header}>
                  {question.title}
                </Text>
                {question.subQuestion?.map((otherQuestion, j, group) =>
                  isQuestion(otherQuestion) && !isSkipped(otherQuestion, group) ? (
                    <Question
                      // biome-ignore lint/suspicious/noArrayIndexKey: the questions keep their order
                      key={`workshop_subq_${j}`}
                      item={otherQuestion}
                      iconName={question.iconName}
                      callback={(answer) => subQuestionCallback(answer, i, j)}
                    />
                  ) : null,
                )}
              </View>
            );
          }
          return isQuestion(question) && !isSkipped(question, qList) ? (
            <Question
              key={key}
              item={question}
              iconName={question.iconName}
              callback={(answer) => questionCallback(answer, i)}
            />
          ) : null;
        })}
      </View>
      {isMissing ? <Text style={styles.hint}>{t('userCenterIntl.answerMarked')}</Text> : null}
      {loading || qList.length ? null : error ? (
        <Failure title={t('userCenterIntl.profileUnread')} error={error} onRetry={() => void fetchQuestion()} />
      ) : (
        <Empty title={t('Common.noData')} text={t('userCenterIntl.noQuestions')} />
      )}
    </Screen>
  );
}

const styles = StyleSheet.create({
  page: { paddingHorizontal: 15 },
  head: { gap: space.xs, paddingVertical: space.xs },
  title: { ...type.title, textAlign: 'center' },
  hint: { ...type.note, textAlign: 'center' },
  group: { gap: space.m },
});
