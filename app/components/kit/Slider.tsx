import { isValidElement, type ReactElement, type ReactNode, useContext, useRef, useState } from 'react';
import {
  type GestureResponderEvent,
  PanResponder,
  type PanResponderGestureState,
  type StyleProp,
  StyleSheet,
  Text,
  View,
  type ViewStyle,
} from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { LockContext, useControlName } from '../screen/fieldContext';
import { fill, focusRing, size as sizes, unusable } from '../theme';
import { keySteps, markCount, moveThumb, type Scale, snap, thumbAt, trackOf } from './sliderMath';
import { whenVisible } from './whenVisible';

type Pair = [number, number];

type Common = {
  min?: number;
  max?: number;
  step?: number;
  /** One entry for each step: a label, or a ready element. */
  marks?: ReactNode[];
  disabled?: boolean;
  vertical?: boolean;
  trackWeight?: number;
  thumbSize?: number;
  /** Before the first thumb. */
  minTrackColor?: string;
  /** Between two thumbs. */
  midTrackColor?: string;
  /** After the last thumb. */
  maxTrackColor?: string;
  renderThumb?: () => ReactElement;
  showTip?: boolean;
  renderTip?: (text: string) => ReactElement;
  accessibilityLabel?: string;
  style?: StyleProp<ViewStyle>;
};

type Props = Common &
  (
    | { range?: false; value?: number; onChange?: (value: number) => void }
    | { range: true; value?: Pair; onChange?: (value: Pair) => void }
  );

/** A value that the device has not reported yet may be NaN. */
const numberOr = (value: number | undefined, otherwise: number) =>
  value === undefined || Number.isNaN(value) ? otherwise : value;

/** Keeps the values that the user chooses, until the parent passes others. */
const useOwnPair = (parentPair: Pair) => {
  const [lastParentPair, setLastParentPair] = useState(parentPair);
  const [pair, setPair] = useState(parentPair);
  if (lastParentPair[0] !== parentPair[0] || lastParentPair[1] !== parentPair[1]) {
    setLastParentPair(parentPair);
    setPair(parentPair);
  }
  return [pair, setPair] as const;
};

/** The first or the second of two thumbs. A slider with one thumb has only the second. */
type ThumbIndex = 0 | 1;

/** A touch that moves a thumb. While the thumbs lie in one place, its direction decides which. */
type Drag = {
  startOffset: number;
  thumb?: ThumbIndex;
  /** How far the touch is from the middle of its thumb. */
  grip: number;
  hasMoved: boolean;
};

type DragProps = {
  pair: Pair;
  range?: boolean;
  vertical?: boolean;
  thumbSize: number;
  track: ReturnType<typeof trackOf>;
  change: (thumb: ThumbIndex, value: number) => void;
};

/**
 * Lets the user drag a slider's thumb, or tap where it should go. Returns the handlers for the touch area. `pair`: the
 * values of both thumbs; without `range` only the second can be moved.
 */
const useDrag = ({ pair, range, vertical, thumbSize, track, change }: DragProps) => {
  const drag = useRef<Drag>(undefined);
  const start = ({ nativeEvent }: GestureResponderEvent) => {
    const startOffset = vertical ? nativeEvent.locationY : nativeEvent.locationX;
    const thumbOffsets = [track.offsetOf(pair[0]), track.offsetOf(pair[1])] as const;
    const thumb = range ? thumbAt(startOffset, thumbOffsets, thumbSize) : 1;
    // How far from the thumb's middle the finger is. The thumb keeps that distance while it is dragged. If the finger is
    // farther away, the thumb jumps to it.
    const grip = thumb === undefined ? 0 : startOffset - thumbOffsets[thumb];
    drag.current = { startOffset, thumb, hasMoved: false, grip: Math.abs(grip) <= thumbSize ? grip : 0 };
  };
  const move = ({ dx, dy }: PanResponderGestureState) => {
    const current = drag.current;
    if (!current) return;
    const [along, across] = vertical ? [dy, dx] : [dx, dy];
    if (!current.hasMoved) {
      // A finger that moves across the track scrolls the page. Only Android doesn't take the touch away then.
      const isScrolling = Math.abs(across) > Math.max(Math.abs(along), 8);
      if (isScrolling) drag.current = undefined;
      if (isScrolling || Math.abs(along) < 3) return;
    }
    current.hasMoved = true;
    // Of two thumbs in one place, the direction decides which one moves.
    current.thumb ??= along > 0 === !vertical ? 1 : 0;
    change(current.thumb, track.valueAt(current.startOffset + along - current.grip));
  };
  const end = () => {
    const current = drag.current;
    drag.current = undefined;
    // A press on the thumb itself doesn't move it.
    const isTap = !!current && !current.hasMoved && !current.grip;
    if (isTap && current.thumb !== undefined) change(current.thumb, track.valueAt(current.startOffset));
  };
  const latest = useRef({ start, move, end });
  latest.current = { start, move, end };
  const [pan] = useState(() =>
    PanResponder.create({
      onStartShouldSetPanResponder: () => true,
      onPanResponderGrant: (event) => latest.current.start(event),
      onPanResponderMove: (_, gesture) => latest.current.move(gesture),
      onPanResponderRelease: () => latest.current.end(),
      // A page that is being scrolled may take the touch until the thumb has moved.
      onPanResponderTerminationRequest: () => !drag.current?.hasMoved,
    }),
  );
  return pan.panHandlers;
};

