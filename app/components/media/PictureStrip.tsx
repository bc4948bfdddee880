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
  const [face, setFace] = useState<'waiting' | 'shown' | 'failed'>('waiting');
  const loaded = () => {
    setFace('shown');
    Image.getSize(uri, (width, height) => onSize({ width, height }));
  };
  return (
    <>
      <Image
        source={{ uri }}
        resizeMode="contain"
        style={styles.picture}
        onLoad={loaded}
        onError={() => setFace('failed')}
      />
      {face === 'waiting' ? <ActivityIndicator color={Colors.white} style={fill} /> : null}
      {face === 'failed' ? (
        <View style={[fill, styles.failed]}>
          <Iconfont name="image" size={40} color={Colors.text3} />
          <Text style={styles.words}>{I18n.t('components.couldNotRead')}</Text>
        </View>
      ) : null}
    </>
  );
}

/** Pictures side by side. A swipe shows the next one; two fingers, the wheel or a double tap zoom. */
export function PictureStrip({ pictures, frame, index, onIndex }: Props) {
  const surface = useRef<View>(null);
  const [strip] = useState(() => new Animated.Value(-index * frame.width));
  const [shown] = useState(() => ({
    x: new Animated.Value(0),
    y: new Animated.Value(0),
    scale: new Animated.Value(1),
  }));
  const [sizes, setSizes] = useState<Record<string, Size>>({});
  const fit = fitInto(frame, sizes[pictures[index] ?? '']);
  const home = keepIn({ x: 0, y: 0, scale: 1 }, fit, frame);
  const place = useRef<Zoom>(home);
  const swiped = useRef<number | null>(null);

  const show = (nextZoom: Zoom) => {
    place.current = nextZoom;
    for (const part of ['x', 'y', 'scale'] as const) shown[part].setValue(nextZoom[part]);
  };
  const glide = (nextZoom: Zoom) => {
    place.current = nextZoom;
    const to = (part: 'x' | 'y' | 'scale') =>
      Animated.timing(shown[part], { toValue: nextZoom[part], duration: 180, useNativeDriver: nativeDriver });
    Animated.parallel([to('x'), to('y'), to('scale')]).start();
  };
  const settle = () => glide(place.current.scale <= 1 ? home : keepIn(place.current, fit, frame));
  const width = useRef(frame.width);
  const showIndex = () =>
    Animated.spring(strip, { toValue: -index * frame.width, bounciness: 0, useNativeDriver: nativeDriver }).start();
  // When the phone is turned, the pictures move to their new places without an animation.
  // biome-ignore lint/correctness/useExhaustiveDependencies: nothing else moves the strip by itself
  useLayoutEffect(() => {
    if (width.current === frame.width) return showIndex();
    width.current = frame.width;
    strip.setValue(-index * frame.width);
  }, [index, frame.width]);
  const turnTo = (wanted: number) => {
    const next = Math.min(Math.max(wanted, 0), pictures.length - 1);
    if (next === index) showIndex();
    else onIndex(next);
  };

  // biome-ignore lint/correctness/useExhaustiveDependencies: another picture, or another size of it, starts at its whole
  useLayoutEffect(() => show(home), [index, fit.width, fit.height]);

  const zoom = (factor: number, x: number, y: number) => {
    const nextZoom = zoomAt(place.current, factor, x, y, 1, MAX_SCALE);
    show(nextZoom.scale === 1 ? home : keepIn(nextZoom, fit, frame));
  };
  useWheel(surface, zoom);
  useKeys({
    ArrowLeft: () => turnTo(index - 1),
    ArrowRight: () => turnTo(index + 1),
    '+': () => zoom(1.5, frame.width / 2, frame.height / 2),
    '-': () => zoom(1 / 1.5, frame.width / 2, frame.height / 2),
  });

  const touch = useTouch({
    onStart: () => {
      swiped.current = place.current.scale > 1 ? null : 0;
    },
    onMove: ({ dx, dy, factor, x, y }) => {
      if (factor !== 1 && swiped.current !== null) {
        // With a second finger, the strip goes back to its place.
        swiped.current = null;
        strip.setValue(-index * frame.width);
      }
      if (swiped.current !== null) {
        swiped.current += dx;
        const beyond = (index === 0 && swiped.current > 0) || (index === pictures.length - 1 && swiped.current < 0);
        strip.setValue(-index * frame.width + swiped.current * (beyond ? 0.3 : 1));
        return;
      }
      const nextZoom = zoomAt(place.current, factor, x, y, 0.6, MAX_SCALE);
      show({ ...nextZoom, x: nextZoom.x + dx, y: nextZoom.y + dy });
    },
    onEnd: (speed) => {
      if (swiped.current === null) return settle();
      const far = Math.abs(swiped.current) > frame.width / 4 || Math.abs(speed.x) > 0.4;
      turnTo(index - (far ? Math.sign(swiped.current) : 0));
    },
    onDoubleTap: (x, y) => {
      if (place.current.scale > 1) return glide(home);
      glide(keepIn(zoomAt(place.current, 2.5, x, y, 1, MAX_SCALE), fit, frame));
    },
  });

  const transform = [{ translateX: shown.x }, { translateY: shown.y }, { scale: shown.scale }];
  return (
    <View ref={surface} style={styles.frame} {...touch}>
      <Animated.View pointerEvents="none" style={[styles.strip, { transform: [{ translateX: strip }] }]}>
        {pictures.map((uri, position) =>
          Math.abs(position - index) > 1 ? null : (
            // biome-ignore lint/suspicious/noArrayIndexKey: the same picture may stand in the list twice
            <View key={`${position} ${uri}`} style={[styles.page, frame, { left: position * frame.width }]}>
              <Animated.View style={position === index ? [styles.zoomed, fit, { transform }] : frame}>
                <Shot uri={uri} onSize={(size) => setSizes((known) => ({ ...known, [uri]: size }))} />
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
