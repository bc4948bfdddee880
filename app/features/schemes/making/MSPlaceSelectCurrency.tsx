import { useState } from 'react';
import { typedNumber } from '#/components/kit/stepperMath';
import { tell } from '#/components/overlay/tell';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { CountStepper } from '../CountStepper';
import { MAX_COUNT } from '../maxCount';
import { BandwidthField } from './BandwidthField';
import { offerCall } from './hotline';
import { StepFrame } from './StepFrame';
import { schemeEdition } from './schemeEdition';
import { MAX_LINE_MBPS } from './schemeLimits';
import { generalForm, generalNeeds } from './schemeNeeds';
import { openNextStep, useAnswers } from './schemeSteps';
import { schemeText } from './schemeTexts';

const MAX_AREA_M2 = 3000;

/** Says that no quote can be made for so large a place. */
const refuseAsTooLarge = (message: string) =>
  schemeEdition().offersCall ? offerCall(message) : tell('common.notice', message);

type NumberProps = { label: string; unit?: string; value: number; onChange: (value: number) => void };

/** A labelled field for a whole number. An emptied one counts as 0, and a text that is no number isn't taken. */
function NumberField({ label, unit, value, onChange }: NumberProps) {
  const [draft, setDraft] = useState<string>();
  const takeText = (text: string) => {
    const typed = typedNumber(text);
    if (typed === undefined) return;
    setDraft(text);
    onChange(Math.max(Number(typed) || 0, 0));
  };
  return (
    <Field label={label}>
      <Input
        value={draft ?? (value ? `${value}` : '')}
        onChangeText={takeText}
        onBlur={() => setDraft(undefined)}
        keyboardType="number-pad"
        maxLength={6}
        selectTextOnFocus
        unit={unit}
      />
    </Field>
  );
}

/**
 * A step of making a quote without naming the rooms: asks for the area, people, sockets and Internet speed of the whole
 * place, and refuses a place that is too large.
 */
export default function MSPlaceSelectCurrency({ route }: ScreenProps<'MSPlaceSelectCurrency'>) {
  const { scheme } = route.params;
  const [form, changeForm] = useAnswers(scheme, 'general', 'MSPlaceSelectCurrency', generalForm);
  const { area, staNumber, portNumber, bandwidth } = form;
  const onNext = () => {
    if (!area) return tell('common.notice', schemeText('areaMissing'));
    if (area > MAX_AREA_M2) return refuseAsTooLarge(schemeText('areaExceeds'));
    if (!staNumber) return tell('common.notice', schemeText('peopleMissing'));
    if (staNumber > scheme.staNmberMax) return refuseAsTooLarge(schemeText('peopleExceed'));
    if (portNumber > MAX_COUNT) {
      return tell('makeSchemes.sockets', I18n.t('validate.numTooLarge', { most: MAX_COUNT }));
    }
    if (bandwidth > MAX_LINE_MBPS) return refuseAsTooLarge(schemeText('lineExceeds'));
    const { aps } = scheme.sceneReq;
    // The whole place is planned as one room, with the name of the first kind of room.
    const { rooms, ...needs } = generalNeeds(form, aps.roomsNameList[0]?.name ?? '');
    scheme.sceneReq = { ...needs, aps: { ...aps, rooms } };
    openNextStep(scheme, 'MSPlaceSelectCurrency');
  };
  return (
    <StepFrame
      scheme={scheme}
      step="MSPlaceSelectCurrency"
      title={schemeText('wholePlace')}
      question={I18n.t('makeSchemes.howLarge')}
      onNext={onNext}
    >
      <Card>
        <NumberField
          label={I18n.t('makeSchemes.area')}
          unit="m²"
          value={area}
          onChange={(next) => changeForm({ ...form, area: next })}
        />
        <NumberField
          label={I18n.t('makeSchemes.people')}
          value={staNumber}
          onChange={(next) => changeForm({ ...form, staNumber: next })}
        />
        <Field label={I18n.t('makeSchemes.sockets')}>
          <CountStepper
            value={portNumber}
            min={0}
            onChange={(next) => changeForm({ ...form, portNumber: Number(next) })}
          />
        </Field>
        <BandwidthField value={bandwidth} onChange={(next) => changeForm({ ...form, bandwidth: next })} />
      </Card>
    </StepFrame>
  );
}
