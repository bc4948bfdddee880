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

type WordsProps = Pick<StepProps, 'title' | 'description'> & {
  status: Status;
  upright: boolean;
  isLast: boolean;
  small: boolean;
};

const textColorOf = (status: Status) => {
  if (status === 'wait') return Colors.text2;
  return status === 'error' ? Colors.danger5 : Colors.text1;
};

/** The title and the note of a step, below its mark or beside it. */
function StepWords({ title, description, status, upright, isLast, small }: WordsProps) {
  const titleStyle = upright && !small ? type.name : type.label;
  return (
    <View style={upright ? [styles.besideMark, isLast && styles.lastWords] : styles.underMark}>
      {typeof title === 'string' ? <Text style={[titleStyle, { color: textColorOf(status) }]}>{title}</Text> : title}
      {typeof description === 'string' ? <Text style={type.note}>{description}</Text> : description}
    </View>
  );
}

/**
 * Shows the steps of a task side by side, or upright one below the other. Those before `current` are finished, unless a
 * step has a status of its own.
 */
function Bar({ current = 0, direction = 'horizontal', size = 'default', children }: Props) {
  const steps = Children.toArray(children).filter(isValidElement) as ReactElement<StepProps>[];
  const small = size === 'small';
  const upright = direction === 'vertical';
  const usualStatus = (index: number): Status => {
    if (index === current) return 'process';
    return index < current ? 'finish' : 'wait';
  };
  return (
    <View role="list" style={upright ? undefined : styles.row}>
      {steps.map(({ key, props }, index) => {
        const status = props.status ?? usualStatus(index);
        const lineColor = status === 'finish' && { backgroundColor: Colors.primary5 };
        const isLast = index === steps.length - 1;
        const columnStyle = isLast ? styles.lastStep : styles.step;
        return (
          <View
            key={key}
            role="listitem"
            aria-current={isCurrent(status) && 'step'}
            style={upright ? styles.row : columnStyle}
          >
            <View style={upright ? styles.rail : styles.row}>
              <Mark index={index} status={status} icon={props.icon} size={small ? 22 : 28} />
              {isLast ? null : <View style={[upright ? styles.down : styles.across, lineColor]} />}
            </View>
            <StepWords {...props} {...{ status, upright, isLast, small }} />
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
