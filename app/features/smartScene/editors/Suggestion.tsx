/*
 * Sends the user's text as a telemetry event and thanks him, without waiting for any answer. The
 * sent flag is local state, so the card is back when the page is opened again.
 */
import { useState } from 'react';
import { Button } from '#/components/kit/Button';
import { TextareaItem } from '#/components/kit/TextareaItem';
import { Card } from '#/components/screen/Card';
import { toast } from '#/core/helpers/toast';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** Lets the user suggest another kind of site. Disappears once he has sent the text. */
export function Suggestion({ network }: { network: NetworkRecord }) {
  const t = I18n.t;
  const [suggesText, setText] = useState('');
  const [isSent, setSent] = useState(false);
  // Has to stay below the `useState` calls: React needs the same hooks in the same order on every
  // render, also after sending.
  if (isSent) return null;
  const submit = () => {
    // The event goes out before the flag is set, as the card and its text are gone afterwards.
    trackEvent(eventRecords.evSmartSceneSchemeSuggestion, { suggesText }, { network });
    toast.showCenterTips(t('ExpMeasureScore.thanks'));
    setSent(true);
  };
  return (
    <Card>
      <TextareaItem value={suggesText} onChange={setText} count={100} placeholder={t('ExpMeasureScore.pleaseInput')}>
        {t('ExpMeasureScore.anyhelp')}
      </TextareaItem>
      {suggesText ? <Button onPress={submit}>{t('components.submit')}</Button> : null}
    </Card>
  );
}