/** A slider on which the user chooses a number, or with `range` the two ends of a range, in steps of `step`. */
export function Slider(props: Props) {
  const {
    min = 0,
    max = 100,
    step = 1,
    marks,
    disabled,
    range,
    vertical,
    trackWeight = 4,
    thumbSize = 24,
    midTrackColor = Colors.primary5,
    maxTrackColor = Colors.text4,
    minTrackColor = range ? maxTrackColor : Colors.primary5,
    renderThumb = () => <View style={[styles.knob, { borderRadius: thumbSize / 2 }]} />,
    showTip,
    renderTip = (text) => <Text style={styles.tipText}>{text}</Text>,
    accessibilityLabel,
    style,
  } = props;
  const name = useControlName(accessibilityLabel);
  const isFixed = useContext(LockContext) || !!disabled;
  const scale: Scale = { min, max, step };
  const [pair, setPair] = useOwnPair(
    range
      ? [numberOr(props.value?.[0], min), numberOr(props.value?.[1], max)]
      : [min, numberOr(props.value as number | undefined, min)],
  );
  const change = (thumb: ThumbIndex, value: number) => {
    const nextPair: Pair = range ? moveThumb(pair, thumb, snap(value, scale)) : [min, snap(value, scale)];
    if (nextPair[0] === pair[0] && nextPair[1] === pair[1]) return;
    setPair(nextPair);
    if (props.range) props.onChange?.(nextPair);
    else props.onChange?.(nextPair[1]);
  };

  const [length, setLength] = useState(0);
  const track = trackOf(length, thumbSize, scale, vertical);
  const panHandlers = useDrag({ pair, range, vertical, thumbSize, track, change });

  const thickness = Math.max(thumbSize, trackWeight);
  const trackPart = (from: number, to: number, color: string) => {
    const lengthwise = vertical ? { top: from, height: to - from } : { left: from, width: to - from };
    const across = vertical ? { width: trackWeight } : { height: trackWeight };
    return (
      <View style={[styles.track, lengthwise, across, { backgroundColor: color, borderRadius: trackWeight / 2 }]} />
    );
  };
  const [trackStart, trackEnd] = [thumbSize / 2, length - thumbSize / 2];
  const [firstOffset, lastOffset] = [track.offsetOf(pair[0]), track.offsetOf(pair[1])];
  const minPartEnd = range ? firstOffset : lastOffset;
  const thumbs: ThumbIndex[] = range ? [0, 1] : [1];

  return (
    <View style={[vertical ? styles.upright : undefined, disabled && unusable, style]}>
      <View
        style={[styles.bar, vertical ? [styles.column, { width: thickness }] : { height: thickness }]}
        onLayout={whenVisible(({ width, height }) => setLength(vertical ? height : width))}
      >
        {length ? (
          <>
            {trackPart(trackStart, trackEnd, maxTrackColor)}
            {vertical
              ? trackPart(minPartEnd, trackEnd, minTrackColor)
              : trackPart(trackStart, minPartEnd, minTrackColor)}
            {range
              ? trackPart(Math.min(firstOffset, lastOffset), Math.max(firstOffset, lastOffset), midTrackColor)
              : null}
            {thumbs.map((thumb) => (
              <Thumb
                key={thumb}
                name={name}
                value={pair[thumb]}
                min={thumb ? pair[0] : min}
                max={thumb ? max : pair[1]}
                step={step}
                size={thumbSize}
                offset={track.offsetOf(pair[thumb]) - thumbSize / 2}
                vertical={vertical}
                isFixed={isFixed}
                tip={showTip ? renderTip(`${pair[thumb]}`) : undefined}
                onChange={(value) => change(thumb, value)}
              >
                {renderThumb()}
              </Thumb>
            ))}
          </>
        ) : null}
        {isFixed ? null : <View {...panHandlers} style={[styles.touchArea, touchStyle(thickness, vertical)]} />}
      </View>
      {marks ? <Marks marks={marks} count={markCount(scale)} width={thumbSize} vertical={vertical} /> : null}
    </View>
  );
}

