import { useState } from 'react';
import { toast } from '#/core/helpers/toast';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { Scores } from '../form/Scores';
import { Iconfont } from '../icon/Iconfont';
import { Button } from '../kit/Button';
import { Press } from '../kit/Press';
import { Card } from '../screen/Card';
import { Input } from '../screen/Input';

type Props = {
  /** The network that the rating is about. */
  network?: { lnid?: string } | null;
  npsTitle: string;
  npsId: string;
  /** Called after rating or closing. */
  modalCb?: () => void;
};

/**
 * Asks how the user likes a part of the application, from 1 to 10, and then what would be better. The answer is
 * recorded with the application's usage events.
 */
export function NpsRating({ network, npsTitle, npsId, modalCb }: Props) {
  const [score, setScore] = useState<number>();
  const [reason, setReason] = useState('');
  const submit = () => {
    trackEvent(eventRecords.evNpsRating, { npsId, npsTitle, score, reason: reason.trim() }, { lnid: network?.lnid });
    toast.show(I18n.t('components.submitSuccess'));
    modalCb?.();
  };
  const title = I18n.t('components.howDoYouLike', { name: npsTitle });
  const close = (
    <Press aria-label={I18n.t('components.close')} reach={10} onPress={modalCb}>
      <Iconfont name="guanbi" />
    </Press>
  );
  return (
    <Card title={title} more={close}>
      <Scores
        label={title}
        chosenScore={score}
        onChoose={setScore}
        tips={[I18n.t('components.noSatisfy'), I18n.t('components.satisfy')]}
      />
      {score === undefined ? null : (
        <>
          <Input
            multiline
            value={reason}
            onChangeText={setReason}
            maxLength={200}
            placeholder={I18n.t('components.whatWouldBeBetter')}
          />
          <Button type="primary" onPress={submit}>
            {I18n.t('components.submit')}
          </Button>
        </>
      )}
    </Card>
  );
}
