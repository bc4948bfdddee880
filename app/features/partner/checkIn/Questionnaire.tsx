import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { ask } from '#/components/overlay/ask';
import { LoadingModal } from '#/components/overlay/LoadingModal';
import { Empty } from '#/components/screen/Empty';
import { Notice } from '#/components/screen/Notice';
import { ReadingScreen } from '#/components/screen/ReadingScreen';
import { Screen } from '#/components/screen/Screen';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { back, replace, type ScreenProps, useBackButton, useUnsaved } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import type { PartnerCoupon } from '../accounts/partnerCalls';
import { CHECK_INS_KEY } from './checkIns';
import { NoEvent } from './NoEvent';
import { QuestionList } from './QuestionList';
import { fillIn, hasScore, isUnanswerable, isUnfinished, type WorkshopForm } from './questions';
import { ScoreQuestion } from './ScoreQuestion';
import { checkIn, readQuestions } from './sendAnswers';
import { useClosing } from './useClosing';

type Props = ScreenProps<'Questionnaire' | 'QuestionnaireTavrin'>;
type FormProps = { params: NonNullable<Props['route']['params']>; emptyForm: WorkshopForm; onDone: () => void };

/**
 * Asks an event's questions; what the partner programme knows of the user is filled in. Once all are answered, the
 * button sends them, which checks him in.
 */
function Form({ params, emptyForm, onDone }: FormProps) {
  const t = I18n.t;
  const { workshopCode, roleInfo, refresh, fetchCouponCount } = params;
  const [{ questions: initialQuestions, filled }] = useState(() => fillIn(emptyForm.questions, roleInfo));
  const [questions, setQuestions] = useState(initialQuestions);
  const [points, setPoints] = useState(0);
  const [isChecked, setChecked] = useState(false);
  const form = { questions, score: emptyForm.score };

  const write = useWrite(checkIn, [CHECK_INS_KEY], ([coupon]: PartnerCoupon[]) => {
    if (coupon) return replace('GetCoupon', { coupon, refresh, fetchCouponCount, workshopCode });
    onDone();
    toast.showCenterTips(t('Workshop.succeeded1'), 3000);
  });
  const send = () => {
    setChecked(true);
    if (isUnfinished(form, points)) toast.showCenterTips(t('Workshop.questionError3'));
    else write.run({ workshopCode, form, points, filled });
  };
  if (!questions.length) {
    return (
      <Screen>
        <Empty icon="calendar" title={t('Common.noData')} text={t('Workshop.noQuestions')} />
      </Screen>
    );
  }
  return (
    <Screen
      foot={
        <Button type="primary" loading={write.isBusy} onPress={send}>
          {t('Workshop.next')}
        </Button>
      }
    >
      {isUnanswerable(form) ? <Notice text={t('Workshop.unknownQuestion')} /> : null}
      <QuestionList questions={questions} isChecked={isChecked} onChange={setQuestions} />
      {hasScore(emptyForm.score) ? (
        <ScoreQuestion rule={emptyForm.score} points={points} isMissing={isChecked && !points} onChange={setPoints} />
      ) : null}
      <LoadingModal visible={write.isBusy} txt={t('Workshop.checkingIn')} />
    </Screen>
  );
}

/**
 * The page with an event's questions. Answering them checks the user in. If he leaves before, he is asked whether he
 * wants to.
 */
export default function Questionnaire({ route }: Props) {
  const t = I18n.t;
  const { params } = route;
  const query = useRead(['event questions', `${params?.type}`], () => readQuestions(params?.type));
  const leave = () => {
    // The page below keeps the user's role, so that it needn't read it again.
    if (params?.roleInfo) params.setRoleInfo?.(params.roleInfo);
    back(route);
  };
  const askBeforeLeaving = (leavePage: () => void) =>
    ask({
      title: t('Common.Notice'),
      message: t('Workshop.questionError1'),
      buttons: [{ text: t('Common.Cancel') }, { text: t('Common.Confirm'), onPress: leavePage }],
    });
  const hasQuestions = !!params?.workshopCode && !!query.data?.questions.length;
  const onBack = () => (hasQuestions ? askBeforeLeaving(leave) : leave());
  useHeader({ title: t('Workshop.questionnaire'), onBack });
  useBackButton(onBack);
  useUnsaved(route.key, hasQuestions ? askBeforeLeaving : undefined);
  useClosing(() => params?.refresh?.(params.workshopCode));
  if (!params?.workshopCode) return <NoEvent />;
  return (
    <ReadingScreen query={query} failure={t('home.getNpsFailed')}>
      {(form) => <Form params={params} emptyForm={form} onDone={leave} />}
    </ReadingScreen>
  );
}
