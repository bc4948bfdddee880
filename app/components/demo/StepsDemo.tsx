/*
 * Draws step indicators in two sizes, as rows and as a column, and once more as a head with plain
 * names. Some samples pass `current` and leave the single steps without a status; the others give
 * each step its own status and pass no `current`. Two lists of step elements are built per render
 * and reused by several samples.
 */
import { Text } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { Iconfont } from '../icon/Iconfont';
import { Steps } from '../kit/Steps';
import { StepHead } from '../screen/StepHead';
import { type } from '../theme';
import { DemoScreen, Sample } from './Sample';
import { words } from './words';

/** Shows how far a task has come, as a row or a column of steps. */
export default function StepsDemo() {
  // The names double as React keys, so they have to differ from each other in either language.
  // Their order counts too, because the sample with an own icon picks them by index.
  const names = [words('Finished', '已完成'), words('In progress', '进行中'), words('Waiting', '待进行')];
  const note = words('What happens in this step', '该步骤的说明');
  // Elements only describe what to draw, so one array can stand under two parents, and each place
  // mounts its own steps.
  const threeSteps = names.map((name) => <Steps.Step key={name} title={name} />);
  // `as const` keeps the literal types; without it, `status` would widen to a plain string. The
  // raw status is also the title, which is why these titles aren't translated.
  const stepsOfAllStatuses = (['finish', 'process', 'error', 'wait'] as const).map((status) => (
    <Steps.Step key={status} title={status} status={status} />
  ));
  return (
    <DemoScreen title={words('Steps', '步骤条')}>
      <Sample title={words('Small', '小号')}>
        <Steps size="small" current={1}>
          {threeSteps}
        </Steps>
      </Sample>
      <Sample title={words('Upright', '竖向')}>
        <Steps size="small" direction="vertical" current={1}>
          {names.map((name) => (
            <Steps.Step
              key={name}
              title={<Text style={type.label}>{name}</Text>}
              description={<Text style={type.note}>{note}</Text>}
            />
          ))}
        </Steps>
      </Sample>
      <Sample title={words('Statuses, small', '各状态，小号')}>
        <Steps size="small">{stepsOfAllStatuses}</Steps>
      </Sample>
      <Sample title={words('Statuses', '各状态')}>
        <Steps>{stepsOfAllStatuses}</Steps>
      </Sample>
      <Sample title={words('Default size', '默认大小')}>
        <Steps current={1}>{threeSteps}</Steps>
      </Sample>
      <Sample title={words('Own icon', '自定义图标')}>
        <Steps>
          <Steps.Step title={names[0]} status="finish" />
          <Steps.Step title={names[1]} status="progress" />
          <Steps.Step title={names[2]} status="wait" icon={<Iconfont name="shezhi" size={26} color={Colors.text3} />} />
        </Steps>
      </Sample>
      <Sample title={words('Under a header', '标题栏下方')}>
        <StepHead steps={names} step={1} />
      </Sample>
    </DemoScreen>
  );
}
