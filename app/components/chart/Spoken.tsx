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

/** Describes the chart in it to screen readers. Its moments are steps of a slider, which begins at the latest. */
export function Spoken({ speech, onMoment, style, ...view }: Props) {
  const [chosen, setChosen] = useState(LATEST);
  const { text, moments = [] } = speech ?? {};
  const last = moments.length - 1;
  const now = Math.min(chosen, last);
  const go = (by: number) => {
    const next = Math.max(0, Math.min(now + by, last));
    setChosen(next === last ? LATEST : next);
    onMoment?.(next);
  };
  if (last < 0) return <View {...view} role={text ? 'img' : undefined} aria-label={text} style={style} />;
  return (
    <View
      {...view}
      accessible
      role="slider"
      tabIndex={0}
      aria-label={text}
      aria-valuemin={0}
      aria-valuemax={last}
      aria-valuenow={now}
      aria-valuetext={moments[now]}
      accessibilityActions={[{ name: 'increment' }, { name: 'decrement' }]}
      onAccessibilityAction={({ nativeEvent: { actionName } }) => go(actionName === 'increment' ? 1 : -1)}
      {...{
        onKeyDown: (event: { key: string; preventDefault: () => void }) => {
          const by = keySteps[event.key];
          if (!by) return;
          event.preventDefault();
          go(by);
        },
      }}
      style={[focusRing, style]}
    />
  );
}
