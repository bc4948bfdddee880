import type { ReactNode } from 'react';
import { StyleSheet, Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Screen } from '#/components/screen/Screen';
import { StepHead } from '#/components/screen/StepHead';
import { type } from '#/components/theme';
import { I18n } from '#/core/text/I18n';
import type { SchemeRequest } from './schemeRecords';
import { sceneName } from './schemeScenes';
import { type SchemeStep, stepNames, stepsOf } from './schemeSteps';
import { schemeText } from './schemeTexts';

type Props = {
  /** Absent for a ready-made quote, which has only a name. */
  scheme?: SchemeRequest;
  step: SchemeStep;
  /** The kind of place, if there is no `scheme`. */
  place?: string;
  title?: string;
  question: string;
  button?: string;
  isBusy?: boolean;
  onNext: () => void;
  children: ReactNode;
};

/**
 * The frame of each step of making a quote: how far the user is, the question, his answers as `children`, and the
 * button to go on.
 */
export function StepFrame({ scheme, step, place, title, question, button, isBusy, onNext, children }: Props) {
  useHeader({ title: title ?? schemeText('title'), subtitle: sceneName(scheme?.sceneType ?? place) });
  const steps = scheme ? stepsOf(scheme) : [];
  return (
    <Screen
      top={
        steps.length ? (
          <StepHead
            steps={steps.map((otherStep) => I18n.t(`makeSchemes.steps.${stepNames[otherStep]}`))}
            step={steps.indexOf(step)}
          />
        ) : undefined
      }
      foot={
        <Button type="primary" loading={isBusy} onPress={onNext}>
          {button ?? I18n.t('common.next')}
        </Button>
      }
    >
      <Text role="heading" style={styles.question}>
        {question}
      </Text>
      {children}
    </Screen>
  );
}

const styles = StyleSheet.create({ question: type.title });
