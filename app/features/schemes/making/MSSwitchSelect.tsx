import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Segments } from '#/components/screen/Segments';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { StepFrame } from './StepFrame';
import { schemeEdition } from './schemeEdition';
import { switchForm, switchNeeds } from './schemeNeeds';
import { openNextStep, useAnswers } from './schemeSteps';
import { schemeText } from './schemeTexts';

const rateLabel = (rate: number) => (rate < 1000 ? `${rate}M` : `${rate / 1000}G`);

/**
 * A step of making a quote: asks how fast the switches must be, and whether they can be managed and pass data between
 * networks.
 */
export default function MSSwitchSelect({ route }: ScreenProps<'MSSwitchSelect'>) {
  const { scheme } = route.params;
  const [form, changeForm] = useAnswers(scheme, 'switchs', 'MSSwitchSelect', switchForm);
  const { isLayerSelect: asksForLayer3 } = form;
  const yesOrNo = [
    { value: true, label: I18n.t('Common.Yes') },
    { value: false, label: I18n.t('Common.No') },
  ];
  const onNext = () => {
    scheme.sceneReq.switchs = switchNeeds(form, scheme.sceneReq.gateways.smb_classify);
    openNextStep(scheme, 'MSSwitchSelect');
  };
  return (
    <StepFrame scheme={scheme} step="MSSwitchSelect" question={schemeText('whichSwitches')} onNext={onNext}>
      <Card>
        <Field label={schemeText('portRate')}>
          <Segments
            options={schemeEdition().portRates.map((value) => ({ value, label: rateLabel(value) }))}
            value={form.bandWidth}
            onChange={(bandWidth) => changeForm({ ...form, bandWidth })}
          />
        </Field>
        {asksForLayer3 ? (
          <Field label={schemeText('layer3')}>
            <Segments
              options={yesOrNo}
              value={form.is3Layer}
              onChange={(is3Layer) => changeForm({ ...form, is3Layer })}
            />
          </Field>
        ) : null}
        <Field label={schemeText('managed')}>
          <Segments
            options={yesOrNo}
            value={form.isManage}
            onChange={(isManage) => changeForm({ ...form, isManage })}
          />
        </Field>
      </Card>
    </StepFrame>
  );
}
