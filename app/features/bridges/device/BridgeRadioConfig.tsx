import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { ReadingScreen } from '#/components/screen/ReadingScreen';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { useFormBaseline } from '#/core/changes/useFormBaseline';
import type { ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { getPykDeviceHostName } from '../access/bridgeNames';
import { useBridge } from '../access/useBridge';
import { LinkForm } from './LinkForm';
import { type RadioChoice, readRadioChoice, saveRadioChoice } from './radioChoices';

/**
 * Reads one radio setting of a wireless bridge, as `configKey` says: the channel, the transmit power or the distance of
 * its link. The user can choose another value.
 */
export default function BridgeRadioConfig({ route }: ScreenProps<'BridgeRadioConfig'>) {
  const { params } = route;
  const { network, fromNimbo, curDev, title, configKey } = params;
  useHeader({ title, subtitle: getPykDeviceHostName(curDev) });
  const runAtBridge = useBridge(params);
  const query = useRead(['radio of a bridge', route.key], () => readRadioChoice(runAtBridge, curDev, configKey));

  const save = (field: RadioChoice['field'], value: string) => {
    trackEvent(eventRecords.evBridgeConfigRadio, { serialNumber: curDev.sn }, { curDev, network, fromNimbo });
    return saveRadioChoice(runAtBridge, curDev.sn, field, value);
  };
  return (
    <ReadingScreen query={query} failure={I18n.t('netBridgeMng.failedGetDeviceConfiguration')}>
      {(choice) => <Choices route={route} choice={choice} save={save} />}
    </ReadingScreen>
  );
}

const notes = { channel: 'netBridgeMng.bothEndsFollow', distance: 'netBridgeMng.distanceTip', txpower: '' };

type Props = {
  route: ScreenProps<'BridgeRadioConfig'>['route'];
  choice: RadioChoice;
  save: (field: RadioChoice['field'], value: string) => Promise<void>;
};

/**
 * Lists the possible values of a radio setting. The one that the user chooses is written after a warning, because the
 * link breaks for a while.
 */
function Choices({ route, choice: { field, choices, currentValue }, save }: Props) {
  const t = I18n.t;
  const [pickedValue, setPickedValue] = useState<string>();
  const chosenValue = pickedValue ?? currentValue;
  const { base, noteTry } = useFormBaseline(chosenValue, currentValue);
  return (
    <LinkForm
      route={route}
      title={route.params.title}
      canSave={chosenValue !== base}
      risk={t('netBridgeMng.linkDisconnection')}
      save={() => {
        noteTry();
        return save(field, `${chosenValue}`);
      }}
      doneText={t('common.saveConfigOk')}
    >
      <Rows note={notes[field] && t(notes[field])}>
        {choices.map(({ value, text }) => (
          <Row key={value} title={text} chosen={value === chosenValue} onPress={() => setPickedValue(value)} />
        ))}
      </Rows>
    </LinkForm>
  );
}
