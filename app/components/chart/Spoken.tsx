import { type Ref, useState } from 'react';
import { View, type ViewProps } from 'react-native';
import { keySteps } from '../kit/sliderMath';
import { focusRing } from '../theme';
import type { Speech } from './figures';

/** Follows the latest moment when new ones are added. */
const LATEST = Number.MAX_SAFE_INTEGER;

type Props = ViewProps & {
  ref?: Ref<View>;
  speech?: Speech;
  /** Called when the keyboard or a screen reader chooses a moment. */
  onMoment?: (index: number) => void;
};

/**
 * Describes the chart inside it to screen readers. If the chart has moments, such as hours, the user steps through them
 * as on a slider that begins at the latest.
 */
export function Spoken({ speech, onMoment, style, ...view }: Props) {
  const [chosenIndex, setChosenIndex] = useState(LATEST);
  const { text, moments = [] } = speech ?? {};
  const lastIndex = moments.length - 1;
  const index = Math.min(chosenIndex, lastIndex);
  const moveBy = (steps: number) => {
    const newIndex = Math.max(0, Math.min(index + steps, lastIndex));
    setChosenIndex(newIndex === lastIndex ? LATEST : newIndex);
    onMoment?.(newIndex);
  };
  const onKeyDown = (event: { key: string; preventDefault: () => void }) => {
    const steps = keySteps[event.key];
    if (!steps) return;
    event.preventDefault();
    moveBy(steps);
  };
  if (lastIndex < 0) return <View {...view} role={text ? 'img' : undefined} aria-label={text} style={style} />;
  return (
    <View
      {...view}
      accessible
      role="slider"
      tabIndex={0}
      aria-label={text}
      aria-valuemin={0}
      aria-valuemax={lastIndex}
      aria-valuenow={index}
      aria-valuetext={moments[index]}
      accessibilityActions={[{ name: 'increment' }, { name: 'decrement' }]}
      onAccessibilityAction={({ nativeEvent: { actionName } }) => moveBy(actionName === 'increment' ? 1 : -1)}
      {...{ onKeyDown }}
      style={[focusRing, style]}
    />
  );
}
