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

/** Chooses how the quote is made: from answers, or from a ready-made one. */
export function WaySheet({ scene, onClosed }: { scene?: SchemeScene; onClosed: () => void }) {
  const [isTemplate, setTemplate] = useState(false);
  const closed = () => {
    setTemplate(false);
    onClosed();
  };
  const optionsFor = (chosen: SchemeScene, close: () => void): Option[] => {
    const take = (grade: string) => {
      close();
      navigate('MSNameInput', { scene: chosen.name, grade, begun: Date.now() });
    };
    if (isTemplate) {
      return chosen.grades.map((key) => ({
        key,
        label: words(`grades.${key}`),
        onPress: () => {
          const grade = gradeTypes[key];
          track(eventRecords.evChooseSchemeGrade, grade);
          take(grade);
        },
      }));
    }
    return [
      {
        key: 'fast',
        label: words('fast'),
        note: words('fastNote'),
        icon: 'format-list-checks',
        onPress: () => {
          track(eventRecords.evChooseSchemeType, '快速出方案');
          close();
          void openFirstStep(requestFor(chosen, true));
        },
      },
      {
        key: 'template',
        label: words('template'),
        note: words('templateNote'),
        icon: 'clipboard-list',
        onPress: () => {
          track(eventRecords.evChooseSchemeType, '使用模板出方案');
          if (chosen.grades.length) setTemplate(true);
          else take(chosen.type);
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
  };
  return (
    <ModalSheet isOpen={!!scene} position="bottom" onClosed={closed} label={scene && sceneLabel(scene)}>
      {(close) =>
        scene ? (
          <OptionList
            title={isTemplate ? words('whichGrade') : sceneLabel(scene)}
            options={optionsFor(scene, close)}
            cancel={{ label: I18n.t('common.cancel'), onPress: close }}
          />
        ) : null
      }
    </ModalSheet>
  );
}
