/*
 * Keeps the choice in local state until the button is pressed, so leaving the page changes
 * nothing. In a first setup the choice goes forward to `ApGroup` with access points freed from
 * their groups; when editing, it goes back through `refreshCall`, and the caller frees them.
 */
import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { back, navigate, type ScreenProps } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { ungroupForScene } from './groups';
import { RoamProcessBar } from './RoamProcessBar';
import { sceneNames } from './sceneNames';

/**
 * Lets the user choose the kind of place, which decides how its access points can be grouped. The button opens the
 * groups, or with `isEdit` hands the choice back to the page that opened this one.
 */
export default function RoamSelectScene({ route }: ScreenProps<'RoamSelectScene'>) {
  const { network, isEdit, sceneType, sceneArr = sceneNames(), apList = [], refreshCall } = route.params;
  // The network's own kind of place is suggested only if the list has a name for it; otherwise no
  // row would be marked although the button was enabled.
  const suggestedScene = network.networkScene && sceneArr[network.networkScene] ? network.networkScene : undefined;
  const [scene, setScene] = useState(sceneType ?? suggestedScene);
  useHeader({ title: I18n.t('toolkit.roamingTuning'), subtitle: network.networkName });

  const choose = (key: string) => {
    trackEvent(eventRecords.evRecodeToRoamChangeScene);
    setScene(key);
  };
  const continueOrSave = () => {
    if (!scene) return;
    if (!isEdit) {
      // Nothing is saved yet in a first setup, so there are no earlier settings to pass along.
      const before = { list: [] };
      return navigate('ApGroup', { network, sceneType: scene, apList: ungroupForScene(apList, scene), before });
    }
    // An unchanged choice must not reach the caller, which would take all access points out of
    // their groups.
    if (scene !== sceneType) refreshCall?.(scene);
    back(route);
  };
  return (
    <Screen
      top={isEdit ? undefined : <RoamProcessBar currentProcess="selectType" />}
      foot={
        <Button type="primary" disabled={!scene} onPress={continueOrSave}>
          {I18n.t(isEdit ? 'createNet.save' : 'createNet.nextStep')}
        </Button>
      }
    >
      <Rows
        title={I18n.t('createNet2.projType')}
        note={isEdit ? I18n.t('roamOptimize.sceneChangeTip') : I18n.t('roamOptimize.sceneTip')}
      >
        {Object.entries(sceneArr).map(([key, name]) => (
          <Row key={key} title={name} chosen={key === scene} onPress={() => choose(key)} />
        ))}
      </Rows>
    </Screen>
  );
}
