import { useEffect } from 'react';
import { Steps } from '#/components/kit/Steps';
import { Card } from '#/components/screen/Card';
import { RunProgress } from '#/components/screen/RunProgress';
import { Screen } from '#/components/screen/Screen';
import { I18n, withUnit } from '#/core/text/I18n';
import { useCountdown } from '#/core/useCountdown';
import type { Stage } from './createHome';

const stageTexts = { router: 'stageRouter', wifi: 'stageWifi', cloud: 'stageCloud' } as const;

/** Shows the stages of a setup and how much time is left. `seconds`: the longest time that the setup takes. */
export function SetupRun({ stage, stages, seconds }: { stage: Stage; stages: Stage[]; seconds: number }) {
  const t = I18n.t;
  const { secondsLeft, start } = useCountdown(seconds);
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, from the beginning
  useEffect(start, []);
  return (
    <Screen>
      <RunProgress
        needsPhone
        figure={secondsLeft ? withUnit(secondsLeft, t('common.second')) : undefined}
        percent={secondsLeft ? (100 * (seconds - secondsLeft)) / seconds : undefined}
        title={t('common.settingConfig')}
        note={t('createNet.stayNear')}
      />
      <Card>
        <Steps direction="vertical" size="small" current={stages.indexOf(stage)}>
          {stages.map((otherStage) => (
            <Steps.Step key={otherStage} title={t(`createNet.${stageTexts[otherStage]}`)} />
          ))}
        </Steps>
      </Card>
    </Screen>
  );
}