type ThumbProps = {
  name?: string;
  value: number;
  min: number;
  max: number;
  step: number;
  size: number;
  offset: number;
  vertical?: boolean;
  isFixed: boolean;
  /** A bubble above the thumb. */
  tip?: ReactElement;
  onChange: (value: number) => void;
  children: ReactNode;
};

/** Draws a slider's thumb, which keys and screen readers can move. Fingers drag it through the slider's touch area. */
function Thumb({ name, value, min, max, step, size, offset, vertical, isFixed, tip, onChange, children }: ThumbProps) {
  const onKeyDown = (event: { key: string; preventDefault: () => void }) => {
    const steps = keySteps[event.key];
    if (!steps || isFixed) return;
    event.preventDefault();
    onChange(value + steps * step);
  };
  return (
    <View
      accessible
      role="slider"
      tabIndex={isFixed ? -1 : 0}
      aria-label={name}
      aria-valuemin={min}
      aria-valuemax={max}
      aria-valuenow={value}
      aria-disabled={isFixed}
      accessibilityActions={[{ name: 'increment' }, { name: 'decrement' }]}
      onAccessibilityAction={({ nativeEvent: { actionName } }) =>
        onChange(value + (actionName === 'increment' ? step : -step))
      }
      {...{ onKeyDown }}
      style={[
        styles.thumb,
        { width: size, height: size, borderRadius: size / 2 },
        { transform: [vertical ? { translateY: offset } : { translateX: offset }] },
      ]}
    >
      {tip ? (
        <View style={[styles.tip, { left: size / 2 - 150 }]}>
          <View style={styles.tipContent}>{tip}</View>
          <View style={styles.tipIcon} />
        </View>
      ) : null}
      {children}
    </View>
  );
}

/** The touch area is at least a finger wide. In a browser, moving across the track still scrolls the page. */
const touchStyle = (thickness: number, vertical?: boolean): ViewStyle => {
  const reach = -Math.max((sizes.touch - thickness) / 2, 0);
  const area = vertical ? { left: reach, right: reach } : { top: reach, bottom: reach };
  return { ...area, ...{ touchAction: vertical ? 'pan-x' : 'pan-y' } };
};

type MarksProps = { marks: ReactNode[]; count: number; width: number; vertical?: boolean };

/** Draws the marks beside a slider's track, one for each step. */
const Marks = ({ marks, count, width, vertical }: MarksProps) => (
  <View style={[styles.markContainer, vertical && styles.uprightMarks]}>
    {Array.from({ length: count }, (_, index) => {
      const mark = marks[index];
      return isValidElement(mark) ? (
        mark
      ) : (
        // biome-ignore lint/suspicious/noArrayIndexKey: a mark is its place on the track
        <View key={index} style={[styles.mark, { width }]}>
          <Text style={styles.markItemText}>{mark}</Text>
          <View style={styles.markItemLine} />
        </View>
      );
    })}
  </View>
);

const styles = StyleSheet.create({
  upright: { flexDirection: 'row', height: 200 },
  bar: { justifyContent: 'center', userSelect: 'none' },
  column: { height: '100%', justifyContent: 'flex-start', alignItems: 'center' },
  track: { position: 'absolute' },
  thumb: { ...focusRing, position: 'absolute', top: 0, left: 0, alignItems: 'center', justifyContent: 'center' },
  knob: {
    ...fill,
    backgroundColor: Colors.bg3,
    borderWidth: 2,
    borderColor: Colors.primary5,
    boxShadow: '0 1px 4px rgba(15, 23, 40, 0.25)',
  },
  touchArea: fill,
  markContainer: { flexDirection: 'row', justifyContent: 'space-between', alignItems: 'center' },
  uprightMarks: { flexDirection: 'column-reverse', height: '100%', marginLeft: 8 },
  mark: { alignItems: 'center' },
  markItemLine: { width: 1, height: 10, marginVertical: 4, backgroundColor: Colors.text3 },
  markItemText: { fontWeight: '400', fontSize: 14, lineHeight: 20, color: Colors.text1 },
  tip: {
    position: 'absolute',
    top: -30,
    width: 300,
    height: 30,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'none',
  },
  tipContent: { paddingHorizontal: 8, paddingVertical: 4, borderRadius: 4, backgroundColor: Colors.text1 },
  tipText: { fontWeight: '400', fontSize: 12, color: Colors.bg3, textAlign: 'center' },
  tipIcon: { borderWidth: 4, borderColor: 'transparent', borderTopColor: Colors.text1 },
});
