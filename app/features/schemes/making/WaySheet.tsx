import { useState } from 'react';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { type Option, OptionList } from '#/components/overlay/OptionList';
import { tell } from '#/components/overlay/tell';
import { navigate } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { I18n } from '#/core/text/I18n';
import { requestFor } from './schemeNeeds';
import { gradeTypes, type SchemeScene, sceneLabel } from './schemeScenes';
import { openFirstStep } from './schemeSteps';
import { schemeText } from './schemeTexts';
import { track } from './track';

const words = (key: string) => I18n.t(`makeSchemes.${key}`);

/**
 * A sheet on which the user chooses how a quote is made: from his answers to some questions, or from a ready-made
 * quote, whose grade he then chooses. A third way only says that it is being developed.
 */
export function WaySheet({ scene, onClosed }: { scene?: SchemeScene; onClosed: () => void }) {
  const [isChoosingGrade, setChoosingGrade] = useState(false);
  const onSheetClosed = () => {
    setChoosingGrade(false);
    onClosed();
  };
  const openReadyMade = (place: SchemeScene, grade: string, close: () => void) => {
    close();
    navigate('MSNameInput', { scene: place.name, grade, begun: Date.now() });
  };
  const gradesOf = (place: SchemeScene, close: () => void): Option[] =>
    place.grades.map((key) => ({
      key,
      label: words(`grades.${key}`),
      onPress: () => {
        track(eventRecords.evChooseSchemeGrade, gradeTypes[key]);
        openReadyMade(place, gradeTypes[key], close);
      },
    }));
  /** Returns the ways to make a quote for a kind of place, for the user to choose from. */
  const waysFor = (place: SchemeScene, close: () => void): Option[] => [
    {
      key: 'fast',
      label: words('fast'),
      note: words('fastNote'),
      icon: 'format-list-checks',
      onPress: () => {
        track(eventRecords.evChooseSchemeType, '快速出方案');
        close();
        void openFirstStep(requestFor(place, true));
      },
    },
    {
      key: 'template',
      label: words('template'),
      note: words('templateNote'),
      icon: 'clipboard-list',
      onPress: () => {
        track(eventRecords.evChooseSchemeType, '使用模板出方案');
        // A place without grades has a single ready-made quote, which the cloud knows by the kind of place.
        if (place.grades.length) setChoosingGrade(true);
        else openReadyMade(place, place.type, close);
      },
    },
    {
      key: 'detailed',
      label: words('detailed'),
      note: words('detailedNote'),
      icon: 'file-document',
      onPress: () => {
        track(eventRecords.evChooseSchemeType, '出详细方案');
        tell('common.notice', schemeText('developing'));
      },
    },
  ];
  return (
    <ModalSheet isOpen={!!scene} position="bottom" onClosed={onSheetClosed} label={scene && sceneLabel(scene)}>
      {(close) =>
        scene ? (
          <OptionList
            title={isChoosingGrade ? words('whichGrade') : sceneLabel(scene)}
            options={isChoosingGrade ? gradesOf(scene, close) : waysFor(scene, close)}
            cancel={{ label: I18n.t('common.cancel'), onPress: close }}
          />
        ) : null
      }
    </ModalSheet>
  );
}
