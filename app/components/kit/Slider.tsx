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
import { keySteps, markCount, moved, share, snap, thumbAt } from './sliderMath';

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

/** Chooses a number, or with `range` two, in whole steps. */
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
    renderThumb,
    showTip,
    renderTip = (text) => <Text style={styles.tipText}>{text}</Text>,
    accessibilityLabel,
    style,
  } = props;
  const name = useControlName(accessibilityLabel);
  const isFixed = useContext(LockContext) || !!disabled;
  const scale = { min, max, step };
  const given: Pair = range
    ? [numberOr(props.value?.[0], min), numberOr(props.value?.[1], max)]
    : [min, numberOr(props.value as number | undefined, min)];
  const [low, high] = given;
  const [lastGiven, setLastGiven] = useState<Pair>(given);
  const [pair, setPair] = useState<Pair>(given);
  if (lastGiven[0] !== low || lastGiven[1] !== high) {
    setLastGiven(given);
    setPair(given);
  }
  const [length, setLength] = useState(0);
  const travel = Math.max(length - thumbSize, 0);

  const change = (thumb: 0 | 1, value: number) => {
    const next = range ? moved(pair, thumb, snap(value, scale)) : ([min, snap(value, scale)] as Pair);
    if (next[0] === pair[0] && next[1] === pair[1]) return;
    setPair(next);
    if (props.range) props.onChange?.(next);
    else props.onChange?.(next[1]);
  };

  /** Where the middle of a thumb lies along the track. On an upright slider the greater value is higher. */
  const middle = (value: number) => thumbSize / 2 + travel * (vertical ? 1 - share(value, scale) : share(value, scale));
  const valueAt = (offset: number) => {
    const part = travel ? (offset - thumbSize / 2) / travel : 0;
    return min + (vertical ? 1 - part : part) * (max - min);
  };

  const drag = useRef<{ from: number; thumb?: 0 | 1; grip: number; moving: boolean }>(undefined);
  const along = ({ dx, dy }: PanResponderGestureState) => (vertical ? dy : dx);
  const start = ({ nativeEvent }: GestureResponderEvent) => {
    const from = vertical ? nativeEvent.locationY : nativeEvent.locationX;
    const thumb = range ? thumbAt(from, [middle(pair[0]), middle(pair[1])], thumbSize) : 1;
    const grip = thumb === undefined ? 0 : from - middle(pair[thumb]);
    drag.current = { from, thumb, moving: false, grip: Math.abs(grip) <= thumbSize ? grip : 0 };
  };
  const move = (gesture: PanResponderGestureState) => {
    const current = drag.current;
    const by = along(gesture);
    if (!current) return;
    // A finger that moves across the track scrolls the page. Only Android doesn't take the touch away then.
    const aside = Math.abs(vertical ? gesture.dx : gesture.dy);
    if (!current.moving && aside > Math.max(Math.abs(by), 8)) drag.current = undefined;
    if (!drag.current || (!current.moving && Math.abs(by) < 3)) return;
    current.moving = true;
    current.thumb ??= by > 0 === !vertical ? 1 : 0;
    change(current.thumb, valueAt(current.from + by - current.grip));
  };
  const handlers = useRef({ start, move, end: () => {} });
  handlers.current = {
    start,
    move,
    end: () => {
      const current = drag.current;
      drag.current = undefined;
      if (current && !current.moving && current.thumb !== undefined && !current.grip)
        change(current.thumb, valueAt(current.from));
    },
  };
  const [pan] = useState(() =>
    PanResponder.create({
      onStartShouldSetPanResponder: () => true,
      onPanResponderGrant: (event) => handlers.current.start(event),
      onPanResponderMove: (_, gesture) => handlers.current.move(gesture),
      onPanResponderRelease: () => handlers.current.end(),
      // A page that is being scrolled may take the touch until the thumb has moved.
      onPanResponderTerminationRequest: () => !drag.current?.moving,
    }),
  );

  const thumbs: (0 | 1)[] = range ? [0, 1] : [1];
  const across = Math.max(thumbSize, trackWeight);
  const trackPart = (from: number, to: number, color: string) => {
    const place = vertical ? { top: from, height: to - from } : { left: from, width: to - from };
    const weight = vertical ? { width: trackWeight } : { height: trackWeight };
    return <View style={[styles.track, place, weight, { backgroundColor: color, borderRadius: trackWeight / 2 }]} />;
  };
  const [first, last] = [middle(pair[0]), middle(pair[1])];
  const [begin, end] = [thumbSize / 2, length - thumbSize / 2];

  return (
    <View style={[vertical ? styles.upright : undefined, disabled && unusable, style]}>
      <View
        style={[styles.bar, vertical ? [styles.column, { width: across }] : { height: across }]}
        onLayout={({ nativeEvent: { layout } }) => setLength(vertical ? layout.height : layout.width)}
      >
        {length ? (
          <>
            {trackPart(begin, end, maxTrackColor)}
            {vertical
              ? trackPart(range ? first : last, end, minTrackColor)
              : trackPart(begin, range ? first : last, minTrackColor)}
            {range ? trackPart(Math.min(first, last), Math.max(first, last), midTrackColor) : null}
            {thumbs.map((thumb) => (
              <View
                key={thumb}
                accessible
                role="slider"
                tabIndex={isFixed ? -1 : 0}
                aria-label={name}
                aria-valuemin={thumb ? pair[0] : min}
                aria-valuemax={thumb ? max : pair[1]}
                aria-valuenow={pair[thumb]}
                aria-disabled={isFixed}
                accessibilityActions={[{ name: 'increment' }, { name: 'decrement' }]}
                onAccessibilityAction={({ nativeEvent: { actionName } }) =>
                  change(thumb, pair[thumb] + (actionName === 'increment' ? step : -step))
                }
                {...{
                  onKeyDown: (event: { key: string; preventDefault: () => void }) => {
                    const by = keySteps[event.key];
                    if (!by || isFixed) return;
                    event.preventDefault();
                    change(thumb, pair[thumb] + by * step);
                  },
                }}
                style={[
                  styles.thumb,
                  { width: thumbSize, height: thumbSize, borderRadius: thumbSize / 2 },
                  vertical
                    ? { transform: [{ translateY: middle(pair[thumb]) - thumbSize / 2 }] }
                    : { transform: [{ translateX: middle(pair[thumb]) - thumbSize / 2 }] },
                ]}
              >
                {showTip ? (
                  <View style={[styles.tip, { left: thumbSize / 2 - 150 }]}>
                    <View style={styles.tipContent}>{renderTip(`${pair[thumb]}`)}</View>
                    <View style={styles.tipIcon} />
                  </View>
                ) : null}
                {renderThumb ? renderThumb() : <View style={[styles.knob, { borderRadius: thumbSize / 2 }]} />}
              </View>
            ))}
          </>
        ) : null}
        {isFixed ? null : <View {...pan.panHandlers} style={[styles.touchArea, touchStyle(across, vertical)]} />}
      </View>
      {marks ? <Marks marks={marks} count={markCount(scale)} width={thumbSize} vertical={vertical} /> : null}
    </View>
  );
}

/** The touch area is at least a finger wide. In a browser, moving across the track still scrolls the page. */
const touchStyle = (across: number, vertical?: boolean): ViewStyle => {
  const reach = -Math.max((sizes.touch - across) / 2, 0);
  const area = vertical ? { left: reach, right: reach } : { top: reach, bottom: reach };
  return { ...area, ...{ touchAction: vertical ? 'pan-x' : 'pan-y' } };
};

type MarksProps = { marks: ReactNode[]; count: number; width: number; vertical?: boolean };

const Marks = ({ marks, count, width, vertical }: MarksProps) => (
  <View style={[styles.markContainer, vertical && styles.uprightMarks]}>
    {Array.from({ length: count }, (_, offset) => {
      const mark = marks[offset];
      return isValidElement(mark) ? (
        mark
      ) : (
        // biome-ignore lint/suspicious/noArrayIndexKey: a mark is its place on the track
        <View key={offset} style={[styles.mark, { width }]}>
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
