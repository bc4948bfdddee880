/*
 * Shows a card with a scale of scores and, if the settings have a hotline, a link to call it.
 * Choosing a score marks it and opens a question; only its confirm button runs `submit`, which
 * reports the score, thanks the user and hides the card. Calls are reported under the same event
 * record with another name, `evTelName`.
 */
import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { toast } from '#/core/helpers/toast';
import { settings } from '#/core/settings';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { canOpenLink, openLink } from '#/platform/links';
import { Scores } from '../form/Scores';
import { Press } from '../kit/Press';
import { Card } from '../screen/Card';
import { type } from '../theme';
import { Modal } from './Modal';

type Props = { title?: string; tips?: string[]; evName?: string; evTelName?: string };

/**
 * Asks for a score from 1 to 10, which is recorded once the user confirms it. Below, he can call the service hotline.
 */
export function NpsScoreBar({
  title = I18n.t('components.mark'),
  tips = [I18n.t('components.noSatisfy'), I18n.t('components.satisfy')],
  evName,
  evTelName,
}: Props) {
  const [score, setScore] = useState<number>();
  // Lives only as long as the component, so a card that is mounted anew asks again.
  const [isSubmitted, setSubmitted] = useState(false);
  const hotline = settings.serviceHotline;
  // Must stay below the hooks, since React needs the same hooks on every render.
  if (isSubmitted) return null;

  const submit = (value: number) => {
    trackEvent(eventRecords.evNpsScore, { eventName: evName, score: value });
    toast.show(I18n.t('components.submitSuccess'));
    setSubmitted(true);
  };
  // The score is marked before the question opens and stays marked after a cancel. The confirm
  // handler takes `value` from its own call, not from state.
  const choose = (value: number) => {
    setScore(value);
    Modal.alert(I18n.t('common.notice'), I18n.t('components.yourSelectScore', { value }), [
      { text: I18n.t('common.cancel') },
      { text: I18n.t('common.confirm'), onPress: () => submit(value) },
    ]);
  };
  // The event is sent only after `openLink` has succeeded. A refusal and an exception give
  // different messages, and neither is reported.
  const call = async () => {
    const link = `tel:${hotline}`;
    try {
      if (await canOpenLink(link)) {
        await openLink(link);
        trackEvent(eventRecords.evNpsScore, { eventName: evTelName });
      } else toast.show(I18n.t('components.appCannotCall'));
    } catch {
      toast.show(I18n.t('components.appCallFailed'));
    }
  };
  return (
    <Card title={title}>
      <Scores label={title} chosenScore={score} onChoose={choose} tips={tips} />
      {hotline ? (
        <Press role="link" reach={14} onPress={call}>
          <Text style={type.note}>
            {I18n.t('components.plsCall')} <Text style={styles.number}>{hotline}</Text>
          </Text>
        </Press>
      ) : null}
    </Card>
  );
}

const styles = StyleSheet.create({ number: { color: Colors.primary5, fontWeight: '600' } });
