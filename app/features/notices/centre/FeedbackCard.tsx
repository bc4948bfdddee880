import { StyleSheet, Text } from 'react-native';
import { ActivityIndicator } from '#/components/kit/ActivityIndicator';
import { ask } from '#/components/overlay/ask';
import { askName } from '#/components/overlay/askName';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { type RoamingFeedback, setRoamingFeekbackRead } from '#/features/wireless';
import { answerQuestion } from './answerRequest';
import { MessageHead } from './MessageHead';

export const FEEDBACK_KEY = 'questions about features';

/** Closed questions have an empty answer. */
const isEmpty = (answer: unknown) => typeof answer === 'object' && !Object.keys(answer ?? {}).length;

/** Shows a question that the cloud asks about a feature. The user answers it, or closes it without an answer. */
export function FeedbackCard({ question }: { question: RoamingFeedback }) {
  const t = I18n.t;
  const { id, title, read, answer, createTime } = question;
  const markAsRead = useWrite(() => {
    trackEvent(eventRecords.evRecodeClickRoamingFeedRead, { title });
    return setRoamingFeekbackRead(id);
  }, [FEEDBACK_KEY]);
  const finish = useWrite((reply: NonNullable<RoamingFeedback['answer']>) => answerQuestion(id, reply), [FEEDBACK_KEY]);
  const askForAnswer = () => {
    trackEvent(eventRecords.evRecodeClickRoamingFeed, { title });
    askName({
      title,
      id: `feedback ${id}`,
      name: '',
      check: (text) => (text ? '' : t('msgCenter.answerMissing')),
      onConfirm: (feedback) => finish.run({ feedback }),
    });
  };
  const askToClose = () =>
    ask({
      title: t('msgCenter.closeQuestion'),
      message: t('msgCenter.closeTips'),
      buttons: [
        { text: t('common.cancel'), style: 'cancel' },
        { text: t('components.close'), onPress: () => finish.run({}) },
      ],
    });
  const head = (
    <>
      <MessageHead title={title} time={createTime} unread={read === false} onRead={markAsRead.run} />
      {answer ? <Text style={type.note}>{t(isEmpty(answer) ? 'msgCenter.closed' : 'msgCenter.answered')}</Text> : null}
    </>
  );
  return (
    <Rows head={head}>
      {answer ? null : (
        <>
          <Row
            title={<Text style={styles.answer}>{t('msgCenter.answer')}</Text>}
            right={finish.isBusy ? <ActivityIndicator size="small" /> : undefined}
            disabled={finish.isBusy}
            onPress={askForAnswer}
          />
          <Row
            title={<Text style={styles.close}>{t('msgCenter.closeQuestion')}</Text>}
            disabled={finish.isBusy}
            onPress={askToClose}
          />
        </>
      )}
    </Rows>
  );
}

const styles = StyleSheet.create({
  answer: { ...type.name, color: Colors.primary5 },
  close: { ...type.row, color: Colors.text2 },
});
