import { Children, isValidElement, type ReactElement, type ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { Iconfont } from '../icon/Iconfont';
import { space, type } from '../theme';

type Status = 'finish' | 'process' | 'progress' | 'wait' | 'error';

type StepProps = {
  title?: ReactNode;
  description?: ReactNode;
  /** By default it follows from `current`. */
  status?: Status;
  icon?: ReactNode;
};

type Props = {
  current?: number;
  direction?: 'horizontal' | 'vertical';
  size?: 'small' | 'default';
  children: ReactNode;
};

/** Carries one step's words; `Steps` draws it. */
const Step = (_props: StepProps) => null;

const colors: Record<Status, string> = {
  finish: Colors.primary5,
  process: Colors.primary5,
  progress: Colors.primary5,
  wait: Colors.text2,
  error: Colors.danger5,
};

const isCurrent = (status: Status) => status === 'process' || status === 'progress';

type MarkProps = { index: number; status: Status; icon: ReactNode; size: number };

/** The circle of a step, with its number or a sign. */
const Mark = ({ index, status, icon, size }: MarkProps) => {
  if (icon)
    return <View style={{ width: size, height: size, alignItems: 'center', justifyContent: 'center' }}>{icon}</View>;
  const isFilled = isCurrent(status);
  const color = colors[status];
  const box = {
    width: size,
    height: size,
    borderRadius: size / 2,
    borderColor: color,
    backgroundColor: isFilled ? color : Colors.bg3,
  };
  return (
    <View style={[styles.mark, box]}>
      {status === 'finish' || status === 'error' ? (
        <Iconfont name={status === 'finish' ? 'dagou' : 'guanbi'} size={size * 0.65} color={color} />
      ) : (
        <Text style={[styles.number, { color: isFilled ? Colors.bg3 : color }]}>{index + 1}</Text>
      )}
    </View>
  );
};

/** How far a task of several steps has come. */
function Bar({ current = 0, direction = 'horizontal', size = 'default', children }: Props) {
  const steps = Children.toArray(children).filter(isValidElement) as ReactElement<StepProps>[];
  const box = size === 'small' ? 22 : 28;
  const upright = direction === 'vertical';
  const statusOf = (index: number): Status =>
    steps[index]?.props.status ?? (index < current ? 'finish' : index === current ? 'process' : 'wait');
  return (
    <View role="list" style={upright ? undefined : styles.row}>
      {steps.map(({ key, props }, index) => {
        const status = statusOf(index);
        const lit = status === 'finish' && { backgroundColor: Colors.primary5 };
        const isLast = index === steps.length - 1;
        const color = status === 'wait' ? Colors.text2 : status === 'error' ? Colors.danger5 : Colors.text1;
        const words = (
          <View style={upright ? [styles.besideMark, isLast && styles.lastWords] : styles.underMark}>
            {typeof props.title === 'string' ? (
              <Text style={[upright && size !== 'small' ? type.name : type.label, { color }]}>{props.title}</Text>
            ) : (
              props.title
            )}
            {typeof props.description === 'string' ? (
              <Text style={type.note}>{props.description}</Text>
            ) : (
              props.description
            )}
          </View>
        );
        return (
          <View
            key={key}
            role="listitem"
            aria-current={isCurrent(status) && 'step'}
            style={upright ? styles.row : isLast ? styles.lastStep : styles.step}
          >
            <View style={upright ? styles.rail : styles.row}>
              <Mark index={index} status={status} icon={props.icon} size={box} />
              {isLast ? null : <View style={[upright ? styles.down : styles.across, lit]} />}
            </View>
            {words}
          </View>
        );
      })}
    </View>
  );
}

export const Steps = Object.assign(Bar, { Step });

const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  step: { flex: 1 },
  lastStep: { flexShrink: 1 },
  mark: { alignItems: 'center', justifyContent: 'center', borderWidth: 1.5 },
  number: { fontSize: 12, lineHeight: 16, fontWeight: '700' },
  across: {
    flex: 1,
    height: 2,
    marginHorizontal: space.s,
    alignSelf: 'center',
    borderRadius: 1,
    backgroundColor: Colors.line2,
  },
  underMark: { marginTop: space.s, paddingRight: space.s, gap: 2 },
  rail: { alignItems: 'center' },
  down: { flex: 1, width: 2, minHeight: 16, marginVertical: space.xs, borderRadius: 1, backgroundColor: Colors.line2 },
  besideMark: { flex: 1, marginLeft: space.m, paddingBottom: space.l, gap: 2 },
  lastWords: { paddingBottom: 0 },
});
