import { useHeader } from '#/components/header/useHeader';
import { Empty } from '#/components/screen/Empty';
import { Reading } from '#/components/screen/Reading';
import { Screen } from '#/components/screen/Screen';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { getRoamingFeekback } from '#/features/wireless';
import { FEEDBACK_KEY, FeedbackCard } from './FeedbackCard';

const readQuestions = async () => {
  const { success, msg, data } = await getRoamingFeekback();
  if (!success) throw new Error(msg);
  return (data || undefined)?.list ?? [];
};

/** Lists the questions that the cloud asks about features that the user has tried. */
export default function SystemNotice({ route: { params } }: ScreenProps<'SystemNotice'>) {
  const t = I18n.t;
  useHeader({ title: params?.title ?? t('notice.featureFeedback') });
  const query = useRead([FEEDBACK_KEY], readQuestions);
  return (
    <Screen refreshing={query.isRefetching} onRefresh={() => void query.refetch()}>
      <Reading
        query={query}
        failure={t('msgCenter.notRead')}
        isEmpty={({ length }) => !length}
        empty={<Empty icon="forum" title={t('msgCenter.none')} />}
      >
        {(questions) => questions.map((question) => <FeedbackCard key={question.id} question={question} />)}
      </Reading>
    </Screen>
  );
}
