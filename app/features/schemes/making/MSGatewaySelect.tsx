import { useState } from 'react';
import { Stepper } from '#/components/kit/Stepper';
import { tell } from '#/components/overlay/tell';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import type { ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { BandwidthField } from './BandwidthField';
import { offerCall } from './hotline';
import { StepFrame } from './StepFrame';
import { beyondGateways } from './schemeLimits';
import { gatewayFlags, gatewayForm, gatewayNeeds } from './schemeNeeds';
import type { GatewayFlag } from './schemeRecords';
import { openNextStep, useAnswers } from './schemeSteps';
import { schemeText } from './schemeTexts';

const flags = Object.keys(gatewayFlags) as GatewayFlag[];
const words = (key: string, params?: object) => I18n.t(`makeSchemes.${key}`, params);

/**
 * A step of making a quote: asks how fast the Internet connection is, how many people use it, and what the gateway has
 * to do. If that is more than the application can plan, offers a call to the hotline.
 */
export default function MSGatewaySelect({ route }: ScreenProps<'MSGatewaySelect'>) {
  const { scheme } = route.params;
  const [form, changeForm] = useAnswers(scheme, 'gateway', 'MSGatewaySelect', gatewayForm);
  const [showsFunctions, setShowsFunctions] = useState(false);
  const onNext = () => {
    if (!form.staNumber) return tell('common.notice', schemeText('peopleMissing'));
    const refusal = beyondGateways(scheme.sceneType, form);
    if (refusal) return offerCall(refusal);
    // The product line from which the cloud chooses devices stays.
    const { smb_classify } = scheme.sceneReq.gateways;
    scheme.sceneReq.gateways = { ...(smb_classify && { smb_classify }), ...gatewayNeeds(form) };
    openNextStep(scheme, 'MSGatewaySelect');
  };
  return (
    <StepFrame scheme={scheme} step="MSGatewaySelect" question={words('whichLine')} onNext={onNext}>
      <Card>
        <BandwidthField value={form.bandwidth} onChange={(bandwidth) => changeForm({ ...form, bandwidth })} />
        <Field label={words('people')}>
          <Stepper
            minTyped={0}
            value={form.staNumber || ''}
            max={9999}
            onChange={(staNumber) => changeForm({ ...form, staNumber: Number(staNumber) })}
          />
        </Field>
      </Card>
      <Rows>
        <Row
          title={words('functions')}
          value={words('functionCount', { count: flags.filter((flag) => form[flag]).length, all: flags.length })}
          onPress={() => setShowsFunctions(!showsFunctions)}
          unfolded={showsFunctions}
        />
        {showsFunctions
          ? flags.map((flag) => (
              <Row
                key={flag}
                title={words(flag)}
                several
                chosen={form[flag]}
                onPress={() => changeForm({ ...form, [flag]: !form[flag] })}
              />
            ))
          : null}
      </Rows>
    </StepFrame>
  );
}
