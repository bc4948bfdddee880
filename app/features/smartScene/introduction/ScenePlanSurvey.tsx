/*
 * Collects the scores in local state, passes them to `submitSurvey` in one go and then swaps the
 * form for a page of thanks. Scores are stored by the statement's text, not by `qsId`, so two
 * questions with the same text would share one score. `answers` is derived from them at each
 * render, in the order of the questions.
 */
import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Iconfont } from '#/components/icon/Iconfont';
import { Button } from '#/components/kit/Button';
import { Empty } from '#/components/screen/Empty';
import { Screen } from '#/components/screen/Screen';
import { space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { submitSurvey, usualQuestions } from './survey';
import { UsabilityScore } from './UsabilityScore';

/**
 * Asks the user how easy it was to set up a programme, such as television. He gives a score for each statement, sends
 * them all, and is thanked.
 */
export default function ScenePlanSurvey({ route }: ScreenProps<'ScenePlanSurvey'>) {
  const words = (key: string, params?: object) => I18n.t(`ExpMeasureScore.${key}`, params);
  // The parameters can be missing as a whole or one by one. `submitSurvey` accepts an undefined
  // network and programme.
  const { network, scenePlanInfo, surveyQs, closeModal } = route.params ?? {};
  useHeader({ title: [scenePlanInfo?.name, words('expSurvey')].filter(Boolean).join(' ') });
  // Kept in state so that the list is made once. If the texts changed halfway, the scores given so
  // far would no longer match a statement.
  const [questions] = useState(() => surveyQs ?? usualQuestions());
  /** The scores, by statement. */
  const [scores, setScores] = useState<Record<string, number>>({});
  const [isSubmitted, setSubmitted] = useState(false);

  if (isSubmitted) {
    // Leaves the screen first, and only then tells the page that passed `closeModal`.
    const leave = () => {
      back();
      closeModal?.();
    };
    return (
      <Screen>
        <Empty
          picture={<Iconfont name="chenggong" size={80} color={Colors.success5} />}
          title={words('submitSuccess')}
          text={words('thanks')}
          action={I18n.t('sceneSetSuccess.projectDetail')}
          onAction={leave}
        />
      </Screen>
    );
  }
  // 0 stands for a statement without a score, as real scores start at 1. With the scores 4, 5 and
  // 0, the 0 keeps the submit button disabled.
  const answers = questions.map(({ test: statement }) => ({ qsText: statement, score: scores[statement] ?? 0 }));
  // `submitSurvey` returns no promise, so the thanks appear at once.
  const submit = () => {
    submitSurvey(network, scenePlanInfo, answers);
    setSubmitted(true);
  };
  return (
    <Screen
      style={styles.page}
      foot={
        <Button type="primary" disabled={answers.some(({ score }) => !score)} onPress={submit} style={styles.submit}>
          {I18n.t('components.submit')}
        </Button>
      }
    >
      <Text style={styles.request}>{words('pleaseAwnserQs', { qsNum: questions.length })}</Text>
      {questions.map(({ qsId, test: statement }) => (
        <UsabilityScore
          key={qsId}
          titleDesc={statement}
          lowestTip={words('strongOppose')}
          maxTip={words('strongSuppose')}
          score={scores[statement] ?? 0}
          onScoreSelected={(score) => setScores((current) => ({ ...current, [statement]: score }))}
        />
      ))}
    </Screen>
  );
}

const styles = StyleSheet.create({
  page: { paddingHorizontal: 0, gap: 0 },
  request: { ...type.text, marginHorizontal: space.l },
  submit: { width: 237, alignSelf: 'center' },
});
