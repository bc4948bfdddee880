import { Steps } from '#/components/kit/Steps';
import { Card } from '#/components/screen/Card';
import { Notice } from '#/components/screen/Notice';
import { I18n } from '#/core/text/I18n';
import type { Stage } from './creationSession';
import { Searching } from './Searching';

const titleKeys: Record<Stage, string> = {
  password: 'createNet2.stagePassword',
  lines: 'createNet2.stageLines',
  join: 'createNet2.stageJoin',
  start: 'createNet2.linesStart',
  check: 'createNet2.netCheck',
};

const noteKeys: { [stage in Stage]?: string } = {
  start: 'createNet2.linesStartText',
  check: 'createNet2.netCheckText',
};

type Props = { stages: Stage[]; stage: Stage; seconds: number; isFromAfar: boolean; fault?: string };

/**
 * Shows the steps of a project's creation and the time that is left. After a failure it shows the fault, and marks the
 * step that failed.
 */
export function CreationRun({ stages, stage, seconds, isFromAfar, fault }: Props) {
  const t = I18n.t;
  return (
    <>
      {fault === undefined ? (
        <Searching
          seconds={seconds}
          title={t('createNet2.configuring')}
          note={t(noteKeys[stage] ?? (isFromAfar ? 'createNet2.keepTunnel' : 'createNet2.configuringText'))}
        />
      ) : (
        <Notice tone="danger" text={fault} />
      )}
      <Card>
        <Steps direction="vertical" size="small" current={stages.indexOf(stage)}>
          {stages.map((otherStage) => (
            <Steps.Step
              key={otherStage}
              title={t(titleKeys[otherStage])}
              status={fault !== undefined && otherStage === stage ? 'error' : undefined}
            />
          ))}
        </Steps>
      </Card>
    </>
  );
}
