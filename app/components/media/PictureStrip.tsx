import { useLayoutEffect, useRef, useState } from 'react';
import { ActivityIndicator, Animated, Image, StyleSheet, Text, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import { Iconfont } from '../icon/Iconfont';
import { nativeDriver } from '../overlay/motion';
import { fill, space, type } from '../theme';
import { useKeys } from './useKeys';
import { touchSurface, useTouch } from './useTouch';
import { useWheel } from './useWheel';
import { keepIn, type Zoom, zoomAt } from './zoom';

type Size = { width: number; height: number };

type Props = { pictures: string[]; frame: Size; index: number; onIndex: (index: number) => void };

const MAX_SCALE = 5;

/** Returns the size at which a picture fits the frame, or the frame's size while the picture's is unknown. */
const fitInto = (frame: Size, size?: Size) => {
  if (!size?.width || !size.height) return frame;
  const scale = Math.min(frame.width / size.width, frame.height / size.height);
  return { width: size.width * scale, height: size.height * scale };
};

/** One picture, or a sign that it is loading or has failed. */
function Shot({ uri, onSize }: { uri: string; onSize: (size: Size) => void }) {
  const [state, setState] = useState<'loading' | 'loaded' | 'failed'>('loading');
  const onLoad = () => {
    setState('loaded');
    Image.getSize(uri, (width, height) => onSize({ width, height }));
  };
  return (
    <>
      <Image
        source={{ uri }}
        resizeMode="contain"
        style={styles.picture}
        onLoad={onLoad}
        onError={() => setState('failed')}
      />
      {state === 'loading' ? <ActivityIndicator color={Colors.white} style={fill} /> : null}
      {state === 'failed' ? (
        <View style={[fill, styles.failed]}>
          <Iconfont name="image" size={40} color={Colors.text3} />
          <Text style={styles.words}>{I18n.t('components.couldNotRead')}</Text>
        </View>
      ) : null}
    </>
  );
}

/** Moves the strip to the picture with the index, except while the user pushes it aside. */
const useStripOffset = (index: number, pageWidth: number) => {
  const [offset] = useState(() => new Animated.Value(-index * pageWidth));
  const moveToPicture = () =>
    Animated.spring(offset, { toValue: -index * pageWidth, bounciness: 0, useNativeDriver: nativeDriver }).start();
  const pushBy = (distance: number) => offset.setValue(-index * pageWidth + distance);
  const widthBefore = useRef(pageWidth);
  // biome-ignore lint/correctness/useExhaustiveDependencies: nothing else moves the strip by itself
  useLayoutEffect(() => {
    if (widthBefore.current === pageWidth) return moveToPicture();
    // When the phone is turned, the pictures move to their new places without an animation.
    widthBefore.current = pageWidth;
    pushBy(0);
  }, [index, pageWidth]);
  return { offset, moveToPicture, pushBy };
};

/**
 * Keeps how the picture at `index` is zoomed and moved. `size`: its size when the whole picture fits the frame. Returns
 * functions that change the zoom at once (`show`) or with an animation (`glideTo`).
 */
const useZoom = (size: Size, frame: Size, index: number) => {
  const fittingZoom = keepIn({ x: 0, y: 0, scale: 1 }, size, frame);
  const zoom = useRef<Zoom>(fittingZoom);
  const [drawnZoom] = useState(() => ({
    x: new Animated.Value(0),
    y: new Animated.Value(0),
    scale: new Animated.Value(1),
  }));
  const show = (newZoom: Zoom) => {
    zoom.current = newZoom;
    for (const part of ['x', 'y', 'scale'] as const) drawnZoom[part].setValue(newZoom[part]);
  };
  const glideTo = (newZoom: Zoom) => {
    zoom.current = newZoom;
    const motions = (['x', 'y', 'scale'] as const).map((part) =>
      Animated.timing(drawnZoom[part], { toValue: newZoom[part], duration: 180, useNativeDriver: nativeDriver }),
    );
    Animated.parallel(motions).start();
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: another picture or size fits the frame at first
  useLayoutEffect(() => show(fittingZoom), [index, size.width, size.height]);
  return { zoom, fittingZoom, drawnZoom, show, glideTo };
};

/** Pictures side by side. A swipe shows the next one; two fingers, the wheel or a double tap zoom. */
export function PictureStrip({ pictures, frame, index, onIndex }: Props) {
  const surface = useRef<View>(null);
  const [sizes, setSizes] = useState<Record<string, Size>>({});
  const size = fitInto(frame, sizes[pictures[index] ?? '']);
  const strip = useStripOffset(index, frame.width);
  const { zoom, fittingZoom, drawnZoom, show, glideTo } = useZoom(size, frame, index);

  const turnTo = (wantedIndex: number) => {
    const newIndex = Math.min(Math.max(wantedIndex, 0), pictures.length - 1);
    if (newIndex === index) strip.moveToPicture();
    else onIndex(newIndex);
  };
  const zoomBy = (factor: number, x: number, y: number) => {
    const newZoom = zoomAt(zoom.current, factor, x, y, 1, MAX_SCALE);
    show(newZoom.scale === 1 ? fittingZoom : keepIn(newZoom, size, frame));
  };
  useWheel(surface, zoomBy);
  useKeys({
    ArrowLeft: () => turnTo(index - 1),
    ArrowRight: () => turnTo(index + 1),
    '+': () => zoomBy(1.5, frame.width / 2, frame.height / 2),
    '-': () => zoomBy(1 / 1.5, frame.width / 2, frame.height / 2),
  });

  /** How far a finger has pushed the strip; null if it moves the zoomed picture instead. */
  const swipedBy = useRef<number | null>(null);
  const touchHandlers = useTouch({
    onStart: () => {
      swipedBy.current = zoom.current.scale > 1 ? null : 0;
    },
    onMove: ({ dx, dy, factor, x, y }) => {
      if (factor !== 1 && swipedBy.current !== null) {
        // With a second finger, the strip goes back to its place.
        swipedBy.current = null;
        strip.pushBy(0);
      }
      if (swipedBy.current !== null) {
        swipedBy.current += dx;
        const isBeforeFirst = index === 0 && swipedBy.current > 0;
        const isAfterLast = index === pictures.length - 1 && swipedBy.current < 0;
        strip.pushBy(swipedBy.current * (isBeforeFirst || isAfterLast ? 0.3 : 1));
        return;
      }
      const newZoom = zoomAt(zoom.current, factor, x, y, 0.6, MAX_SCALE);
      show({ ...newZoom, x: newZoom.x + dx, y: newZoom.y + dy });
    },
    onEnd: (speed) => {
      if (swipedBy.current === null) {
        return glideTo(zoom.current.scale <= 1 ? fittingZoom : keepIn(zoom.current, size, frame));
      }
      const isTurn = Math.abs(swipedBy.current) > frame.width / 4 || Math.abs(speed.x) > 0.4;
      turnTo(index - (isTurn ? Math.sign(swipedBy.current) : 0));
    },
    onDoubleTap: (x, y) => {
      if (zoom.current.scale > 1) return glideTo(fittingZoom);
      glideTo(keepIn(zoomAt(zoom.current, 2.5, x, y, 1, MAX_SCALE), size, frame));
    },
  });

  const transform = [{ translateX: drawnZoom.x }, { translateY: drawnZoom.y }, { scale: drawnZoom.scale }];
  return (
    <View ref={surface} style={styles.frame} {...touchHandlers}>
      <Animated.View pointerEvents="none" style={[styles.strip, { transform: [{ translateX: strip.offset }] }]}>
        {pictures.map((uri, position) =>
          Math.abs(position - index) > 1 ? null : (
            // biome-ignore lint/suspicious/noArrayIndexKey: the same picture may stand in the list twice
            <View key={`${position} ${uri}`} style={[styles.page, frame, { left: position * frame.width }]}>
              <Animated.View style={position === index ? [styles.zoomed, size, { transform }] : frame}>
                <Shot uri={uri} onSize={(newSize) => setSizes((current) => ({ ...current, [uri]: newSize }))} />
              </Animated.View>
            </View>
          ),
        )}
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { ...fill, ...touchSurface, overflow: 'hidden' },
  strip: fill,
  page: { position: 'absolute', top: 0, overflow: 'hidden' },
  picture: { position: 'absolute', width: '100%', height: '100%' },
  zoomed: { transformOrigin: [0, 0, 0] },
  failed: { alignItems: 'center', justifyContent: 'center', gap: space.m },
  words: { ...type.text, color: Colors.text4 },
});
