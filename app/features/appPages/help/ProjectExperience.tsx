/*
 * Leads through the entries of `creationPictures` with one number as its state, the current step.
 * That step selects the heading, the picture and the text, and marks the place in the row of steps
 * at the top. Both buttons change the step, except at the ends, where they leave the page.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { getImage } from '#/components/picture/getImage';
import { Picture } from '#/components/picture/Picture';
import { Card } from '#/components/screen/Card';
import { Screen } from '#/components/screen/Screen';
import { StepHead } from '#/components/screen/StepHead';
import { type } from '#/components/theme';
import { back, navigate } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { creationPictures } from './creationPictures';

/** Shows in pictures, step by step, how a project is created. The last step leads to a demo of the cloud. */
export default function ProjectExperience() {
  useHeader({ title: I18n.t('knowledge.createNetDemoTitle') });
  const [step, setStep] = useState(0);
  // The fallback satisfies the type of an indexed read, as the buttons keep the step within the
  // list.
  const [name, picture] = creationPictures[step] ?? creationPictures[0];
  // With four pictures this is step 3, where the button opens the demo instead of counting on to
  // 4.
  const isLast = step === creationPictures.length - 1;
  // Runs for the first step and after every change, so a step that the user goes back to is
  // counted again.
  useEffect(() => trackEvent(eventRecords.experienceProcess, { step: name }), [name]);
  // On step 0 the back button closes the page; on later ones it returns to the step before.
  return (
    <Screen
      top={<StepHead steps={creationPictures.map(([stepName]) => I18n.t(`knowledge.demo.${stepName}`))} step={step} />}
      foot={[
        <Button key="back" onPress={() => (step ? setStep(step - 1) : back())}>
          {I18n.t('common.back')}
        </Button>,
        <Button key="next" type="primary" onPress={() => (isLast ? navigate('OvraDemo') : setStep(step + 1))}>
          {I18n.t(isLast ? 'knowledge.demo.tryCloud' : 'knowledge.demo.next')}
        </Button>,
      ]}
    >
      <Card title={I18n.t(`knowledge.demo.${name}Title`)}>
        <Picture source={getImage(I18n.t(`imgPath.${picture}`))} style={styles.picture} />
        <Text style={type.text}>{I18n.t(`knowledge.demo.${name}Text`)}</Text>
      </Card>
    </Screen>
  );
}

const styles = StyleSheet.create({ picture: { width: '100%', height: 180 } });
